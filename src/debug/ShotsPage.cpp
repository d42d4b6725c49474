#include "debug/ShotsPage.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "base/Log.h"
#include "battle/Battle.h"
#include "battle/BattleDefines.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/AppTime.h"
#include "core/Singleton.h"
#include "debug/Thing.h"
#include "engine/Camera.h"
#include "engine/Gui.h"
#include "engine/Random.h"
#include "engine/Renderer.h"
#include "engine/RigidBody.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include "net/webapi/records/CommonPlayer.h"
#include "tables/Chara_BaseTableAccessor.h"
#include "user/UserStatus.h"
#include <cmath>

COMPONENT(Debug::ShotsPage)

namespace Debug {

using namespace engine;
using base::format;

void ShotsPage::fields(Fields& f) {
    f("notes_", notes_);
    f("units_", units_);
}

void ShotsPage::started() {
    Random::seed(1); // each run is like the last one
    Common::AppTime::Instance()->init();
    Singleton<Config::OptionParameters>::Instance()->setup(WebApi::Decoder::CommonSettingType()); // the usual ones
    Battle::Instance()->Defines()->setup();
    makeField();
    start(setup());
}

void ShotsPage::makeField() {
    Transform* field = Object::create("Field")->transform();
    for (int x = -4; x <= 4; ++x)
        for (int z = -1; z <= 8; ++z) {
            const float shade = (x + z) % 2 ? 0.17f : 0.2f;
            thing("Tile", Mesh::cube(), field, {float(x) * 4, -1.3f, float(z) * 4}, {4, 0.2f, 4},
                  {shade, shade, shade * 1.4f, 1});
        }
    Object* eye = Object::create("Eye");
    auto* camera = eye->add<Camera>();
    camera->setDepth(-1);
    camera->setClearMode(ClearMode::Colour);
    camera->setBackgroundColour({0.3f, 0.34f, 0.45f, 1});
    camera->setFieldOfView(50);
    eye->add<BattleCameraCtrl>();
}

Routine ShotsPage::setup() {
    co_await BattleUI::BattleUICtrl::createBattleUI();
    co_await units_->setup();
    EffectManager::Instance()->setup();
    BulletManager& bullets = *BulletManager::Instance();
    co_await bullets.setupColliderPool(bullets.BulletColliderPoolSizeMax());
    co_await bullets.setupSetoffColliderPool(32);
    UserStatus::Instance()->weaponList.clear(); // leaves those that everybody has
    UserStatus::Instance()->equipmentList.clear();
    units_->generatePlayer(
        {.playerSetting = plainUnit(Singleton<Chara_BaseTableAccessor>::Instance()->HashKeys().at(0)),
         .isCurrent = true,
         .objId = ObjId::generateId(ObjId::ManagedType::Player, 0)},
        [this](UnitBase* unit) { shooter_ = unit; });
    co_await until([this] { return bool(shooter_); });
    units_->setActivePlayerObjects(true);
    co_await nextFrame();
    units_->startupPlayerUnits();
    units_->enableCtrlPlayerUnit();
    co_await loadShots();
    isReady_ = true;
    note("ready");
}

Routine ShotsPage::loadShots() {
    shots_ = std::make_shared<ShotCtrl>();
    shots_->setupCommandsetEvent(shooter_, "pshot_trial");
    BulletManager& bullets = *BulletManager::Instance();
    bullets.fixRequestCreatePool();
    bullets.executeCreatePool();
    co_await until(
        [&] { return bullets.isLoadRequestComplete() && EffectManager::Instance()->isLoadRequestComplete(); });
}

// --- dummies

void ShotsPage::begin(const std::string& what, std::initializer_list<Vector3> dummies) {
    for (const auto& dummy : dummies_)
        if (dummy) units_->removeUnit(dummy);
    dummies_.clear();
    lines_.clear();
    shooter_->transform()->setPlace({}, {});
    for (Vector3 place : dummies) addDummy(place);
    begun_ = Time::frame();
    note(what);
}

void ShotsPage::addDummy(Vector3 place) {
    const std::string name(1, char('A' + dummies_.size()));
    Object* object =
        thing(name.c_str(), Mesh::sphere(), nullptr, place, Vector3::one() * 1.2f, {0.95f, 0.62f, 0.3f, 1});
    object->add<RigidBody>()->isKinematic = true;
    object->add<CollisionAttribute>()->SetAttribute(CollisionAttributeType::Enemy);
    auto* dummy = object->add<UnitBase>();
    dummy->objId = ObjId::generateGroup2ObjId(9, int(dummies_.size()) + 1);
    dummy->setBattleParam(BattleParamEn());
    dummy->getBattleParam()->maxHitPoint = 100000;
    dummy->resetHitPoint();
    dummy->setBodyCollider(object->transform(), 0.5f);
    object->setLayer(Layers::named("Enemy"));
    dummy->setTargetBase(object->transform());
    dummy->onDamageCallback = [this, name](BulletBase*, const AdditionalInfo*, Vector3, float damage) {
        note(format("{0} is hit, {1:0}", name, damage));
    };
    units_->addUnitBase(UnitType::Enemy, dummy);
    units_->addTargetBase(UnitType::Enemy, dummy->getTargetBase());
    dummies_.push_back(dummy);
}

// --- its buttons

void ShotsPage::fire(const std::string& what, int command, std::initializer_list<Vector3> dummies) {
    begin(what, dummies);
    shots_->execEvents(shooter_, command, 0, [this](bool abort) { note(abort ? "aborted" : "complete"); });
}

void ShotsPage::enemyFires() {
    begin("both sides fire", {{0, 0, 16}});
    UnitBase* enemy = dummies_.front();
    enemy->transform()->setAngles({0, 180, 0});
    enemyShots_ = std::make_shared<ShotCtrl>();
    enemyShots_->setupEvent(enemy, "eshot_gun", 0, 0);
    BulletManager::Instance()->setNeedFixRequestCreatePool();
    enemyShots_->execEvents(enemy, 0, 0, nullptr);
    shots_->execEvents(shooter_, 1, 0, nullptr);
}

void ShotsPage::immediateGui() {
    if (!isReady_) return;
    float y = 100; // below the battle's display
    const auto button = [&](const std::string& text) {
        const bool isPressed = Gui::button({550, y, 150, 46}, text);
        y += 50;
        return isPressed;
    };
    constexpr Vector3 row[] = {{0, 0, 3.2f}, {0, 0, 3.8f}, {0, 0, 4.4f}};
    if (button("Fan")) fire("fan", 1, {});
    if (button("Short")) fire("short", 2, {});
    if (button("One of three")) fire("one of three", 2, {row[1], row[2], row[0]});
    if (button("All of three")) fire("all of three", 3, {row[1], row[2], row[0]});
    if (button("Homing")) fire("homing", 4, {{4, 0, 18}});
    if (button("Ghost")) fire("ghost", 5, {{0, 0, 15}});
    if (button("Beam")) fire("beam", 6, {{0, 0, 8}});
    if (button("Both sides")) enemyFires();
    if (button(isAside_ ? "From behind" : "From aside")) isAside_ = !isAside_;
}

// --- what it writes

void ShotsPage::note(const std::string& what) {
    const std::string line = format("{0} {1}", Time::frame() - begun_, what);
    base::log(line);
    lines_.push_back(line);
    if (lines_.size() > 14) lines_.erase(lines_.begin());
    std::string all;
    for (const std::string& each : lines_) all += each + "\n";
    notes_->setText(all);
}

void ShotsPage::eachLateUpdate() {
    if (isAside_) {
        Transform& eye = *BattleCameraCtrl::Instance()->transform();
        eye.setPosition({7, 9, -12});
        eye.lookAt({0, -4, 5});
    }
    if (isReady_) watchBullets();
}

void ShotsPage::watchBullets() {
    std::string angles;
    int shots = 0;
    for (auto& [id, flight] : flights_) flight.isOver = true;
    for (auto side : {CollisionAttributeType::PlayerBullet, CollisionAttributeType::EnemyBullet})
        for (const auto& bullet : BulletManager::Instance()->getActiveBulletList(side)) {
            if (!bullet) continue;
            const Vector3 place = bullet->getPosition();
            const auto [found, isNew] = flights_.try_emplace(bullet->instanceId());
            Flight& flight = found->second;
            if (isNew) {
                const Vector3 way = bullet->getDirection();
                angles += format(" {0:0}", std::atan2(way.x, way.z) * 180 / float(M_PI));
                ++shots;
                flight.from = flight.place = bullet->getHitDirectionBase();
            }
            if (++flight.frames <= 4) flight.steps += format(" {0:0.0}", distance(place, flight.place));
            flight.place = place;
            flight.isOver = false;
        }
    if (shots) note(format("{0} shots at{1} degrees", shots, angles));
    std::erase_if(flights_, [this](const auto& each) {
        const Flight& flight = each.second;
        if (flight.isOver)
            note(format("one ends after {0} frames,{1} …, {2:0.0} away", flight.frames, flight.steps,
                        distance(flight.place, flight.from)));
        return flight.isOver;
    });
}

}
