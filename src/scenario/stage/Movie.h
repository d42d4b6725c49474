#pragma once
#include "assets/AsyncAssetLoader.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class AspectFitter;
class Material;
class MovieMaterial;
class RectTransform;
}
namespace UI {
class UIGraphicPointerInsideChecker;
class UIRawImageEx;
}

namespace Common::Movie {

using Done = engine::Stream<engine::Unit>; // one value, then it ends; none where there was nothing to do

// The one movie on the screen. While it is there the screen doesn't sleep, while it plays there is no music, and a wide
// one lies on its side on an upright screen.
class Image : public ComponentEx {
public:
    using Status = IO::AsyncAssetLoader::StatusPtr;
    using Manifest = std::optional<IO::AsyncAssetLoader::Param>;

    static Image* Instance();
    Done loadAndPlay(const std::string& name, Status status, Manifest manifest);
    Done load(const std::string& name, Status status, Manifest manifest);
    Done preload();
    Done play();
    void stop();
    void pause(bool sw);
    bool IsPause() const;
    void delete_();
    void setFileName(const std::string& path);
    ::UI::UIGraphicPointerInsideChecker* InsideChecker() const { return insideChecker_; }

    struct Layout {
        engine::Vector2 size;
        float angle;
    };
    static Layout layoutOf(engine::Vector2 movie, engine::Vector2 screen, bool isAutoRotate);

    void created() override;
    void destroyed() override;

private:
    engine::Routine preparing(engine::Observer<engine::Unit> observer);
    void lay(engine::Vector2 movie, engine::Vector2 screen);
    void layGround();
    engine::Routine playing(engine::Observer<engine::Unit> observer);

    engine::Ref<engine::MovieMaterial> movieMtl_;
    engine::Ref<::UI::UIRawImageEx> image_;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<engine::AspectFitter> aspectRatioFitter_;
    engine::Ref<engine::Object> ground_, around_;
    std::string localPath_;
    std::optional<engine::Vector2> movieInfo_; // its size, from the end of the preparation until it plays
    int lastSleepSetting_ = -1;
    bool isAutoRotate_ = true;
};

// Plays movies on the one image, which is made when it is needed.
struct Player {
    static Done loadAndPlay(const std::string& name, engine::Transform* parent, Image::Status status = nullptr,
                            Image::Manifest manifest = {});
    static Done load(const std::string& name, engine::Transform* parent, Image::Status status = nullptr,
                     Image::Manifest manifest = {});
    static Done preload();
    static Done play();
    static void stop() { getImage()->stop(); }
    static void pause(bool sw) { getImage()->pause(sw); }
    static bool IsPause();
    static void delete_();
    static ::UI::UIGraphicPointerInsideChecker* getInsideChecker();
    static Image* getImage();
};

}
