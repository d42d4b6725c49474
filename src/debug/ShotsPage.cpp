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
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/photo/Root.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotEvent.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "debug/Thing.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/RigidBody.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "net/webapi/records/CommonPlayer.h"
#include "sound/Player.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "user/UserStatus.h"
#include <cmath>
#include <set>

COMPONENT(Debug::ShotsPage)

namespace Debug {

using namespace engine;
using base::format;
using Common::AppTime;

void ShotsPage::fields(Fields& f) {
    f("notes_", notes_);
    f("units_", units_);
    f("wall_", wall_);
}

void ShotsPage::started() {
    Random::seed(1); // each run is like the last one
    AppTime::Instance()->init();
    Singleton<Config::OptionParameters>::Instance()->setup(WebApi::Decoder::CommonSettingType()); // the usual ones
    Battle::Instance()->Defines()->setup();
    makeField();
    start(setup());
}

void ShotsPage::makeField() {
    Transform* field = Object::create("Field")->transform();
    for (int x = -4; x <= 4; ++x)
        for (int z = -2; z <= 8; ++z) {
            const float shade = (x + z) % 2 ? 0.17f : 0.2f;
            thing("Tile", Mesh::cube(), field, {float(x) * 4, -1.3f, float(z) * 4}, {4, 0.2f, 4},
                  {shade, shade, shade * 1.4f, 1});
        }
    thing("Look", Mesh::cube(), wall_->transform(), {}, {2, 3, 0.2f}, {0.8f, 0.2f, 0.3f, 1});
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
    BattleUI::BattleUICtrl::Instance()->SnapModeRoot()->object()->setActive(false); // its white page hides the field
    co_await Sound::Player::setupAsObservable();
    co_await units_->setup();
    EffectManager::Instance()->setup();
    BulletManager& bullets = *BulletManager::Instance();
    co_await bullets.setupColliderPool(bullets.BulletColliderPoolSizeMax());
    co_await bullets.setupSetoffColliderPool(32);
    UserStatus::Instance()->weaponList.clear(); // leaves those that everybody has
    UserStatus::Instance()->equipmentList.clear();
    UnitManager::GeneratePlayerInfo info;
    info.playerSetting = plainUnit(Singleton<Chara_BaseTableAccessor>::Instance()->HashKeys().at(0));
    info.isCurrent = true;
    info.objId = ObjId::generateId(ObjId::ManagedType::Player, 0);
    units_->generatePlayer(info, [this](UnitBase* unit) { shooter_ = unit; });
    co_await until([this] { return bool(shooter_); });
    units_->setActivePlayerObjects(true);
    co_await nextFrame();
    units_->startupPlayerUnits();
    units_->enableCtrlPlayerUnit();
    shots_ = std::make_shared<ShotCtrl>();
    shots_->setupCommandsetEvent(shooter_, "pshot_trial");
    twin_ = std::make_shared<ShotCtrl>();
    twin_->setupCommandsetEvent(shooter_, "pshot_trial");
    BulletManager::Instance()->requestCreatePoolEnemy("ebullet_gun", 0);
    co_await loadShots();
    isReady_ = true;
    note("ready");
}

Routine ShotsPage::loadShots() {
    BulletManager& bullets = *BulletManager::Instance();
    bullets.fixRequestCreatePool();
    bullets.executeCreatePool();
    co_await until(
        [&] { return bullets.isLoadRequestComplete() && EffectManager::Instance()->isLoadRequestComplete(); });
}

Routine ShotsPage::takeWeapon(std::string shotId) {
    begin(shotId, {{-4, 0, 14}, {0, 0, 14}, {4, 0, 14}});
    shooter_->ActionCtrl()->setupShotEvents(shotId);
    co_await loadShots();
    co_await until([this] { return shooter_->LockCtrl()->isLockOn(); });
    allow(true);
    note("ready to charge");
}

// --- the weapons of the game

Routine ShotsPage::takeNextWeapon() {
    const auto weapons = Singleton<Weapon_BaseTableAccessor>::Instance();
    const std::vector<std::string>& all = weapons->Keys();
    const auto now = std::ranges::find(all, weapon_);
    weapon_ = now == all.end() || now + 1 == all.end() ? all.front() : *(now + 1);
    const std::string shotId = weapons->getShotId(weapon_);
    const int first = weapons->getAttribute1st(weapon_), second = weapons->getAttribute2nd(weapon_);
    if (shotId.empty()) {
        shooter_->setShortWepAttribute(first, second);
        shooter_->ActionCtrl()->getAttackCtrl()->setupNormal(weapons->getAttackId(weapon_),
                                                             weapons->getComboId(weapon_), 0);
        begin(weapon_, {{-1, 0, 6}, {1, 0, 6}, {0, 0, 9}});
        co_await loadShots();
        note("she has " + weapon_);
    } else {
        shooter_->setLongWepAttribute(first, second);
        co_await takeWeapon(shotId);
        note("she has " + weapon_);
    }
}

// As a hand would, five times a second. Charged shots want a real finger on the pad.
Routine ShotsPage::weigh() {
    begin("weighs " + weapon_, {{0, 0, 9}});
    co_await until([this] { return shooter_->LockCtrl()->isLockOn(); });
    allow(true);
    constexpr int seconds = 6;
    const float before = allDamage_;
    for (int i = 0; i < seconds * 5; ++i) {
        if (Singleton<Weapon_BaseTableAccessor>::Instance()->getShotId(weapon_).empty())
            shooter_->ActionCtrl()->attack({}, false);
        else if (!shooter_->MainCtrl()->checkFreeze())
            shooter_->ActionCtrl()->shot(ShotCommandType::Stand1, false, false);
        co_await engine::seconds(0.2);
    }
    note(format("{0}: {1:0} a second", weapon_, (allDamage_ - before) / seconds));
    allow(false);
}

// --- dummies

void ShotsPage::begin(const std::string& what, Places dummies) {
    for (const auto& dummy : dummies_) {
        if (!dummy) continue;
        dummy->object()->setActive(false);
        units_->removeUnit(dummy);
    }
    dummies_.clear();
    shooter_->ActionCtrl()->reset(true);
    BulletManager::Instance()->freeAll();
    flights_.clear();
    funnels_.clear();
    lines_.clear();
    hitCount_ = 0;
    shooter_->transform()->setPlace({}, {});
    allow(false);
    shooter_->MainCtrl()->resetStamina(1);
    for (Vector3 place : dummies) addDummy(place);
    begun_ = Time::frame();
    note(what);
}

// A finger on a button is one on the field too.
void ShotsPage::allow(bool isAllowed) {
    shooter_->ActionCtrl()->EnableShot = shooter_->ActionCtrl()->EnableAttack = isAllowed;
}

void ShotsPage::addDummy(Vector3 place) {
    const std::string name(1, char('A' + dummies_.size()));
    Object* object = thing(name.c_str(), Mesh::sphere(), nullptr, place, Vector3::one(), {0.95f, 0.62f, 0.3f, 1});
    object->add<RigidBody>()->isKinematic = true;
    object->add<CollisionAttribute>()->SetAttribute(CollisionAttributeType::Enemy);
    auto* dummy = object->add<UnitBase>();
    dummy->objId = ObjId::generateGroup2ObjId(9, int(dummies_.size()) + 1);
    BattleParamEn params;
    params.maxHitPoint = 100000;
    params.baseAttack = 10;
    dummy->setBattleParam(params);
    dummy->resetHitPoint();
    dummy->setBodyCollider(object->transform(), 0.5f);
    object->setLayer(Layers::named("Enemy"));
    dummy->setTargetBase(object->transform());
    dummy->calcDamage = [params = dummy->getBattleParam()](BulletBase* bullet, const AdditionalInfo& info) {
        return params->calcDamage(bullet->getBulletAttackParams(), bullet->calcDecayBulletDamageRatio(), info);
    };
    dummy->onDamageCallback = [this, name](BulletBase*, const AdditionalInfo*, Vector3, float damage) {
        hits_ += " " + name;
        ++hitCount_;
        damage_ += damage;
        allDamage_ += damage;
    };
    units_->addUnitBase(UnitType::Enemy, dummy);
    units_->addTargetBase(UnitType::Enemy, dummy->getTargetBase());
    dummies_.push_back(dummy);
}

// --- shots

void ShotsPage::fire(const std::string& what, int command, Places dummies) {
    begin(what, dummies);
    const auto shoot = [this, command] {
        shots_->execEvents(shooter_, command, 0, [this](bool abort) { note(abort ? "aborted" : "complete"); });
    };
    if (dummies_.empty()) return shoot();
    shooter_->LockCtrl()->setLockTarget(dummies_.front()->getTargetBaseFirst(), true);
    shoot();
}

// Two controllers with one seed stand for two devices.
void ShotsPage::fireTwice() {
    begin("twice with one seed", {});
    for (ShotCtrl* shots : {shots_.get(), twin_.get()}) {
        shots->Xorshift().Seed(5);
        shots->execEvents(shooter_, 7, 0, nullptr);
    }
    compares_ = true;
}

void ShotsPage::compareTwins() {
    const auto& bullets = BulletManager::Instance()->getActiveBulletList(CollisionAttributeType::PlayerBullet);
    const bool isEqual = std::ranges::all_of(bullets, [&](const BulletBase* bullet) {
        return std::ranges::count_if(bullets, [&](const BulletBase* other) {
                   return bullet->getPosition() == other->getPosition() &&
                          bullet->getDirection() == other->getDirection();
               }) == 2;
    });
    note(isEqual ? format("{0} and {0} fly alike", bullets.size() / 2) : "they differ");
}

Routine ShotsPage::fireInPause() {
    fire("all go in a pause", 129, {});
    co_await nextFrame();
    AppTime::timeScale_g = 0;
    co_await nextFrame();
    BulletManager::Instance()->freeAll();
    shots_->execEvents(shooter_, 129, 0, nullptr);
    co_await realSeconds(0.3);
    AppTime::timeScale_g = 1;
    note("goes on");
}

void ShotsPage::enemyFires(int dummy, const UnitBase& at) {
    UnitBase* enemy = dummies_.at(size_t(dummy));
    enemy->transform()->lookAt(at.transform()->position());
    enemyShots_ = std::make_shared<ShotCtrl>();
    enemyShots_->setupEvent(enemy, "eshot_gun", 0, 0);
    enemyShots_->execEvents(enemy, 0, 0, nullptr);
}

// --- melee

// She aims by herself, once the dummies are in the picture.
void ShotsPage::aimAndStrike(const std::string& what, Places dummies) {
    begin(what, dummies);
    start(strike());
}
Routine ShotsPage::strike() {
    co_await until([this] { return shooter_->LockCtrl()->isLockOn(); });
    begun_ = Time::frame();
    strikeNow({});
}

void ShotsPage::strikeNow(Vector3 flick) {
    allow(true);
    if (flick == Vector3())
        shooter_->ActionCtrl()->attack(true); // as the sword's button
    else
        shooter_->ActionCtrl()->attack(flick, false);
    allow(false);
}

// --- its buttons

void ShotsPage::immediateGui() {
    if (!isReady_) return;
    shotButtons();
    unitButtons();
}

static bool button(float x, float& y, const std::string& text) {
    const bool isPressed = Gui::button({x, y, 150, 44}, text);
    y += 47;
    return isPressed;
}

void ShotsPage::shotButtons() {
    float y = 100; // below the battle's display
    const auto pressed = [&](const std::string& text) { return button(560, y, text); };
    constexpr Vector3 near{0, 0, 3.2f}, middle{0, 0, 3.8f}, far{0, 0, 4.4f};
    if (pressed("Fan")) fire("fan", 1, {});
    if (pressed("Short")) fire("short", 2, {});
    if (pressed("One of three")) fire("one of three", 2, {middle, far, near});
    if (pressed("All of three")) fire("all of three", 3, {middle, far, near});
    if (pressed("Homing")) fire("homing", 4, {{0, 0, 16}});
    if (pressed("Ghost")) fire("ghost", 5, {{0, 0, 15}});
    if (pressed("Moon")) fire("moon", 130, {{2, 0, 0}});
    if (pressed("Beside")) fire("beside", 131, {{4, 0, 12}});
    if (pressed("Beam")) fire("beam", 6, {{0, 0, 8}});
    if (pressed("Wall")) wall_->setActive(!wall_->isActive());
    if (pressed("Seventeen")) fire("17 of 16", 129, {});
    if (pressed("Pause")) start(fireInPause());
    if (pressed("Twins")) fireTwice();
    if (pressed("Flick up")) strikeNow(Vector3::up());
    if (pressed("Flick down")) strikeNow(-Vector3::up());
    if (pressed("Both sides")) {
        fire("both sides", 1, {{0, 0, 14}});
        enemyFires(0, *shooter_);
    }
}

void ShotsPage::unitButtons() {
    float y = 100; // below the battle's display
    const auto pressed = [&](const std::string& text) { return button(10, y, text); };
    if (pressed(isAside_ ? "From behind" : "From aside")) isAside_ = !isAside_;
    if (pressed("Strike")) aimAndStrike("strike", {{0, 0, 6}});
    if (pressed("Again")) strikeNow({});
    if (pressed("From the front")) enemyFires(0, *shooter_);
    if (pressed("From the back")) {
        addDummy(shooter_->transform()->position() - shooter_->transform()->forward() * 4);
        enemyFires(int(dummies_.size()) - 1, *shooter_);
    }
    if (pressed("Funnels")) fire("funnels", 64, {{0, 0, 14}});
    if (pressed("Decoy")) fire("decoy", 65, {{0, 0, 14}});
    if (pressed("Hit decoy"))
        for (FunnelCtrl* funnel : Object::findAll<FunnelCtrl>()) enemyFires(0, *funnel->FunnelUnit());
    if (pressed("No such funnel")) fire("no such funnel", 128, {});
    if (pressed("Her gun")) start(takeWeapon("pshot_gun"));
    if (pressed("Three locks")) start(takeWeapon("pshot_trial_lock"));
    if (pressed("Gatling")) start(takeWeapon("pshot_trial_gatling"));
    if (pressed("Next weapon")) start(takeNextWeapon());
    if (pressed("Weigh")) start(weigh());
    if (pressed("Kill target")) units_->removeUnit(dummies_.front());
    if (pressed("Kill her")) shooter_->addDamage({.damage = shooter_->getMaxHitPoint()});
}

// --- what it writes

void ShotsPage::note(const std::string& what) {
    const int64_t frame = Time::frame() - begun_;
    if (!lines_.empty() && lines_.back().frame == frame && lines_.back().text == what)
        ++lines_.back().count;
    else
        lines_.push_back({frame, what, 1});
    if (lines_.size() > 13) lines_.erase(lines_.begin());
    base::log(format("{0} {1}", frame, what));
    std::string all;
    for (const Line& line : lines_)
        all += format(line.count > 1 ? "{0} {1}, {2} times\n" : "{0} {1}\n", line.frame, line.text, line.count);
    notes_->setText(all);
}

void ShotsPage::eachLateUpdate() {
    if (isAside_) {
        Transform& eye = *BattleCameraCtrl::Instance()->transform();
        eye.setPosition({2.5f, 11, -12});
        eye.lookAt({0.8f, -4, 5});
    }
    if (!isReady_) return;
    if (!hits_.empty())
        note(format("hits{0}, damage {1:0}, {2} in all", std::exchange(hits_, ""), std::exchange(damage_, 0),
                    hitCount_));
    watchBullets();
    watchFunnels();
    watchStrike();
    if (std::exchange(compares_, false)) compareTwins();
}

void ShotsPage::watchBullets() {
    std::multiset<int> angles;
    std::vector<const BulletBase*> flying;
    for (auto side : {CollisionAttributeType::PlayerBullet, CollisionAttributeType::EnemyBullet})
        for (const auto& each : BulletManager::Instance()->getActiveBulletList(side)) {
            BulletBase* bullet = each;
            if (!bullet) continue;
            auto flight = std::ranges::find_if(
                flights_, [&](const Flight& f) { return f.bullet == bullet && f.number == bullet->flights(); });
            if (flight == flights_.end()) {
                const Vector3 way = bullet->getDirection();
                angles.insert(int(std::lround(std::atan2(way.x, way.z) * 180 / float(M_PI))));
                flight = flights_.emplace(flights_.end());
                flight->bullet = bullet;
                flight->number = bullet->flights();
                flight->from = flight->place = bullet->getHitDirectionBase();
                flight->direction = way;
                flight->length = bullet->transform()->localScale().z;
            }
            watchFlight(*flight);
            flying.push_back(bullet);
        }
    std::string shots;
    for (int angle : angles) shots += format(" {0}", angle);
    if (!angles.empty()) note(format("{0} shots at{1}", angles.size(), shots));

    for (Flight& flight : flights_)
        if (flight.ended == 0 && std::ranges::find(flying, flight.bullet.get()) == flying.end()) {
            flight.ended = Time::frame();
            note(endOf(flight));
        }
    std::erase_if(flights_, [this](const Flight& flight) {
        const bool isBack =
            !flight.bullet || flight.bullet->flights() != flight.number || !flight.bullet->object()->isActive();
        if (isBack) note(format("is back after {0:0.00} s", float(Time::frame() - flight.ended) / 60));
        return isBack;
    });
}

void ShotsPage::watchFlight(Flight& flight) {
    const BulletBase& bullet = *flight.bullet;
    const float step = distance(bullet.getPosition(), flight.place);
    if (++flight.frames <= 4) flight.steps += format(" {0:0.0}", step);
    flight.longest = std::max(flight.longest, step);
    if (const float turn = angle(flight.direction, bullet.getDirection()); turn > 0.05f) {
        flight.turn = std::max(flight.turn, turn);
        flight.lastTurn = flight.frames;
    }
    flight.place = bullet.getPosition();
    flight.direction = bullet.getDirection();
    const float length = bullet.transform()->localScale().z;
    if (std::abs(length - flight.length) > 0.02f) note(format("its length is {0:0.00}", length));
    flight.length = length;
}

std::string ShotsPage::endOf(const Flight& flight) const {
    std::string text =
        format("ends after {0} frames, {1:0.0} away", flight.frames, distance(flight.place, flight.from));
    text += flight.frames <= 4 ? ", steps" + flight.steps : format(", longest step {0:0.0}", flight.longest);
    if (flight.turn > 0) text += format(", turned by {0:0.0} at most, until {1}", flight.turn, flight.lastTurn);
    return text;
}

void ShotsPage::watchFunnels() {
    constexpr const char* states[] = {"waits", "opens", "chases", "shoots", "leaves", "is back"};
    constexpr int back = 5;
    std::map<int, int> now;
    for (const FunnelCtrl* funnel : Object::findAll<FunnelCtrl>()) now[funnel->instanceId()] = int(funnel->getState());
    for (const auto& [id, state] : funnels_) now.try_emplace(id, back);
    for (const auto& [id, state] : now) {
        const auto before = funnels_.find(id);
        if (before == funnels_.end() ? state != back : before->second != state)
            note(std::string("a funnel ") + states[state]);
    }
    std::erase_if(now, [](const auto& each) { return each.second == back; });
    funnels_ = now;
}

void ShotsPage::watchStrike() {
    const AttackCtrl* attacks = shooter_->ActionCtrl()->getAttackCtrl();
    const AttackBase* attack = attacks ? attacks->getCurrentAttackBase() : nullptr;
    const std::string now = !attack || !attack->isAttack()
                                ? "is idle"
                                : format(attack->isDash() ? "dashes for {0}" : "strikes {0}{1}",
                                         attack->getCurrentCommandId(), attack->isJustAttack() ? " in time" : "");
    if (now == strike_) return;
    strike_ = now;
    note(format("she {0}, stamina {1:0.00}", now, shooter_->MainCtrl()->getStaminaRatio()));
}

}
