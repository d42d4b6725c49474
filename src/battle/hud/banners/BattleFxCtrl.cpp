/*
 * Builds the effects of a battle and starts, ends and finds them by type. create() loads the
 * templates, makes the controller from the first and hands the rest to setup, which files the
 * effects in list_ under their types. startFx and the queries work on that table, so they need
 * setup to have run. leaveWith ends what is active, plays a last banner and then leaves the
 * battle.
 */
#include "battle/hud/banners/BattleFxCtrl.h"
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/banners/BattleFxFader.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "engine/animation/Animator.h"

COMPONENT(BattleUI::Fx::BattleFxCtrl)

namespace BattleUI::Fx {

using engine::Object, engine::Ref;

void BattleFxCtrl::fields(engine::Fields& f) { f("animator_", animator_); }

void BattleFxCtrl::destroyed() {
    // A newer controller may already have taken the place, and must keep it.
    if (instance_g == this) instance_g = nullptr;
}

BattleFxFader* BattleFxCtrl::Fader() const {
    return BattleUICtrl::Instance() ? BattleUICtrl::Instance()->Fader() : nullptr;
}

// --- made with the battle

engine::Routine BattleFxCtrl::create() {
    const Battle* battle = Battle::Instance();
    // Has to stay first, as the controller is taken from templates.front().
    std::vector<std::string> names{"BattleTitleProduction"};
    if (battle->ProgressMan()->AreaInfo().lastAreaNum > 1) names.emplace_back("BattleAreaResult");
    if (!battle->IsOnlineMode()) names.emplace_back("BattlePause");
    std::vector<Ref<Object>> templates;
    for (const std::string& name : names) {
        auto source = SceneResources::loadAsync<Object>(name);
        if (!source) throw std::runtime_error("there is no template " + name);
        const auto run = source->run();
        co_await run;
        templates.push_back(run.result() ? *run.result() : nullptr);
    }
    // A load without a result leaves a null in the list. Without the first template no controller
    // is made, while setup just skips the others.
    if (!templates.front()) co_return;
    instance_g = engine::instantiate(templates.front().get())->get<BattleFxCtrl>();
    templates.erase(templates.begin());
    instance_g->setup(templates);
}

// Battles wait for the end of those that tell how they stand.
void BattleFxCtrl::setup(const std::vector<Ref<Object>>& templates) {
    for (const auto& source : templates) {
        if (!source) continue;
        Object* effect = engine::instantiate(source.get(), transform());
        effect->transform()->setLocal({}, {}, engine::Vector3::one());
    }
    for (BattleFxBase* effect : object()->getAllInChildren<BattleFxBase>(true)) {
        effect->object()->setActive(true); // binds its buttons
        effect->setup(this);
        effect->object()->setActive(false);
        // at() throws for a type outside the table; of two effects with the same type the later
        // one stays.
        list_.at(size_t(effect->Type())) = effect;
    }
    using enum Fx::FxType;
    // Types that a battle may lack are left out, such as AreaResult with a single area.
    for (const FxType type :
         {StageStart, StartOperations1, StartOperations2, StartOperations3, NextStage, MissionComplete, EmergencyAlert,
          TargetDestruction, Failed, ChangePlayer, DeadChange, AllDead, TimeOver, GameOver, Retire, Retry})
        if (!getFxBase(type)) Diagnostics::Error::warn("a battle has no effect " + std::to_string(int(type)));
}

// --- played

void BattleFxCtrl::startFx(FxType type, Start start) {
    BattleFxBase* effect = getFxBase(type);
    // Neither callback is called when the effect is missing or already active, so a caller that
    // waits for one has to check first, as leaveWith does.
    if (!effect || effect->IsActive()) return;
    effect->playFx(start.param.get(), {.callback = std::move(start.callback),
                                       .finishCallback = std::move(start.finishCallback),
                                       .isCallFaderStopOnEnd = start.isCallFaderStopOnEnd,
                                       .isAutoHide = start.isAutoHide});
}

void BattleFxCtrl::leaveWith(FxType banner, Callback then) {
    Battle::Instance()->IsExitRequest(true); // so nothing follows on what ends now
    InActiveAllFx();
    const auto leave = [then = std::move(then)] {
        Common::AppTime::Instance()->play();
        // The battle may be gone when the banner ends. The action is skipped in that case, so it
        // can use Battle::Instance() unchecked.
        if (Battle* battle = Battle::Instance()) {
            then();
            battle->IsExitRequest(false);
        }
    };
    if (!getFxBase(banner)) return leave(); // nobody would call back
    startFx(banner, {.callback = leave});
}

BattleFxBase* BattleFxCtrl::getFxBase(FxType type) const {
    // A negative type becomes a huge size_t and gives null as well.
    return size_t(type) < list_.size() ? list_[size_t(type)].get() : nullptr;
}
bool BattleFxCtrl::isFinishFx() const {
    return std::ranges::none_of(list_, [](const auto& effect) { return effect && effect->IsActive(); });
}
void BattleFxCtrl::InActiveAllFx() {
    for (const auto& effect : list_)
        if (effect && effect->IsActive()) effect->forceEnd();
}

}
