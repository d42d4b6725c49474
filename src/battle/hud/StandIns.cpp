// Bodies for what is still to come in this room. A battle runs on them.
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleFailed.h"
#include "battle/hud/BattleFxCtrl.h"
#include "battle/hud/BattleInput.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UILock.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Transform.h"
#include "ui/Foreground.h"
#include "ui/UniversalFader.h"

COMPONENT(BattleUI::BattleInput)
COMPONENT(BattleUI::BattleUICtrl)
COMPONENT(BattleUI::Fx::BattleFxCtrl)
COMPONENT(BattleUI::Tutorial::UITutorialCtrl)
COMPONENT(BattleUI::UIAttention)

namespace BattleUI {

// Until there are enemies that can be beaten, and a pause.
static void connect(engine::Object& display) {
    if (auto game = Game::Instance()) display.get<engine::Canvas>()->setWorldCamera(game->UICamera());
    const auto on = [&](const char* name, std::function<void()> act) {
        display.findPath(name)->get<engine::Button>()->onClick.add(std::move(act));
    };
    on("Panel/Auto", [] {
        auto& isAuto = Singleton<Config::OptionParameters>::Instance()->IsAutoPilot;
        isAuto = !isAuto;
    });
    on("Panel/Beat", [] {
        auto* units = UnitManager::Instance();
        for (const engine::Ref<UnitBase>& unit : UnitManager::Units(units->getEnemyList()))
            if (unit && unit->EnemyBase()) unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Normal, false, nullptr);
    });
    on("Panel/Retry", [] { Battle::Instance()->requestRetry(10); });
    on("Panel/Leave", [] { Battle::Instance()->IsExit(true); });
}

engine::Stream<engine::Unit> BattleUICtrl::createBattleUI() {
    auto source = SceneResources::loadAsync<engine::Object>("BattleUI");
    if (!source) throw std::runtime_error("there is no template BattleUI");
    return source->map([](const engine::Ref<engine::Object>& found) {
        connect(*engine::instantiate(found.get(), Battle::Instance()->transform()));
    });
}
void BattleUICtrl::removeBattleUI() {
    if (instance_g) engine::destroy(instance_g->object());
}

UIDropItems::DispInfo UIDropItems::addItem(int, const std::string&, int) { return {}; }
bool UILock::isNeedUnlockEffect(const UnitBase* unit) {
    return unit && (!unit->EnemyBase() || unit->EnemyBase()->IsEnableUnlockEffect());
}
void UIAttention::create(std::function<void(UIAttention*)> callback, engine::RectTransform*) {
    callback(BattleUICtrl::Instance()->object()->getOrAdd<UIAttention>());
}
void Tutorial::UITutorialCtrl::create(std::function<void(UITutorialCtrl*)> callback) {
    callback(BattleUICtrl::Instance()->object()->getOrAdd<UITutorialCtrl>());
}

namespace Fx {

BattleFxBase* BattleFxCtrl::getFxBase(FxType type) {
    std::unique_ptr<BattleFxBase>& effect = effects_[type];
    if (!effect && type == FxType::AreaResult) effect = std::make_unique<AreaResult::FxAreaResult>();
    if (!effect) effect = std::make_unique<BattleFxBase>();
    return effect.get();
}
void BattleFxCtrl::startFx(FxType type, Start begin) {
    if (!getFxBase(type)->IsActive()) start(run(type, std::move(begin)));
}
engine::Routine BattleFxCtrl::run(FxType type, Start start) {
    BattleFxBase* effect = getFxBase(type);
    effect->isActive = true;
    if (auto* result = dynamic_cast<AreaResult::FxAreaResult*>(effect)) {
        Battle::Instance()->CutMan()->play(CutType::AreaResult, false, false, nullptr);
        co_await engine::seconds(0.1);
        result->onCutDemoStart.next({});
        co_return; // until `endAreaResult`
    }
    co_await engine::seconds(0.5);
    if (!effect->isActive) co_return;
    effect->isActive = false;
    if (type == FxType::Failed) Battle::Instance()->IsExit(true);
    if (start.callback) start.callback();
}
bool BattleFxCtrl::isFinishFx() const {
    return std::none_of(effects_.begin(), effects_.end(), [](auto& each) { return each.second->IsActive(); });
}
void BattleFxCtrl::InActiveAllFx() {
    for (auto& [type, effect] : effects_) effect->forceEnd();
}
void AreaResult::FxAreaResult::endAreaResult(std::function<void()> callback) {
    isActive = false;
    Foreground::Instance()->UniversalFader()->play(false, std::move(callback), true);
}

}
}
