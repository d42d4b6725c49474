/*
 * Runs the avatar, the camera and the plate as one scene. Loading a character drops the hip guard
 * and builds a new one when the avatar is ready; each update then moves the camera, tests the view
 * and passes the result to the avatar.
 */
#include "screens/hangar/Stage.h"
#include "screens/hangar/CamCtrl.h"
#include "screens/hangar/MatCtrl.h"
#include "sound/Player.h"

namespace Pages::Frame::Hanger {

COMPONENT(Stage)

void Stage::fields(engine::Fields& f) {
    f("camCtrl_", camCtrl_);
    f("avatar_", avatar_);
    f("plateMatCtrl_", plateMatCtrl_);
}

void Stage::setup(std::function<bool()> cameraPIC, const CharaPtr& fstChara, std::function<void()> onComplete,
                  std::function<void()> onChangeAvtMot) {
    cameraPIC_ = cameraPIC;
    onChangeAvtMot_ = std::move(onChangeAvtMot);
    // Moved only now, because the copy kept above is still needed by update().
    camCtrl_->setup(std::move(cameraPIC));
    plateMatCtrl_->setup();
    changeChara(fstChara, std::move(onComplete));
}

void Stage::changeChara(const CharaPtr& chara, std::function<void()> onComplete) {
    // The guard belongs to the avatar being replaced, so it goes before loading starts.
    guard_.reset();
    avatar_->load(chara, [this, onComplete = std::move(onComplete)] {
        if (avatar_->Provider()) guard_.emplace(*avatar_->Provider());
        onComplete();
    });
}

void Stage::setAvtMotBind(Avatar::MotBindMode mode) {
    avatar_->setMotBindMode(mode);
    // The guard is set up again for the provider after the binding mode has changed.
    if (guard_ && avatar_->Provider()) guard_->reset(*avatar_->Provider());
}

engine::Vector3 Stage::CamLRot() const { return camCtrl_->LRot(); }

void Stage::update(float dt, bool camShift) {
    fInput_.update(cameraPIC_());
    camCtrl_->showsFeet = showsFeet;
    // The camera moves before the plate and the hip test, so both work with this update's view.
    camCtrl_->update(dt, camShift);
    plateMatCtrl_->visible = plateVis;
    plateMatCtrl_->update(dt, *camCtrl_);
    isLookedUpAt_ = avatar_->IsLoaded() && guard_ && guard_->isHipVisible(*camCtrl_->Body());
    avatar_->forceGlitchRate = camCtrl_->MoveGlitchPow();
    avatar_->isGlitch = isLookedUpAt_;
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap && avatar_->IsLoaded()) {
        ::Sound::Player::playSE("p_hng_switch_wep_type");
        avatar_->changeMotion();
        onChangeAvtMot_();
    }
    avatar_->update(dt);
}

}
