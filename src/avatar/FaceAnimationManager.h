#pragma once
#include "avatar/AutoWinkProcessor.h"
#include "engine/Stream.h"

namespace engine {
class Object;
}

namespace Common::Avatar {

class MirelAvatar;

// Body motions move the face too, and expressions on a layer of their own take its place. In between she blinks.
class FaceAnimationManager {
public:
    static constexpr int BASE_LAYER_INDEX = 0, FACE_LAYER_INDEX = 3;

    FaceAnimationManager(MirelAvatar& avatar, engine::SkinnedMeshRenderer* face);

    bool IsInMotion() const { return baseParam_.isInMotion_ || overrideParam_.isInMotion_; }
    bool EnableWink() const { return wink_.Enable; }
    void EnableWink(bool enable) { wink_.Enable = enable; }
    void clear();
    void update();
    void playBase(const std::string& state, float delay);
    void playFaceOverride(const std::string& state, float delay);
    void disableFaceOverride(float delay);

private:
    // Waits until a motion is over on its layer.
    struct InMotionObserver {
        FaceAnimationManager& parent_;
        const int observeLayerIndex_;
        engine::Serial transitionDisposable_, delay_;
        bool isInMotion_ = false, isDelaying_ = false;

        void clear();
        void observe(const std::string& state, float delay);
        engine::Stream<engine::Unit> observeIn(const std::string& state) const;
        engine::Stream<engine::Unit> observeLoop() const;
        static bool isLoopState(const std::string& state);
    };
    void requestApplyAutoWink(const InMotionObserver& param);

    MirelAvatar& avatar_; // whose this one is
    AutoWinkProcessor wink_;
    bool isOverrideFaceAnimation_ = false;
    InMotionObserver baseParam_{*this, BASE_LAYER_INDEX, {}, {}}, overrideParam_{*this, FACE_LAYER_INDEX, {}, {}};
};

// Of several faces that a battle's model has, the one that was switched on last shows.
class BattleFaceObserver {
public:
    void addFaceObject(engine::Object* faceMesh);
    void faceChange(const std::string& key);
    void clear();

private:
    std::map<std::string, engine::Ref<engine::Object>> meshMap_;
    engine::Composite observableList_;
};

}
