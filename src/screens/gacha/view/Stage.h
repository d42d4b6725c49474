#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Stream.h"
#include "engine/drawing/Camera.h"

namespace Common::Avatar {
class AvatarBuilder;
}
namespace engine {
class Animator;
}
namespace UserData {
class Chara;
}

// Where a character shows what a gacha has to offer.
namespace Pages::Frame::GachaTop {

namespace SubPages::GachaView {

// Turns what its camera shows sideways, and leaves the camera where it is.
class CameraShifter : public ComponentEx, public engine::CameraHooks {
public:
    float value = 0; // degrees to the right
    engine::Matrix4 getRotMatrix(bool isMirror) const;
    void beforeCulling() override;

private:
    engine::Ref<engine::Camera> cam_;
};

}

// The root of a stage's template. Its camera goes from one shot to the next by chance.
class Stage : public ComponentEx {
public:
    using CameraShifter = SubPages::GachaView::CameraShifter;
    using OnChangeMotion = std::function<void(const std::string& motion, float seconds)>;
    struct AnimShotInfo {
        float playWeight = 1, hiddenTime = -1; // never before so many seconds
        void fields(engine::Fields& f);
    };

    void begin(OnChangeMotion onChangeMotion, std::function<void()> onEndAnimShot);
    void playAnimShot();
    void changeActress(base::Hash exActressId); // the camera comes to her eyes
    void update(float dt, engine::Rect viewport);
    void setupRect(engine::Rect viewport);
    void setCameraShift(float rate); // a share of the picture's width
    void changeMotion(const std::string& name, float seconds);

    // From the clips of the shots.
    void AnimEventChangeMotion(const std::string& name) { changeMotion(name, 0); }
    void AnimEventChangeMotionCF(const std::string& name) { changeMotion(name, 0.2f); }
    void AnimEventEndAnimShot();

    engine::Transform* AvatarRoot() const { return avatarRoot_; }
    const std::vector<std::string>& AvatarMotions() const { return avatarMotions_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Transform> cameraRoot_;
    engine::Ref<engine::Camera> camera_;
    std::vector<engine::Ref<engine::Camera>> subCamera_;
    float camModelHRate_ = 0.85f;
    engine::Ref<engine::Animator> mainAnim_;
    std::vector<AnimShotInfo> animShotInfos_;
    std::vector<std::string> avatarMotions_; // the first one is how she stands
    engine::Ref<engine::Transform> avatarRoot_;
    int lastAnimShot_ = -1;
    OnChangeMotion onChangeMotion_;
    std::function<void()> onEndAnimShot_;
    float timeCnt_ = 0;
    engine::Rect viewportRect_;
    engine::Ref<CameraShifter> camShifter_;
};

namespace SubPages::GachaView {

// Builds a stage with its character, and puts another one in her place without an empty moment. What doesn't arrive is
// reported, and the load ends without it.
class StageBuilder {
public:
    struct Avatar {
        explicit Avatar(base::Hash actressId);
        ~Avatar();
        Avatar(const Avatar&) = delete;
        const base::Hash actressId;
        const std::shared_ptr<Common::Avatar::AvatarBuilder> builder;
    };
    using AvatarPtr = std::shared_ptr<Avatar>;

    StageBuilder();
    ~StageBuilder() { release(); }
    void release();
    void update(float dt, engine::Rect viewport);
    void removeModel(const AvatarPtr& avatar); // null: all

    engine::Stream<engine::Unit> createStage(const std::string& name, std::shared_ptr<UserData::Chara> chara,
                                             engine::Rect viewport);
    // With `waitEndAnim` the present shot comes to its end before.
    engine::Stream<AvatarPtr> createModel(std::shared_ptr<UserData::Chara> chara, bool waitEndAnim);

    GachaTop::Stage* Stage() const;
    const std::vector<AvatarPtr>& Avatars() const;

private:
    struct State;
    std::shared_ptr<State> state_;
};

}

}
