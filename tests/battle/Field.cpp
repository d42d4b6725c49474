/*
 * Gives tests a world with units but no battle: it opens the bundles of the sample world, points
 * the lookups for tables and templates at them, and makes players and enemies from templates. Both
 * lookups call back into the fixture, so they hold only as long as it lives, and the destructor
 * takes it all down again. Rows set by a test come before those of the sample world.
 */
#include "tests/battle/Field.h"
#include "assets/Loader.h"
#include "battle/areas/LoadTemplate.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "core/ServiceLocatorClassCollection.h"
#include "core/SingletonClassCollection.h"
#include "core/time/AppTime.h"
#include "engine/Transform.h"
#include "launcher/LocalServer.h"
#include "tables/AllTables.h"
#include "tables/TableContent.h"
#include "tables/TableResources.h"
#include "tests/tools/TestParameters.h"

using engine::Object;

// Bundles lie under the hash of their name. A missing one gives null here, so that effects may be
// absent; the overload below throws instead, for bundles no test can do without.
static engine::Ref<engine::Bundle> open(const char* folder, const std::string& name) {
    const auto file = LocalServer::world() / "assets" / folder / (IO::Loader::getHashFileName(name) + ".bundle");
    return std::filesystem::exists(file) ? engine::Bundle::open(file) : nullptr;
}

static engine::Ref<engine::Bundle> open(const char* name) {
    auto bundle = open("rev/Android/jp/assets/scene", name);
    if (!bundle) throw std::runtime_error(std::string("the sample world has no ") + name);
    return bundle;
}

Field::Field() {
    useTestParameters();
    tables_ = open("binaryTableAssets");
    TableResources::setTableAssets([this](const std::string& name) { return table(name); });
    engine::Resources::open(LocalServer::world() / "packaged.bundle");
    effects_[""] = open("common/Android/hd", "sharedAssets"); // what templates are made of
    templates_ = open("battleAssets");
    effects_[""] = open("common/Android/hd", "sharedAssets"); // what both are made of
    LoadTemplate::setSource([this](const std::string& name) { return findTemplate(name); });
    units = Object::create("Units")->add<UnitManager>();
    Common::AppTime::Instance()->init();
    world.frame();
}

Object* Field::instantiate(const char* templateName) {
    return engine::instantiate(templates_->load<Object>(templateName).get());
}

engine::Ref<Object> Field::findTemplate(const std::string& name) {
    // The battle's own bundle comes first. What it lacks is sought in a bundle named like the
    // template, for which the prefix "cut_" picks the folder.
    if (auto found = templates_->load<Object>(name)) return found;
    const char* folder = name.starts_with("cut_") ? "common/Android/hd/cutdemo" : "common/Android/hd/effect";
    // A null is kept, too, so a missing bundle is looked for on the disk only once.
    if (!effects_.contains(name)) effects_[name] = open(folder, name);
    return effects_[name] ? effects_[name]->load<Object>(name) : nullptr;
}

std::optional<base::Bytes> Field::table(const std::string& name) {
    if (const auto own = ownTables_.find(name); own != ownTables_.end()) return own->second;
    auto table = tables_->load<engine::TextAsset>(name);
    return table ? std::optional(table->bytes()) : std::nullopt;
}

void Field::setTable(const std::string& file, const std::string& rows) {
    // The entry supplies the columns that the rows are packed with. A name that no entry has
    // changes nothing.
    for (const TableEntry& entry : allTables())
        if (entry.file == file)
            ownTables_[file + ".json"] = TableContent::pack(file, "{\"" + file + "\": " + rows + "}", *entry.columns());
}

Field::~Field() {
    engine::destroyNow(units->object());
    // The source reads templates_ and effects_ through this fixture, so it goes before they are
    // closed.
    LoadTemplate::setSource(nullptr);
    if (templates_) templates_->close(true); // a battle closes all bundles at its end
    for (auto& [name, bundle] : effects_)
        if (bundle) bundle->close(true);
    TableResources::clear();
    SingletonClassCollection::release();
    if (tables_) tables_->close(true);
    ServiceLocatorClassCollection::release();
}

UnitBase* Field::make(const char* name, engine::Vector3 at) {
    Object* object = instantiate(name);
    object->transform()->setPosition(at);
    auto* unit = object->get<UnitBase>();
    // The order counts: the unit needs its parameters before they can be filled in, and the speed
    // is there before calcFixedParams() works on them.
    unit->setBattleParam(std::make_shared<UnitBattleParam>());
    unit->getBattleParam()->baseMoveSpeed = 100;
    unit->getBattleParam()->calcFixedParams();
    unit->resetHitPoint();
    return unit;
}

UnitBase* Field::addPlayer(int slot, engine::Vector3 at) {
    UnitBase* unit = make("PlayerBase", at);
    unit->objId = ObjId("p_" + std::to_string(slot) + "_0");
    unit->setTargetBase(unit->transform());
    units->addUnitBase(UnitType::Player, unit, slot);
    // The first player added becomes the current one, whatever his slot; later ones don't push him
    // out.
    if (!units->getCurrentPlayer()) units->setCurrentPlayer(unit);
    return unit;
}

UnitBase* Field::addEnemy(engine::Vector3 at, float hitPoint) {
    UnitBase* unit = make("EnemyBase", at);
    // Counts up from 1 within group 7, so no two enemies of a test get the same id from here.
    unit->objId = ObjId::generateGroup2ObjId(7, ++enemies_);
    unit->getBattleParam()->maxHitPoint = hitPoint;
    // make() has already filled the hit points, but by the maximum of that moment. Without a
    // second reset the enemy wouldn't start with `hitPoint`.
    unit->resetHitPoint();
    unit->setTargetBase(unit->transform());
    unit->object()->setActive(true);
    units->addUnitBase(UnitType::Enemy, unit);
    units->addTargetBase(UnitType::Enemy, unit->getTargetBase());
    return unit;
}
