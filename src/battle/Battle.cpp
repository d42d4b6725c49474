#include "battle/Battle.h"
#include "app/Game.h"
#include "battle/BattleResult.h"
#include "engine/Button.h"
#include "engine/Text.h"
#include "ui/UniversalFader.h"

COMPONENT(Battle)

void Battle::fields(engine::Fields& f) {
    f("stage_", stage_);
    f("win_", win_);
}

void Battle::created() {
    instance_g = this;
    win_->get<engine::Button>()->onClick.add([this] { win(); });
}

void Battle::setup(std::shared_ptr<BattleStartSetting> setting, std::shared_ptr<BattleResult> result) {
    setting_ = std::move(setting);
    result_ = std::move(result);
    result_->isPlayed = true;
    result_->questType = setting_->questType;
    result_->questInfo = setting_->questInfo;
    stage_->setText("Battle " + setting_->stageCode);
    using Common::UniversalFader::Tips, Common::UniversalFader::UniversalFader;
    if (auto tips = Tips::Instance().Fader(); tips && tips->CurrentTarget())
        Tips::Instance().close(nullptr, UniversalFader::FADE_SEC, nullptr, true);
}

void Battle::win() {
    result_->isCleared = true;
    auto game = Game::Instance();
    setting_->isOnlineMode ? game->createForceTopMultiStageResultPage() : game->createForceTopSingleStageResultPage();
}
