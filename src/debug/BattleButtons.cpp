#include "debug/BattleButtons.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/Canvas.h"
#include "engine/Input.h"
#include "engine/RectTransform.h"
#include "engine/Time.h"
#include "ui/UIButtonEx.h"
#include "ui/UIImageEx.h"
#include "ui/UITextEx.h"

COMPONENT(Debug::BattleButtons)

namespace Debug {

static constexpr float unseen = 0.06f; // walks still read it

// The demo alone. The target plays the boss.
static void playBoss(CutType cut) {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    TargetBase* target = player && player->LockCtrl() ? player->LockCtrl()->getLockTarget() : nullptr;
    Battle::Instance()->CutMan()->play(cut, false, target ? target->getUnitBase() : nullptr, true, nullptr);
}

void BattleButtons::started() {
    get<engine::CanvasGroup>()->setAlpha(unseen);
    add("Auto-pilot", [] {
        auto& isAuto = Singleton<Config::OptionParameters>::Instance()->IsAutoPilot;
        isAuto = !isAuto;
    });
    add("Beat all", [] {
        auto* units = UnitManager::Instance();
        for (const engine::Ref<UnitBase>& unit : UnitManager::Units(units->getEnemyList()))
            if (unit && unit->EnemyBase()) unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Normal, false, nullptr);
    });
    add("Boss comes", [] { playBoss(CutType::BossWarning); });
    add("Boss falls", [] { playBoss(CutType::BossDefeated); });
    add("Fall", [] {
        if (UnitBase* player = UnitManager::Instance()->getCurrentPlayer())
            player->addDamage({.damage = 1e9f, .isShowInfo = false, .attribute = {}});
    });
    add("Retry", [] { Battle::Instance()->requestRetry(10); });
    add("Leave", [] { Battle::Instance()->IsExit(true); });
    if (!engine::Time::isVirtual()) object()->rect()->setAnchoredPosition({0, 400});
}

void BattleButtons::add(const char* text, std::function<void()> act) {
    engine::Object* made = engine::Object::createRect(text, transform());
    made->setLayer(object()->layer());
    made->add<engine::Image>()->setColour({0.1f, 0.2f, 0.4f, 0.9f});
    made->add<UI::UIButtonEx>()->onClick.add(std::move(act));
    engine::Object* label = engine::Object::createRect("Label", made->transform());
    label->setLayer(object()->layer());
    label->rect()->stretch();
    auto* words = label->add<UI::UITextEx>();
    words->setText(text);
    words->setFontSize(10);
    words->setAlignment(engine::TextAlignment::MiddleCentre);
}

void BattleButtons::eachUpdate() {
    if (!engine::Input::keyDown(engine::Key::F1)) return;
    const bool isShown = object()->rect()->anchoredPosition().y < 200;
    get<engine::CanvasGroup>()->setAlpha(isShown ? 1 : unseen);
    object()->rect()->setAnchoredPosition({0, isShown ? -150.f : 400.f});
}

}
