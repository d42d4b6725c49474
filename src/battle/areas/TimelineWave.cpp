#include "battle/areas/TimelineWave.h"
#include "base/Convert.h"
#include "base/Value.h"
#include "battle/areas/BezierSpline.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/SplineWalker.h"
#include "battle/areas/WaveManager.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/enemies/UnitActionCategory.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/units/UnitBase.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"

using base::Value;
using engine::Object, engine::Transform, engine::Vector3;
using Category = UnitActionCategory;

COMPONENT(TimelineWave)
COMPONENT(TimelineArea)

TimelineWave::TimelineWave() = default;
TimelineWave::~TimelineWave() = default;

void TimelineWave::fields(engine::Fields& f) {
    f("description_", description_);
    f("model_", model_);
    f("bezierSpline_", bezierSpline_);
    f("splineWalker_", splineWalker_);
    f("enemyId_", enemyId_);
    f("interpolation_", interpolation_);
    f("wavePlacement_", wavePlacement_);
    f("actionDatas_", actionDatas_);
    f("offsetPosition_", offsetPosition_);
    f("offsetAngles_", offsetAngles_);
    f("underLevel_", underLevel_);
    f("upperLevel_", upperLevel_);
    f("spawnTime_", spawnTime_);
    f("delayTime_", delayTime_);
    f("speed_", speed_);
    f("actions_", actions_);
    f("logic_", logic_);
    f("shotApproveCount_", shotApproveCount_);
    f("legionId_", legionId_);
    f("condition_", condition_);
    f("decideFunc_", decideFunc_);
    f("decideArg_", decideArg_);
    f("defeatFunc_", defeatFunc_);
    f("bgmName_", bgmName_);
    f("warning_", warning_);
    f("exclusions_", exclusions_);
    f("triggers_", triggers_);
}

int TimelineWave::id() const { return base::tryParse<int>(object()->name()).value_or(0); }
Vector3 TimelineWave::spawnPosition() const {
    return transform()->position() + transform()->forward() * spawnDistance();
}

// --- to tables

template <class List>
static Value listOf(const List& list) {
    std::vector<Value> values;
    for (const auto& value : list) values.emplace_back(value);
    return Value(std::move(values));
}

Value TimelineWave::ToJson() const {
    Value::Map row;
    row.set("id", id());
    row.set("enemy", enemyId_);
    row.set("spline", bezierSpline_ ? bezierSpline_->object()->name() : "");
    row.set("formation", splineWalker_ ? splineWalker_->object()->name() : "");
    row.set("type", int(interpolation_));
    row.set("placement", int(wavePlacement_));
    row.set("position", listOf(std::array{offsetPosition_.x, offsetPosition_.y, offsetPosition_.z}));
    row.set("angle", listOf(std::array{offsetAngles_.x, offsetAngles_.y}));
    row.set("underLevel", underLevel_);
    row.set("upperLevel", upperLevel_);
    row.set("interval", spawnTime_);
    row.set("appearDelay", delayTime_);
    row.set("speed", speed_);
    row.set("actions", listOf(actions_));
    row.set("logic", logic_);
    row.set("shotApproveCount", shotApproveCount_);
    row.set("legionId", legionId_);
    row.set("condition", condition_);
    row.set("decideFunc", decideFunc_);
    row.set("decideArg", listOf(decideArg_));
    row.set("defeatFunc", defeatFunc_);
    row.set("bgmName", bgmName_);
    row.set("warning", warning());
    row.set("exclusions", exclusions());
    row.set("triggerGroup", listOf(triggerIds()));
    return row;
}

// As PHP reads it: nothing in it is a variable.
static std::string quoted(const std::string& text) {
    std::string out = "\"";
    for (char c : text) {
        if (c == '"' || c == '\\' || c == '$') out += '\\';
        out += c;
    }
    return out + "\"";
}

static std::string hashOf(const std::string& name) {
    char text[11];
    snprintf(text, sizeof text, "0x%08x", base::hashName(name).value);
    return text;
}

std::string TimelineWave::ToPHP() const {
    const std::string name = quoted(object()->name());
    return "    " + name + " => array(\"id\" => " + name + ", \"underLevel\" => " + std::to_string(underLevel_) +
           ", \"upperLevel\" => " + std::to_string(upperLevel_) + ", \"exclusions\" => " +
           std::to_string(exclusions()) + ", \"warning\" => " + quoted(warning()) + ", \"enemy\" => " +
           quoted(enemyId_) + ", \"hashedId\" => " + hashOf(object()->name()) + "),\n";
}
std::string TimelineWave::ToPHPHash() const {
    return "    " + hashOf(object()->name()) + " => " + quoted(object()->name()) + ",\n";
}

// --- the preview

void TimelineWave::PlaySimulate(Object* enemyBase, Transform* unitFolder, Transform* player, Transform* camera) {
    if (instSplineWalker_ || !splineWalker_ || !enemyBase) return;
    StopSimulate();
    time_ = 0;
    SplineWalker* formation = instSplineWalker_ = engine::instantiate(splineWalker_, transform());
    formation->setEnabled(false); // `update` moves it
    formation->Interpolation(interpolation_);
    formation->Speed(speed_);
    const int places = formation->transform()->childCount();
    formation->DelayMax(delayTime_ * float(places));
    if (bezierSpline_) {
        instBezierSpline_ = engine::instantiate(bezierSpline_);
        WaveManager::transformPlacement(instBezierSpline_->transform(), offsetPosition_,
                                        {offsetAngles_.x, offsetAngles_.y, 0}, wavePlacement_, player, camera);
        instBezierSpline_->transform()->setParent(transform());
    }
    formation->simulate(instBezierSpline_);
    formation->object()->getOrAdd<FormCtrl>();
    for (int i = 0; i < places; i++) addMember(i, enemyBase, unitFolder);
}

void TimelineWave::addMember(int index, Object* enemyBase, Transform* unitFolder) {
    Transform* place = instSplineWalker_->transform()->child(index);
    Object* object = engine::instantiate(enemyBase, unitFolder ? unitFolder : transform());
    object->transform()->setPosition(place->position());
    EnemyBase* enemy = object->get<EnemyBase>();
    if (instBezierSpline_) enemy->SetReferenceNode(place, EnemyNodeType::Trace, 0);
    enemy->setupSimulate(float(index) * delayTime_);
    if (model_) engine::instantiate(model_, object->transform());
    enemyActionCtrls_.push_back(std::make_shared<EnemyActionCtrl>(enemy, nullptr, true));
    actionCategories_.push_back(Category::Max);
    const Category first = instBezierSpline_ ? Category::Path : Category::Spawn;
    if (!playCategoryAction(index, first)) actionCategories_.back() = first;
    instSplineWalker_->get<FormCtrl>()->add(object->get<UnitBase>(), false);
}

bool TimelineWave::playCategoryAction(int index, Category category) {
    UnitActionData* action = category < Category::Max ? actionDatas_.at(size_t(category)).get() : nullptr;
    if (!action) return false;
    actionCategories_.at(size_t(index)) = category;
    enemyActionCtrls_.at(size_t(index))->SetAction(action);
    return true;
}

void TimelineWave::StopSimulate() {
    shotGizmos_.clear();
    enemyActionCtrls_.clear();
    actionCategories_.clear();
    for (Transform* child : std::vector(transform()->children())) engine::destroyNow(child->object());
    instSplineWalker_ = nullptr;
    instBezierSpline_ = nullptr;
    request = false;
}

void TimelineWave::update() {
    const float before = time_, delta = engine::Time::unscaledDelta();
    time_ += delta;
    if (instSplineWalker_) {
        instSplineWalker_->UpdateFrame();
        followFormation();
        bool isAnybodyLeft = false;
        for (int i = 0; i < int(enemyActionCtrls_.size()); i++) isAnybodyLeft |= updateMember(i, before);
        if (!isAnybodyLeft) StopSimulate();
    }
    for (ShotGizmo& shot : shotGizmos_) shot.time -= delta;
    std::erase_if(shotGizmos_, [](const ShotGizmo& shot) { return shot.time < 0; });
}

static constexpr Category afterwards(Category category) {
    return category == Category::Spawn || category == Category::Path ? Category::Main
           : category == Category::Main                              ? Category::Leave
                                                                     : Category::Max;
}

// Members keep to their places until the path lets them go.
void TimelineWave::followFormation() {
    const auto members = instSplineWalker_->get<FormCtrl>()->childUnits();
    const Transform* formation = instSplineWalker_->transform();
    for (int i = 0; i < std::min(int(members.size()), formation->childCount()); i++) {
        EnemyBase* enemy = members[size_t(i)] ? members[size_t(i)]->EnemyBase() : nullptr;
        if (!enemy) continue;
        if (enemy->NodeTypeValue() != EnemyNodeType::None)
            enemy->transform()->setPlace(formation->child(i)->position(), formation->child(i)->rotation());
        else if (actionCategories_[size_t(i)] == Category::Path)
            playNext(i);
    }
}

void TimelineWave::playNext(int index) {
    Category& now = actionCategories_[size_t(index)];
    for (Category next = afterwards(now); next != Category::Max; next = afterwards(next))
        if (playCategoryAction(index, next)) return;
    now = Category::Max;
}

bool TimelineWave::updateMember(int index, float before) {
    const std::shared_ptr<EnemyActionCtrl> actions = enemyActionCtrls_[size_t(index)];
    const engine::Ref<UnitBase> unit = instSplineWalker_->get<FormCtrl>()->childUnits().at(size_t(index));
    if (!unit) return false;
    const float delay = unit->EnemyBase()->Delay();
    if (delay >= before) { // still unseen
        if (delay >= time_) return true;
        unit->object()->setActive(true);
    }
    actions->Update();
    if (std::exchange(actions->editShot, false))
        shotGizmos_.push_back({unit->transform()->position(), unit->transform()->rotation()});
    if (std::exchange(actions->editKill, false)) {
        engine::destroyNow(unit->object());
        return true;
    }
    const Category now = actionCategories_[size_t(index)];
    if (now != Category::Max && now != Category::Path && !actions->IsPlaying()) playNext(index);
    return true;
}

// --- the area

void TimelineArea::fields(engine::Fields& f) {
    f("scrlSpeed_", scrlSpeed_);
    f("player_", player_);
    f("camera_", camera_);
    f("description_", description_);
}

std::vector<engine::Ref<TimelineWave>> TimelineArea::waves() const {
    std::vector<engine::Ref<TimelineWave>> waves;
    for (const Transform* child : transform()->children())
        if (auto* wave = child->get<TimelineWave>()) waves.emplace_back(wave);
    return waves;
}

Value TimelineArea::ToJson() const {
    Value::Map rows, table;
    for (const auto& wave : waves()) rows.set(std::to_string(wave->id()), wave->ToJson());
    table.set("class", object()->name() + "Table");
    table.set(object()->name(), rows);
    return table;
}

std::string TimelineArea::ToPHP() const {
    const std::string name = object()->name();
    std::string rows, hashes;
    for (const auto& wave : waves()) {
        rows += wave->ToPHP();
        hashes += wave->ToPHPHash();
    }
    return "<?php\n$" + name + " = array(\n" + rows + ");\n\n$" + name + "_hashed_keys = array(\n" + hashes +
           ");\n?>\n";
}
