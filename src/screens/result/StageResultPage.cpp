/*
 * Fills the frame around the results and picks the first sub page. The outer page writes the
 * stage's name, if there is a result, and lets the background appear. The inner page opens the
 * fader and starts the sub pages.
 */
#include "screens/result/StageResultPage.h"
#include "app/Game.h"
#include "battle/BattleResult.h"
#include "engine/animation/Animator.h"
#include "screens/result/PlayedQuest.h"
#include "screens/result/SubPageRoot.h"
#include "ui/covers/TransitionFade.h"
#include "ui/text/UITextEx.h"
#include "user/UserStatus.h"

namespace Pages::Frame {

COMPONENT(StageResultPage)

void StageResultPage::fields(engine::Fields& f) {
    f("stageName_", stageName_);
    f("bgAnim_", bgAnim_);
}

void StageResultPage::setup() {
    if (const auto& result = UserStatus::Instance()->btlResult)
        stageName_->setText(StageResult::PlayedQuest(result->questType, result->questInfo).name);
    // Brings the animator up to date before the flag asks it for a change.
    bgAnim_->update(0);
    bgAnim_->setFlag("Visible", true);
}

namespace StageResult {

COMPONENT(BootupPage)

void BootupPage::fields(engine::Fields& f) { f("subPageRoot_", subPageRoot_); }

void BootupPage::setup() {
    Common::UniversalFader::TransitionFade::openUnivFade();
    const auto& setting = UserStatus::Instance()->battleSetting;
    using First = SubPageRoot::FirstPageType;
    // Without battle settings the battle counts as one fought alone.
    subPageRoot_->setup(*this, setting && setting->isOnlineMode ? First::MultiResult : First::SingleResult,
                        Game::TexManager());
}

}

}
