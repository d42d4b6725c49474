#include "debug/UnitsPage.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "base/Log.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/areas/AreaFinishCondition.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/areas/WavePlacement.h"
#include "battle/bullets/AdditionalInfo.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/photo/Root.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/RxEx.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "debug/Thing.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/RigidBody.h"
#include "engine/physics/SphereCollider.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "net/webapi/records/CommonPlayer.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "user/UserStatus.h"
#include <cmath>

COMPONENT(Debug::UnitsPage)

namespace Debug {

using namespace engine;
using base::format;
using Common::AppTime;

void UnitsPage::fields(Fields& f) {
    f("state_", state_);
    f("notes_", notes_);
    f("battle_", battle_);
    f("area_", area_);
    f("wave_", wave_);
    f("units_", units_);
}

void UnitsPage::started() {
    Random::seed(1); // each run is like the last one
    AppTime::Instance()->init();
    Singleton<Config::OptionParameters>::Instance()->setup(WebApi::Decoder::CommonSettingType()); // the usual ones
    battle_->Defines()->setup();
    UnitManager::enemyAttackDisable_g = true; // she alone is tried here
    makeField();
    start(setup());
}

Routine UnitsPage::setup() {
    co_await BattleUI::BattleUICtrl::createBattleUI();
    BattleUI::BattleUICtrl::Instance()->SnapModeRoot()->object()->setActive(false); // its white page hides the field
    co_await units_->setup();
    BulletManager& bullets = *BulletManager::Instance();
    co_await bullets.setupColliderPool(bullets.BulletColliderPoolSizeMax());
    wave_->addFormationData("form_enemy_arrow");
    UserStatus::Instance()->weaponList.clear(); // leaves those
    UserStatus::Instance()->equipmentList.clear();
    const auto& charas = *Singleton<Chara_BaseTableAccessor>::Instance();
    for (int slot = 0; slot < 3; ++slot) {
        const UnitManager::GeneratePlayerInfo info{.playerSetting = plainUnit(charas.HashKeys().at(size_t(slot))),
                                                   .isCurrent = slot == 0,
                                                   .objId = ObjId::generateId(ObjId::ManagedType::Player, slot)};
        co_await RxEx::makeFromCB<UnitBase*>(
            [=, this](UnitManager::GeneratePlayerCallback made) { units_->generatePlayer(info, std::move(made)); });
    }
    for (const auto& unit : units_->getPlayerList()) { // all of one speed, so that it can be measured
        unit->ListIndex = unit->objId.PlayerSlot();
        unit->getBattleParam()->baseMoveSpeed = 100;
        unit->getBattleParam()->dirty = true;
    }
    bullets.fixRequestCreatePool();
    bullets.executeCreatePool();
    co_await until([&] { return bullets.isLoadRequestComplete(); });
    units_->setActivePlayerObjects(true);
    co_await nextFrame();
    units_->startupPlayerUnits();
    wave_->startWaveBattle();
    area_->IsInAction(true);
    units_->enableCtrlPlayerUnit();
    units_->isCheckAlivePlayer = true;
    isReady_ = true;
    note("ready");
}

// --- the field

void UnitsPage::makeField() {
    Transform* field = Object::create("Field")->transform();
    constexpr int half = 7;
    for (int x = -half; x <= half; ++x)
        for (int z = -half; z <= half; ++z) {
            if (x * x + z * z > half * half + 6) continue;
            const float shade = (x + z) % 2 ? 0.23f : 0.27f;
            thing("Tile", Mesh::cube(), field, {float(x) * 8, -1.3f, float(z) * 8}, {8, 0.2f, 8},
                  {shade * 0.8f, shade, shade * 1.25f, 1});
        }
    const float radius = units_->MovableRadius;
    for (int i = 0; i < 48; ++i) { // the border
        const float turn = (float(i) + 0.5f) * float(M_PI) / 24;
        thing("Post", Mesh::cube(), field, {std::sin(turn) * radius, -0.7f, std::cos(turn) * radius}, {0.3f, 1, 0.3f},
              {0.3f, 0.85f, 1, 1});
    }
    Object* eye = Object::create("Eye");
    auto* camera = eye->add<Camera>();
    camera->setDepth(-1);
    camera->setClearMode(ClearMode::Colour);
    camera->setBackgroundColour({0.42f, 0.58f, 0.74f, 1});
    camera->setFieldOfView(50);
    eye->add<BattleCameraCtrl>();
}

void UnitsPage::addDummies(int count, float distance) {
    UnitBase* unit = current();
    const Transform& place = *unit->transform();
    for (int i = 0; i < count; ++i) {
        const float aside = (float(i) - float(count - 1) / 2) * 5;
        Object* dummy = thing("Dummy", Mesh::sphere(), nullptr,
                              place.position() + place.forward() * (distance + std::abs(aside)) + place.right() * aside,
                              Vector3::one() * 1.6f, {0.95f, 0.45f, 0.3f, 1});
        dummy->add<RigidBody>()->isKinematic = true;
        dummy->add<CollisionAttribute>()->SetAttribute(CollisionAttributeType::Enemy);
        auto* enemy = dummy->add<UnitBase>();
        enemy->objId = ObjId::generateGroup2ObjId(9, ++dummies_);
        enemy->setBattleParam(std::make_shared<UnitBattleParam>());
        enemy->resetHitPoint();
        enemy->setBodyCollider(dummy->transform(), 0.5f);
        dummy->setLayer(Layers::named("Enemy"));
        enemy->setTargetBase(dummy->transform());
        enemy->calcDamage = [params = enemy->getBattleParam()](BulletBase* bullet, const AdditionalInfo& info) {
            return params->calcDamage(bullet->getBulletAttackParams(), bullet->calcDecayBulletDamageRatio(), info);
        };
        units_->addUnitBase(UnitType::Enemy, enemy);
        units_->addTargetBase(UnitType::Enemy, enemy->getTargetBase());
    }
}

// Two seconds from now, one each half second.
void UnitsPage::addGroup(const std::string& enemyId) {
    GenerateGroupInfo info;
    info.groupId = std::to_string(++groups_);
    info.enemyId = enemyId;
    info.formId = "form_enemy_arrow";
    info.wait = 2;
    info.delay = 0.5f;
    const Transform& place = *current()->transform();
    info.position = place.position() + place.forward() * 14 + Vector3(-3, 1, 0);
    info.angles = {0, place.angles().y + 180, 0};
    info.placement = WavePlacement::CenterPositionAngle; // turned where it stands
    info.actions = {-1, -1, -1, -1};
    const float begin = UnitManager::AreaTime();
    units_->generateGroup(info, [this, begin, id = info.groupId](std::shared_ptr<WaveGroup> group) {
        note(format("group {0}: {1} have come after {2:0.0} s", id, group->Count(), UnitManager::AreaTime() - begin));
    });
}

void UnitsPage::kill(UnitBase* unit) {
    if (unit) unit->addDamage({.damage = unit->getMaxHitPoint()});
}

UnitBase* UnitsPage::current() const { return units_ ? units_->getCurrentPlayer() : nullptr; }

// --- its buttons

void UnitsPage::immediateGui() {
    UnitBase* unit = current();
    if (!isReady_ || !unit) return;
    float y = 100; // below the battle's display
    const auto button = [&](const std::string& text) {
        const bool isPressed = Gui::button({540, y, 160, 52}, text);
        y += 58;
        return isPressed;
    };
    for (int slot = 0; slot < 3; ++slot)
        if (button("Lead " + std::to_string(slot + 1))) units_->requestChangePlayer(slot, false);
    if (button("Three dummies")) addDummies(3, 22);
    if (button("Group")) addGroup("enemy_001");
    if (button("Lost group")) addGroup("nobody");
    auto& isAuto = Singleton<Config::OptionParameters>::Instance()->IsAutoPilot;
    if (button(isAuto ? "Auto-pilot off" : "Auto-pilot on")) isAuto = !isAuto;
    if (button("Kill target"))
        if (TargetBase* target = unit->LockCtrl()->getLockTarget()) kill(target->getUnitBase());
    if (button("Kill leader")) kill(unit);
    const auto put = [&](float z) { unit->transform()->setPlace(place_ = {0, 0, z}, {}); };
    if (button("To the border")) put(units_->MovableRadius - 6);
    if (button("Back")) put(0);
}

// --- what she does

bool UnitsPage::Since::begins(bool now) {
    if (!now || isOn) return false;
    isOn = true;
    time = Time::time();
    return true;
}
bool UnitsPage::Since::ends(bool now, double& seconds) {
    if (now || !isOn) return false;
    isOn = false;
    seconds = Time::time() - time;
    return true;
}

void UnitsPage::note(const std::string& what) {
    base::log(what);
    lines_.push_back(what);
    if (lines_.size() > 8) lines_.erase(lines_.begin());
    std::string all;
    for (const std::string& line : lines_) all += (all.empty() ? "" : "\n") + line;
    notes_->setText(all);
}

void UnitsPage::eachUpdate() {
    UnitBase* unit = current();
    if (!isReady_ || !unit) return;
    watchTurns(*unit);
    watch(*unit);
    state_->setText(state(*unit));
    const bool isAllDead = area_->FinishCondition().IsPlayerAllDead();
    if (isAllDead && !isAllDead_) note("all have fallen");
    isAllDead_ = isAllDead;
    const int enemies = units_->getEnemyListCount();
    if (enemies == 0 && enemies_ > 0) note("no enemy is left");
    enemies_ = enemies;
}

void UnitsPage::watch(const UnitBase& unit) {
    watchRun(unit);
    watchStamina(unit);
    const std::string& aim = unit.LockCtrl()->getLockTargetId();
    if (aim != aim_) note(aim.empty() ? "aims at nobody" : "aims at " + aim);
    aim_ = aim;
}

void UnitsPage::watchTurns(const UnitBase& unit) {
    double seconds = 0;
    if (watched_ != &unit) {
        const bool follows = fallen_.ends(false, seconds);
        note("leads " + unit.objId.Id() + (follows ? format(" after {0:0.0} s", seconds) : ""));
        watched_ = const_cast<UnitBase*>(&unit);
        place_ = start_ = unit.transform()->position();
        runs_ = steps_ = unhurt_ = dashes_ = isTired_ = rests_ = waits_ = mayNotSwap_ = stands_ = {};
    }
    if (fallen_.begins(!unit.isAlive)) note("falls");
    const UnitMainCtrl& main = *unit.MainCtrl();
    waits_.begins(!main.IsInput());
    if (waits_.ends(!main.IsInput(), seconds)) note(format("{0} obeys after {1:0.0} s", unit.objId.Id(), seconds));
    mayNotSwap_.begins(!main.enableCharaChange());
    if (mayNotSwap_.ends(!main.enableCharaChange(), seconds)) note(format("may swap after {0:0.0} s", seconds));
}

void UnitsPage::watchRun(const UnitBase& unit) {
    const Vector3 place = unit.transform()->position();
    const float speed = distance(place, place_) / Time::delta();
    place_ = place;
    double seconds = 0;

    const UnitMoveCtrl& move = *unit.MoveCtrl();
    if (steps_.begins(move.isStep())) start_ = place;
    if (steps_.ends(move.isStep(), seconds))
        note(format("steps {0:0.0} units in {1:0.0} s", distance(start_, place), seconds));
    const bool isUnhurt = unit.BodyCollider() && !unit.BodyCollider()->isEnabled();
    unhurt_.begins(isUnhurt);
    if (unhurt_.ends(isUnhurt, seconds)) note(format("can be hit after {0:0.0} s", seconds));

    const bool isRunning = speed > 0.1f && !move.isStep();
    if (runs_.begins(isRunning)) fastest_ = 0;
    fastest_ = std::max(fastest_, speed);
    if (runs_.ends(isRunning, seconds))
        note(format("ran for {0:0.0} s, at most {1:0.0} units a second", seconds, fastest_));

    const float far = Vector2{place.x, place.z}.length();
    const bool isAtBorder = far > units_->MovableRadius - 0.01f;
    if (stands_.begins(isAtBorder)) note(format("stands at the border, {0:0.0} units from the middle", far));
    stands_.ends(isAtBorder, seconds);
}

void UnitsPage::watchStamina(const UnitBase& unit) {
    const UnitMainCtrl& main = *unit.MainCtrl();
    const bool isDash = unit.MoveCtrl()->isDash();
    double seconds = 0;
    if (dashes_.begins(isDash)) note("dashes");
    if (dashes_.ends(isDash, seconds)) note(format("dashed for {0:0.0} s", seconds));
    if (isTired_.begins(main.OverHeat)) note("is tired");
    if (isTired_.ends(main.OverHeat, seconds)) note(format("recovers after {0:0.0} s", seconds));
    const bool isResting = !main.OverHeat && main.getStaminaRatio() < 1 && !isDash;
    rests_.begins(isResting);
    if (rests_.ends(isResting, seconds) && main.getStaminaRatio() == 1)
        note(format("is fresh after {0:0.0} s", seconds));
}

std::string UnitsPage::state(const UnitBase& unit) const {
    const Vector3 at = unit.transform()->position();
    const UnitMainCtrl& main = *unit.MainCtrl();
    const PlayerActionCtrl& action = *unit.ActionCtrl();
    return format("{0}\nplace {1:0.0}  {2:0.0}  {3:0.0}\nforce {4:0.00}\n", unit.name(), at.x, at.y, at.z,
                  unit.MoveCtrl()->getMoveForce()) +
           format("stamina {0:0}{1}\ntarget {2}\nmode {3}\nhit points {4:0}", main.getStamina(),
                  main.OverHeat ? " (tired)" : "", unit.LockCtrl()->getLockTargetId(),
                  action.isCombatMode()  ? "combat"
                  : action.isShootMode() ? "shoot"
                                         : "none",
                  unit.getHitPoint());
}

}
