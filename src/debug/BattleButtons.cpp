#include "debug/BattleButtons.h"
#include "app/OptionParameters.h"
#include "battle/Battle.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/MapManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/cameras/CutDemoManager.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/UIAttention.h"
#include "battle/hud/UITutorialCtrl.h"
#include "battle/hud/targets/Resist.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/Transform.h"
#include "engine/drawing/Camera.h"
#include "engine/machine/Input.h"
#include "engine/machine/Walk.h"
#include "engine/widgets/Canvas.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(Debug::BattleButtons)

namespace Debug {

static constexpr float unseen = 0.06f; // walks still read it

static UnitBase* target() {
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    TargetBase* point = player && player->LockCtrl() ? player->LockCtrl()->getLockTarget() : nullptr;
    return point ? point->getUnitBase() : nullptr;
}

// The giant himself, whichever part of him she aims at.
static UnitBase* wholeTarget() {
    UnitBase* whole = target();
    while (whole && whole->EnemyBase() && whole->EnemyBase()->parentUnit()) whole = whole->EnemyBase()->parentUnit();
    return whole;
}

static void beatAll() {
    auto* units = UnitManager::Instance();
    for (const engine::Ref<UnitBase>& unit : UnitManager::Units(units->getEnemyList()))
        if (unit && unit->EnemyBase()) unit->EnemyBase()->RequestDestroy(EnemyDestroyMode::Normal, false, nullptr);
}

// One of each small ember, in two rows before the player, at once.
static void lineUp() {
    const engine::Transform& player = *UnitManager::Instance()->getCurrentPlayer()->transform();
    static int group_g = 900;
    float aside = -4.8f, rise = 0;
    for (const char* id : {"enemy_001", "enemy_002", "enemy_003", "enemy_004", "enemy_007", "enemy_005", "enemy_010"}) {
        GenerateEnemyInfo info;
        info.enemyId = id;
        info.groupId = std::to_string(++group_g);
        info.position = player.position() + player.forward() * 12 + player.right() * aside + engine::Vector3(0, rise);
        info.logic = 0;
        info.actions = {-1, -1, 0, -1};
        info.playSpawnFadeSeconds = 0.1f; // without a fade they would wait, unseen, for an action that shows them
        aside += 1.6f;
        rise = rise == 0 ? 3.2f : 0;
        const engine::Vector3 back = player.forward() * -1;
        UnitManager::Instance()->generateEnemy(
            info, [back](UnitBase* unit) { unit->transform()->setRotation(engine::Quaternion::look(back)); });
    }
}

static void hurt(UnitBase* unit) {
    if (unit) unit->addDamage({.damage = unit->getMaxHitPoint() * 0.15f, .isShowInfo = false, .attribute = {}});
}

static void chargeSkills() {
    UnitSkillCtrl* skills = UnitManager::Instance()->getCurrentPlayer()->SkillCtrl();
    for (const auto type : {BattleUI::SkillType::First, BattleUI::SkillType::Second, BattleUI::SkillType::Special})
        if (auto* skill = skills->getActiveSkill(type)) {
            skill->endCoolTime();
            skill->setSkillPoint(skill->NeedSkillPoint());
        }
}

// In place of the map, to see whether the display can be read over it.
static void showOver(engine::Colour colour) {
    Battle::Instance()->AreaMan()->MapMan()->object()->setActive(false);
    engine::Camera* camera = BattleCameraCtrl::Instance()->getCameraComponent();
    camera->setClearMode(engine::ClearMode::Colour);
    camera->setBackgroundColour(colour);
}

static void changeHand() {
    auto& hand = Singleton<Config::OptionParameters>::Instance()->BattleUILayout;
    hand = 1 - hand;
    BattleUI::BattleUICtrl::Instance()->resetOptionParam();
}

// As many as there can be, of all kinds.
static void showNumbers() {
    auto* display = BattleUI::BattleUICtrl::Instance();
    const UnitBase* player = UnitManager::Instance()->getCurrentPlayer();
    for (int i = 0; i < BattleUI::UIDamageCtrl::POOL_CAPACITY; ++i)
        display->emitDamageValue({.value = float(i * 137 + 8),
                                  .type = BattleUI::UIDamageType(i % 4),
                                  .resist = BattleUI::ResistType(i % 3),
                                  .place = player->transform()->position() + player->transform()->forward() * 8 +
                                           player->transform()->right() * (float(i % 3) * 2.2f - 2.2f) +
                                           engine::Vector3(0, float(i / 3) * 1.1f - 1, 0)});
}

// What lessons show: a frame around one button after the other, then none; and all tips.
static void frameNext() {
    static engine::Ref<BattleUI::UIAttention> frame_g;
    static int type_g = 0;
    const auto next = [] {
        type_g = type_g % int(BattleUI::UIAttention::Type::Supporter) + 1;
        frame_g->attention(BattleUI::UIAttention::Type(type_g));
        frame_g->showText("光っているボタンを\nタップしてみましょう");
    };
    if (frame_g) return next();
    BattleUI::UIAttention::create(
        [next](BattleUI::UIAttention* made) {
            frame_g = made;
            type_g = 0;
            if (made) next();
        },
        nullptr);
}
static void showTips() {
    using Tips = BattleUI::Tutorial::UITutorialCtrl;
    Tips::create([](Tips* made) {
        using enum Tips::Type;
        if (made) made->addWindow({}, {SPSkill, Skill, ChangeTarget, ChangeUnit, Supporter});
    });
}

static engine::Ref<BattleButtons> instance_g;

void BattleButtons::hiddenMeanwhile(const std::function<void()>& takePicture) {
    const engine::Ref<engine::CanvasGroup> group = instance_g ? instance_g->get<engine::CanvasGroup>() : nullptr;
    const bool isHidden = group && group->alpha() == unseen;
    if (isHidden) group->setAlpha(0);
    takePicture();
    if (isHidden) group->setAlpha(unseen);
}

void BattleButtons::started() {
    instance_g = this;
    show(false);
    add("Auto-pilot", [] {
        auto& isAuto = Singleton<Config::OptionParameters>::Instance()->IsAutoPilot;
        isAuto = !isAuto;
    });
    add("Beat all", beatAll);
    add("Line up", lineUp);
    add("Hurt", [] { hurt(target()); });
    add("Hurt boss", [] { hurt(wholeTarget()); });
    add("Charge", chargeSkills);
    add("Photos", [] { Singleton<Config::OptionParameters>::Instance()->IsEnableBtlSnapMode = true; });
    // The target plays the boss. A real one falls as it does in a fight.
    const auto playBoss = [](CutType cut) { Battle::Instance()->CutMan()->play(cut, false, target(), true, nullptr); };
    add("Boss comes", [=] { playBoss(CutType::BossWarning); });
    add("Boss falls", [=] {
        UnitBase* boss = wholeTarget();
        if (boss && boss->EnemyBase() && boss->EnemyBase()->deadActionIndex >= 0)
            boss->addDamage({.damage = boss->getMaxHitPoint(), .isShowInfo = false, .attribute = {}});
        else
            playBoss(CutType::BossDefeated);
    });
    add("Fall", [] {
        if (UnitBase* player = UnitManager::Instance()->getCurrentPlayer())
            player->addDamage({.damage = 1e9f, .isShowInfo = false, .attribute = {}});
    });
    add("Retry", [] { Battle::Instance()->end(BattleOutcome::Retried, 10); });
    add("Leave", [] { Battle::Instance()->end(BattleOutcome::Retired); });
    add("White", [] { showOver(engine::Colour::white()); });
    add("Black", [] { showOver(engine::Colour::black()); });
    add("Fire", [] { showOver({1, 0.5f, 0.1f, 1}); });
    add("Numbers", showNumbers);
    add("Other hand", changeHand);
    add("Next frame", frameNext);
    add("Tips", showTips);
    add("Multi-lock", [] {
        auto options = Singleton<Config::OptionParameters>::Instance();
        options->IsBattleEnableTargetChangeButton = true;
        BattleUI::BattleUICtrl::Instance()->resetOptionParam();
        UnitLockCtrl* lock = UnitManager::Instance()->getCurrentPlayer()->LockCtrl();
        lock->UseMultiLock = true;
        lock->setMultiLockType(UnitLockCtrl::MultiLockType::Overlap);
        lock->setMaxTargetCount(8);
        lock->setMultiTargetRange(100);
        lock->setMultiLock(true);
    });
}

void BattleButtons::show(bool isShown) {
    constexpr float Below = -150, Outside = 400, Flat = 1 / 3.f; // at the upper edge, where walks tap it
    isShown_ = isShown;
    get<engine::CanvasGroup>()->setAlpha(isShown ? 1 : unseen);
    object()->rect()->setAnchoredPosition({0, isShown ? Below : engine::Walk::IsPlaying() ? 0 : Outside});
    transform()->setLocalScale({1, isShown ? 1 : Flat, 1});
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
    words->setFontSize(20);
    words->setAlignment(engine::TextAlignment::MiddleCentre);
}

void BattleButtons::eachUpdate() {
    if (engine::Input::keyDown(engine::Key::F1)) show(!isShown_);
}

}
