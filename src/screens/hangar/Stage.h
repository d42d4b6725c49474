/*
 * Declares the scene's single entry point, which forwards requests to the avatar and the camera.
 * setup() must come before update(), since the input callback and the controllers are used there
 * without a check. Loading a character ends in a callback, and until then no hip guard exists.
 */
#pragma once
#include "avatar/HipGuard.h"
#include "screens/hangar/Avatar.h"
#include "ui/input/FingerInput.h"

namespace Pages::Frame::Hanger {

class CamCtrl;
namespace MatCtrl {
class PlateMat;
}

// The platform with the character on it, and the camera around them.
class Stage : public ComponentEx {
public:
    using CharaPtr = Avatar::CharaPtr;

    void setup(std::function<bool()> cameraPIC, const CharaPtr& fstChara, std::function<void()> onComplete,
               std::function<void()> onChangeAvtMot);
    void update(float dt, bool camShift);
    void changeChara(const CharaPtr& chara, std::function<void()> onComplete);
    void setAvtMotBind(Avatar::MotBindMode mode);
    void toggleArmSkAnim() { avatar_->toggleArmSkAnim(); }
    void toggleLegSkAnim() { avatar_->toggleLegSkAnim(); }
    void playAvtOneShotGlitch() { avatar_->playOneShotGlitch(); }
    // The answer of the last update(); it is false while no guard exists.
    bool IsLookedUpAt() const { return isLookedUpAt_; } // from below
    engine::Vector3 CamLRot() const;
    // Both are set from outside and reach the plate and the camera with the next update().
    bool plateVis = true, showsFeet = false; // the latter above a list
    void fields(engine::Fields& f) override;

private:
    engine::Ref<CamCtrl> camCtrl_;
    engine::Ref<Avatar> avatar_;
    engine::Ref<MatCtrl::PlateMat> plateMatCtrl_;
    InputSystem::FingerInput fInput_{false};
    std::function<bool()> cameraPIC_;
    std::function<void()> onChangeAvtMot_;
    std::optional<::Common::Avatar::HipGuard> guard_; // none while she comes
    bool isLookedUpAt_ = false;
};

}
