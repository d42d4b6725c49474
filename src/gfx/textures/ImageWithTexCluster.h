#pragma once
#include "core/ComponentEx.h"
#include "gfx/textures/TexClusterForImage.h"

namespace engine {
class RawImage;
}

namespace TexClusterForImage {

// A widget that loads its picture by name. `setup` comes first; without it nothing is loaded.
class ImageWithTexCluster : public ComponentEx {
public:
    using State = HandlerState;

    void setup(ManagerRoot* texClusterManager);
    bool IsInitiaized() const { return texClusterHandler_ != nullptr; }
    void load(const std::string& name, const std::string& abName); // no bundle: from those of the scene
    void forceRelease();

    engine::RawImage* RawImage() const;
    State CurrentState() const;
    uint64_t TexKey() const { return texKey_; } // of the picture that it was asked for last; 0: none
    static uint64_t calcKey(const std::string& texName, const std::string& abName);

    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    void showLoading(bool isLoading);

    engine::Ref<MergedTex::MergedImageTexObj> image_;
    engine::Ref<engine::Object> loadingObj_; // may be missing
    uint64_t texKey_ = 0;
    std::unique_ptr<Handler> texClusterHandler_;
};

}
