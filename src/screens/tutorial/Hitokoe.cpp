#include "screens/tutorial/Hitokoe.h"
#include "app/Configs.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Text.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "scenario/ScenarioPlayers.h"
#include "sound/Player.h"
#include "ui/input/SystemButtonListener.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/UITextEx.h"

namespace Common::TutorialMask {

COMPONENT(Hitokoe)
COMPONENT(ScHitokoe)

void Hitokoe::fields(engine::Fields& f) {
    f("msgLbl_", msgLbl_);
    f("icon_", icon_);
    f("mainAnim_", mainAnim_, "Panel on");
    f("mainPIC_", mainPIC_);
}

void Hitokoe::setup(TexClusterForImage::ManagerRoot* texMngr, const std::string& iconName,
                    const std::vector<std::string>& msgLst, std::function<void()> onClosed) {
    icon_->setup(texMngr);
    icon_->load(iconName, iconName);
    onClosed_ = std::move(onClosed);
    msgLst_.assign(msgLst.begin(), msgLst.end());
    msgAnim_ = msgLbl_->get<engine::TextAnimator>();
    showNext();
}

void Hitokoe::showNext() {
    if (msgLst_.empty()) return hide();
    msgLbl_->setText(Configs::getMessageStr(msgLst_.front()));
    msgLst_.pop_front();
    if (msgAnim_) msgAnim_->play();
}

void Hitokoe::hide() { mainAnim_->setFlag("Visible", false); }

void Hitokoe::eachUpdate() {
    fInput_.update(mainPIC_->IsPointerInside());
    if (fInput_.IsLastTapped || InputSystem::SystemButtonListener::isNextKeyTapped(*mainPIC_->object())) {
        Sound::Player::playSE("button_positive");
        showNext();
    }
    if (!mainAnim_->current().is("Hidden")) return;
    const auto told = std::exchange(onClosed_, nullptr);
    engine::destroyNow(object());
    if (told) told();
}

// --- a hint that is a short story

void ScHitokoe::fields(engine::Fields& f) { f("scenarioPlayer_", scenarioPlayer_); }

void ScHitokoe::setup(TexClusterForImage::ManagerRoot* texMngr, const std::string& scriptName,
                      const std::string& scriptLabel, std::function<void()> onClosed) {
    const auto finished = engine::whileAlive(*this, [this, onClosed = std::move(onClosed)] {
        if (isHidden_) return;
        engine::destroy(object()); // its player is still at work
        if (onClosed) onClosed();
    });
    scenarioPlayer_->request({.scriptId = scriptName,
                              .labelId = scriptLabel,
                              .onFinish = finished,
                              .noFadeOut = true,
                              .isFrameVisible = true,
                              .texManager = texMngr,
                              .layouterParent = scenarioPlayer_->object(),
                              .isComeback = true});
}

void ScHitokoe::hide() {
    isHidden_ = true;
    engine::destroy(object());
}

}
