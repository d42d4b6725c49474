/*
 * Builds a small battle world in which tests can let units act without the game's own scenes.
 * Assets are first gathered as text, then packed into one bundle, opened, and asked for, so
 * whatever a test writes must be written before load(). After that a target and enemies can be
 * made; they are registered with the manager that the constructor creates and live until the world
 * or an order removes them. Time passes just when frames are played. The destructor clears the
 * services, so the next test starts with new ones.
 */
#include "tests/battle/enemies/EnemyField.h"
#include "assets/SceneResources.h"
#include "avatar/TemplateSkinMeshs.h"
#include "base/MsgPack.h"
#include "base/Text.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/units/BattleParamEn.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocatorRoot.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "engine/files/Bundle.h"
#include "engine/files/BundleFile.h"
#include "engine/files/DataLines.h"
#include "engine/files/Files.h"
#include "engine/physics/SphereCollider.h"
#include "launcher/LocalServer.h"
#include <chrono>
#include <fstream>
#include <thread>

using engine::Object;
using engine::Vector3;

EnemyField::EnemyField() {
    tables.set("battleDefines", R"({"isSetSharedMaterials": {"value": 1}})"); // asked once for all tests
    engine::Random::seed(1); // enemies choose by chance, of which tests before have drawn some
    Common::AppTime::Instance()->init();
    Object* resources = Object::create("Resources"); // with no bundles of their own: all lies in the packaged one
    // Inactive until the five options below are false, so that the component doesn't begin its
    // work with other values.
    resources->setActive(false);
    auto* scene = resources->add<SceneResources>();
    for (const char* option :
         {"isAutoLogin_", "isSharedAssetLoad_", "isGlobalAssetLoad_", "isScriptAssetLoad_", "isTableSetup_"})
        engine::writeField(engine::findField(*scene, option), false);
    resources->setActive(true);
    manager = Object::create("Units")->add<UnitManager>();
    // Written here and so part of each test's bundle. A test may replace it by writing the same
    // name before load().
    write("act_cmn_disappear", "@UnitActionData  finishTime=1.2\n"
                               "    Extermination  invokeTime=0.2  EnemyDestroyType=Exit\n");
}

EnemyField::~EnemyField() { ServiceLocator<ServiceLocatorRoot>::clear(); }

// A second text under the same name replaces the first.
void EnemyField::write(const std::string& name, const std::string& text) { assets_[name] = text; }

// A file that can't be opened gives an empty text, not an error.
static std::string sample(const std::string& file) {
    std::ifstream in(LocalServer::world() / "../../../content/bundles/battleAssets" / file);
    return {std::istreambuf_iterator<char>(in), {}};
}

void EnemyField::writeSample(const std::string& name) { write(name, sample("enemies/" + name + ".asset")); }

void EnemyField::load() {
    std::vector<base::Bytes> bytes;
    std::vector<engine::BundleFile::Entry> entries;
    // The three beyond the assets are the two templates and the material. Whoever adds an entry
    // below has to raise this number too.
    bytes.reserve(assets_.size() + 3); // entries point into them
    for (const auto& [name, text] : assets_) {
        const engine::TextForm::Node node = engine::TextForm::read(text);
        // The first line of the text names the kind of data, and this name chooses the converter
        // that turns the lines into fields.
        bytes.push_back(MsgPack::JsonTablePacker::Pack(
            base::Value::map({{"name", node.name}, {"fields", engine::DataLines::find(node.name)(node, "")}})));
        entries.push_back({name + ".asset", "data", bytes.back()});
    }
    for (const char* name : {"EnemyBase", "PlayerBase"}) {
        const engine::TextForm::Node node = engine::TextForm::read(sample(std::string(name) + ".template"));
        // Templates are packed as the tree they are, without a converter, and are stored under
        // names in lower case.
        bytes.push_back(MsgPack::JsonTablePacker::Pack(node.toValue()));
        entries.push_back({base::toLower(name) + ".template", "template", bytes.back()});
    }
    bytes.push_back(
        MsgPack::JsonTablePacker::Pack(engine::TextForm::read("Light\n    shader = Engine/Texture\n").toValue()));
    entries.push_back({"shots/feet.mat", "material", bytes.back()}); // lies below a player
    const std::string file = engine::Files::temporaryPath() + "/enemies.bundle";
    engine::Files::write(file, engine::BundleFile::write("enemies", entries));
    engine::Resources::open(file);
    // Must follow the opening of the bundle, where these names are looked up. Asking now lets the
    // loading happen here, so that it takes no time from the test's own seconds.
    for (const auto& [name, text] : assets_) {
        if (text.find("@UnitActionData") != text.npos) manager->getUnitAction(name);
        if (text.find("@LogicPerson") != text.npos) manager->getLogicPerson(name);
    }
    // Measured by the real clock, as the world's own time says nothing about threads that load
    // beside it. Frames go on meanwhile, and after a minute the wait is given up.
    const auto begin = std::chrono::steady_clock::now(); // other threads load, however busy the machine is
    while (manager->isLoadingLogicOrAction() && std::chrono::steady_clock::now() - begin < std::chrono::minutes(1)) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        world.frame();
    }
}

void EnemyField::play(double seconds) {
    // Half a frame less, so that small errors in the sum of frame times can't add a frame at the
    // end.
    playUntil([] { return false; }, seconds - 0.5 / Rate);
}

UnitBase* EnemyField::makeTarget(Vector3 position) {
    Object* object = Object::create("Target");
    object->transform()->setPosition(position);
    object->add<CollisionAttribute>();
    auto* unit = object->add<UnitBase>();
    unit->objId = ObjId("p_0_0");
    unit->setBattleParam(BattleParamEn());
    // Comes after the parameters, since the full life is taken from them.
    unit->recoverHitPoint();
    unit->setTargetBase(object->transform());
    manager->addUnitBase(UnitType::Player, unit, 0);
    // The target base must have been set above, or there would be none to add.
    manager->addTargetBase(UnitType::Player, unit->getTargetBase());
    // Enemies are given this unit to aim at, so a target made later takes the place of an earlier
    // one as current player.
    manager->setCurrentPlayer(unit);
    return unit;
}

// Each call gives a new object, so a test can change its own without touching others. Enemies made
// from the same one share it.
std::shared_ptr<EnemyParams> EnemyField::params(EnemyParams::Type type) const {
    auto params = std::make_shared<EnemyParams>();
    params->enemyId = "ember";
    params->type = type;
    params->attribute2nd = 4;
    params->mass = 1;
    params->param = std::make_shared<BattleParamEn>();
    return params;
}

// Tests find the nodes by these names: the collider sits on "Model", the animator on "ene_mesh",
// and "arm" is what orders move. Without isSeen there is no renderer at all.
static Object* makeModel(bool isSeen) {
    Object* model = Object::create("Model");
    model->add<engine::SphereCollider>();
    Object* mesh = Object::create("ene_mesh", model->transform());
    mesh->add<engine::Animator>();
    Object* root = Object::create("root", mesh->transform());
    Object::create("arm", root->transform())->transform()->setLocalPosition({1, 0, 0});
    if (isSeen) {
        root->add<engine::MeshFilter>()->setSharedMesh(engine::Mesh::cube());
        root->add<engine::MeshRenderer>()->setSharedMaterial(engine::Material::named("Mirel/Mirel_Toon_Line_01_Light"));
    }
    // Added last, when the tree below it is complete.
    model->add<Common::Avatar::TemplateSkinMeshs>();
    return model;
}

UnitBase* EnemyField::makeEnemy(std::shared_ptr<EnemyParams> params, const Place& place) {
    Object* object = engine::instantiate(engine::Resources::load<Object>("EnemyBase"));
    object->transform()->setParent(manager->transform(), false);
    object->transform()->setPosition(place.position);
    auto* unit = object->get<UnitBase>();
    auto* enemy = object->get<EnemyBase>();
    // The id is given before Setup, so that it is already known there.
    unit->objId = ObjId(place.id);
    if (!enemy->Setup({.model = makeModel(place.isSeen),
                       .params = params,
                       .actions = place.actions,
                       .logic = place.logic,
                       .group = place.group}))
        throw std::runtime_error("the enemy can't be set up");
    enemy->isPlaySpawnFade = false;
    // Owner and parent are set before the activation, which thus finds the part already tied to
    // its whole.
    if (place.owner) enemy->SetOwnerUnit(place.owner);
    if (place.parent) enemy->SetParentUnit(place.parent);
    unit->setTargetBase(object->transform());
    // A part that hangs on another skips this first activation but gets the second one below, like
    // each enemy.
    if (!place.parent) enemy->activate();
    object->setActive(true);
    enemy->Activate();
    // Registered last, when the unit has its id, its target base and its parameters.
    manager->addUnitBase(UnitType::Enemy, unit);
    return unit;
}
