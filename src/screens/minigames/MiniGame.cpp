#include "screens/minigames/MiniGame.h"
#include "core/Diagnostics.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "scenario/stage/NodeManager.h"
#include "scenario/view/MirelLayoutComponents.h"
#include "script/FunctionBinder.h"
#include "ui/input/SystemButtonListener.h"

namespace Scenario::MiniGame {

void Base::setup(ScenarioPlayer* player) {
    player_ = player;
    FunctionUtil::FunctionBinder functions;
    bind(functions);
    player->addBindFunction(BindName(), functions);
}

void Base::delete_() {
    deleteStage();
    if (player_) player_->removeBindFunction(BindName());
    player_ = nullptr;
    msgList_.clear();
}

void Base::bind(FunctionUtil::FunctionBinder& binder) {
    binder.bindSA("minigame_setMsg", [this](const ScrArg& key, const ScrArg& text) {
        msgList_[Util::convArgtoHash(key)] = text.text().value_or("");
    });
    binder.bindSA("minigame_confirmMsg", [this] { setupMsg(); });
    binder.bindSA("minigame_over", [this] {
        if (player_) player_->awaitGame(false);
    });
}

std::string Base::getMsg(std::string_view key) const {
    const auto found = msgList_.find(base::hashName(key));
    if (found == msgList_.end() || !player_) return "";
    return player_->shownText(found->second, player_->MessageSetting());
}

// --- its stage

PageCommon::NodeManager* Base::makeStage(engine::Object* source) {
    engine::Object* made = source ? engine::instantiate(source) : nullptr;
    stageNodes_ = made ? made->get<PageCommon::NodeManager>() : nullptr;
    if (!stageNodes_) {
        Diagnostics::Error::stop("Stageの生成に失敗しました。");
        return nullptr;
    }
    stageNodes_->setupCore();
    for (const auto& [name, node] : stageNodes_->Nodes()) player_->addNode(node);
    return stageNodes_;
}

void Base::deleteStage() {
    if (!stageNodes_) return;
    for (const auto& [name, node] : stageNodes_->Nodes())
        if (player_ && player_->findNode(name) == node) player_->remNode(name);
    engine::destroy(stageNodes_->object());
    stageNodes_ = nullptr;
}

bool Base::isBackTapped() const {
    auto* layout = player_ ? player_->Layouter() : nullptr;
    auto* listener = layout ? layout->SysBtnLsnr() : nullptr;
    return listener && listener->IsEscapeKeyTapped(false);
}

bool Base::isNextTapped() const { return player_ && player_->takeKeyClick(); }

}
