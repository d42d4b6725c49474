#include "debug/EnemiesPage.h"
#include "base/Format.h"
#include "base/Log.h"
#include "battle/TemplatePoolManager.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/RadarManager.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/Singleton.h"
#include "core/time/AppTime.h"
#include "debug/Thing.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Renderer.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "tables/battle/EnemyparameterTableAccessor.h"
#include <cmath>

COMPONENT(Debug::EnemiesPage)

namespace Debug {

using namespace engine;
using Common::AppTime;

void EnemiesPage::fields(Fields& f) { f("report_", report_); }

void EnemiesPage::created() {
    EnemyBase::debugEvent_g = [this](const EnemyBase& enemy, const char* event, const std::string& what) {
        tell(enemy, event, what);
    };
}

void EnemiesPage::destroyed() { EnemyBase::debugEvent_g = nullptr; }

void EnemiesPage::started() {
    Random::seed(1); // each run is like the last one
    AppTime::Instance()->init();
    ServiceLocator<Common::TemplatePoolManager>::create();
    Object* managers = Object::create("Managers");
    managers->add<EffectManager>();
    managers->add<BulletManager>();
    managers->add<RadarManager>();
    units_ = managers->add<UnitManager>();
    makeField();
    makeTarget();
    start(setup());
}

Routine EnemiesPage::setup() {
    co_await units_->setup();
    const auto& table = *Singleton<EnemyparameterTableAccessor>::Instance();
    enemyIds_ = table.Keys();
    report_->setText("ready");
}

// --- the field

void EnemiesPage::makeField() {
    Transform* field = Object::create("Field")->transform();
    for (int x = -4; x < 5; ++x)
        for (int z = -2; z < 7; ++z) {
            const float shade = (x + z) % 2 ? 0.2f : 0.235f;
            thing("Tile", Mesh::cube(), field, {float(x) * 8, -2.6f, float(z) * 8}, {8, 0.2f, 8},
                  {shade, shade * 0.92f, shade * 1.5f, 1});
        }
    auto* camera = Object::create("Eye")->add<Camera>();
    camera->setDepth(-1);
    camera->setClearMode(ClearMode::Colour);
    camera->setBackgroundColour({0.35f, 0.28f, 0.42f, 1});
    camera->setFieldOfView(50);
    eye_ = camera->transform();
}

void EnemiesPage::makeTarget() {
    Object* figure = thing("Target", Mesh::sphere(), nullptr, {}, {0.6f, 1.7f, 0.6f}, {0.55f, 0.8f, 1, 1});
    figure->add<CollisionAttribute>()->SetAttribute(CollisionAttribute::Attribute::Player);
    target_ = figure->add<UnitBase>();
    target_->objId = ObjId::generateObjId(ObjId::ManagedType::Player, 0);
    target_->setBattleParam(BattleParamEn());
    target_->recoverHitPoint();
    target_->setTargetBase(figure->transform());
    units_->addUnitBase(UnitManager::Type::Player, target_, 0);
    units_->addTargetBase(UnitManager::Type::Player, target_->getTargetBase());
    units_->setCurrentPlayer(target_);
}

void EnemiesPage::eachUpdate() {
    if (!target_) return;
    if (circles_) {
        const float turn = float(Time::time()) * 0.8f;
        target_->transform()->setPosition({std::sin(turn) * 6, 0, std::cos(turn) * 6 - 6});
    }
    // Behind the target, and aside so that it hides nobody.
    float far = 12;
    Vector3 middle{0, 0, 12};
    if (units_->getEnemyListCount() > 0) {
        middle = {};
        for (const auto& unit : units_->getEnemyList()) middle += unit->transform()->position();
        middle = middle / float(units_->getEnemyListCount());
        for (const auto& unit : units_->getEnemyList())
            far = std::max(far, (distance(middle, unit->transform()->position()) + 2.5f) * 3.2f);
    }
    const Vector3 place = middle + Vector3(0.45f, 0.4f, -1).normalized() * far;
    eye_->setPosition(lerp(eye_->position(), place, std::min(1.0f, Time::unscaledDelta() * 3)));
    eye_->setRotation(Quaternion::look(middle - eye_->position()));
}

// --- what its buttons do

void EnemiesPage::immediateGui() {
    float y = 20;
    const auto button = [&](const std::string& text, float x) {
        const bool isPressed = Gui::button({x, y, 160, 52}, text);
        y += 58;
        return isPressed;
    };
    constexpr size_t InColumn = 21; // the report lies below them
    for (size_t i = 0; i < enemyIds_.size(); ++i)
        if (Gui::button({10 + 104 * float(i / InColumn), 20 + 40 * float(i % InColumn), 98, 36}, enemyIds_[i]))
            spawn(enemyIds_[i]);
    if (button("Group of " + std::to_string(members_), 540)) members_ = members_ % 3 + 1;
    if (button("Hit", 540)) eachEnemy([](UnitBase& unit) { unit.addDamage({.damage = unit.getMaxHitPoint() * 0.3f}); });
    if (button("Kill", 540))
        eachEnemy([](UnitBase& unit) {
            if (!unit.EnemyBase()->parentUnit()) unit.addDamage({.damage = unit.getMaxHitPoint() * 2});
        });
    if (button("Kill first", 540) && groupCount_)
        eachEnemy([](UnitBase& unit) {
            if (unit.EnemyBase()->generateType == EnemyGenerateType::Normal) unit.addDamage({.damage = 100000});
        });
    if (button("Shield", 540)) eachEnemy([](UnitBase& unit) { unit.EnableBulletDamage(!unit.EnableBulletDamage()); });
    if (button("Break", 540)) eachEnemy([](UnitBase& unit) { unit.EnemyBase()->Brakedown(0.4f, 0.3f); });
    if (button("Guest", 540)) handOver();
    if (button("Circle", 540)) circles_ = !circles_;
    if (button("Halt", 540)) AppTime::timeScale_g = 1 - AppTime::timeScale_g;
}

void EnemiesPage::spawn(const std::string& enemyId) {
    const std::string group = std::to_string(++groupCount_);
    for (int i = 0; i < members_; ++i) {
        GenerateEnemyInfo info;
        info.enemyId = enemyId;
        info.groupId = group;
        info.index = i;
        info.position = {float(i - members_ / 2) * 8, 0, 40};
        info.logic = 0;
        info.actions = {-1, -1, 0, -1};
        info.playSpawnFadeSeconds = 1;
        units_->generateEnemy(info, [](UnitBase* unit) { unit->transform()->setAngles({0, 180, 0}); });
    }
}

template <class F>
void EnemiesPage::eachEnemy(F&& act) {
    for (const auto& unit : UnitManager::Units(units_->getEnemyList()))
        if (unit && unit->EnemyBase()) act(*unit);
}

void EnemiesPage::handOver() {
    std::vector<EnemyBase*> roots;
    eachEnemy([&](UnitBase& unit) {
        if (!unit.EnemyBase()->parentUnit()) roots.push_back(unit.EnemyBase());
    });
    if (roots.size() < 2) return;
    std::vector<float> points;
    roots[0]->GetHitPoints(points, false);
    roots[1]->SetHitPoints(points, 0);
}

void EnemiesPage::tell(const EnemyBase& enemy, const char* event, const std::string& what) {
    const auto began = groups_.try_emplace(enemy.UnitBase()->objId.GroupId(), Time::time()).first;
    std::string text = what;
    if (const UnitBase* helper = std::string_view(event) == "summon" ? units_->getEnemy(ObjId(what)) : nullptr) {
        const float turn = helper->transform()->angles().y - enemy.transform()->angles().y;
        text += base::format(" turned by {0:0}", UnitActionUtility::clampAngle(turn));
    }
    const std::string line =
        base::format("{0:0.0} {1} {2} {3}", Time::time() - began->second, enemy.UnitBase()->objId.Id(), event, text);
    base::log(line);
    if (std::string_view(event) == "order" && what != "Shoot" && what != "Spawn") return; // too many to read
    lines_.push_back(line);
    if (lines_.size() > 12) lines_.erase(lines_.begin());
    std::string all;
    for (const std::string& each : lines_) all += each + "\n";
    report_->setText(all);
}

}
