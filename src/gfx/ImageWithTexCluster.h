#pragma once
#include "core/ComponentEx.h"
#include "gfx/TexClusterForImage.h"

namespace TexClusterForImage {

// An image that loads its picture by name. The manager holds no pictures yet, so none is shown.
class ImageWithTexCluster : public ComponentEx {
public:
    enum class State { Loading, NoImage, Complete };

    void setup(ManagerRoot*) { isInitiaized_ = true; }
    void load(const std::string& name, const std::string& abName);
    void forceRelease();
    bool IsInitiaized() const { return isInitiaized_; }
    uint64_t TexKey() const { return texKey_; }
    State CurrentState() const { return state_; }
    static uint64_t calcKey(const std::string& texName, const std::string& abName);

private:
    State state_ = State::NoImage;
    uint64_t texKey_ = 0;
    bool isInitiaized_ = false;
};

}
