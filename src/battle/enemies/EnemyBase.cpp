// How an enemy is made and brought into play.
#include "battle/enemies/EnemyBase.h"
#include "assets/SceneResources.h"
#include "battle/Battle.h"
#include "battle/TemplatePoolManager.h"
#include "battle/Util.h"
#include "battle/areas/FormCtrl.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/CollidedAngleCheckData.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/EnemyAmbientCtrl.h"
#include "battle/enemies/EnemyBody.h"
#include "battle/enemies/EnemyModelState.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/enemies/LogicPerson.h"
#include "battle/enemies/UnitActionData.h"
#include "battle/enemies/UnitActionUtility.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/sync/SynchronizedBoss.h"
#include "battle/sync/SynchronizedZako.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "core/ServiceLocator.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Renderer.h"
#include "engine/physics/Collider.h"
#include "gfx/PropertyBlockBinder.h"

COMPONENT(EnemyBase)

using engine::Vector3;

EnemyBase::EnemyBase() = default;
EnemyBase::~EnemyBase() = default;

// Its place in the group, from 1; of a part also its place among the parts. Helpers take their ids from it.
static int inGroupIndexOf(const ObjId& id) {
    const int place = id.FromId() + 1;
    // FromId 2 gives 3 for the enemy itself and 305 for its part 4. Part ids up to 98 stay within
    // the hundred of their owner.
    return id.PartsId() < 0 ? place : 100 * place + id.PartsId() + 1;
}

// Takes the enemy from its parameters to a state where it can act. False means that the unit or
// the model is missing, and what was set up before that point stays as it is. The order matters:
// the actions choose the first category, the anchor must be there for the model and the action
// control, and the looks need the model's renderers.
bool EnemyBase::Setup(const SetupInfo& info) {
    enemyParams_ = info.params;
    object()->setName(enemyParams_->enemyId);
    formCtrl_ = info.formCtrl;
    delay_ = info.delay;
    defaultShotIndex = 0;
    isEnableShotIndexFallback = false;
    LogicPerson* person = setupActions(info);

    unitBase_ = get<::UnitBase>();
    if (!unitBase_) return false;
    unitBase_->setBattleParam(*enemyParams_->param);
    unitBase_->setMass(enemyParams_->mass);
    // Full life comes from the battle parameters, so they have to be set first.
    unitBase_->setHitPoint(unitBase_->getMaxHitPoint());
    unitBase_->setBadStatusResist(enemyParams_->badStatusResist);
    unitBase_->setWepAttribute(false, enemyParams_->attribute1st, enemyParams_->attribute2nd);
    inGroupIndex = inGroupIndexOf(unitBase_->objId);
    if (Battle::isOnline()) {
        unitBase_->isSynchronize = true;
        if (enemyParams_->isSynchroBoss()) object()->add<SynchronizedBoss>()->setup(unitBase_->objId, unitBase_);
        if (enemyParams_->isSynchroZako()) object()->add<SynchronizedZako>()->setup(unitBase_->objId, unitBase_);
    }

    // The model hangs below this node, and actions can move it without moving the enemy.
    anchor_ = engine::Object::create("anchor", transform())->transform();
    if (!setupModel(info.model)) return false;
    setupShots();
    groupId = info.group;
    legionId = info.legion;
    if (!enemyParams_->targetNodes.empty()) unitBase_->setCenter(enemyParams_->targetNodes.front());

    // Max stands for no category, and the controller then begins without an action. That is also
    // the case when a logic person is to choose.
    UnitActionData* first =
        actionCategory_ == UnitActionCategory::Max ? nullptr : categoryActions_[size_t(actionCategory_)].get();
    // Needs the anchor and the unit, both of which its constructor uses.
    actionCtrl_ = std::make_shared<EnemyActionCtrl>(this, first, false);
    if (person) logicCtrl_ = std::make_shared<::LogicCtrl>(object(), person);
    isActive = true;

    setupLooks();
    setLayer(enemyParams_->category);
    setAttribute(enemyParams_->category);
    setShield(unitBase_, enemyParams_->shieldType, enemyParams_->shieldAngle);
    // Gimmicks get none. The controller looks for a skin mesh component and reports an error where
    // there is none.
    if (enemyParams_->category == EnemyParams::Category::Enemy)
        ambientCtrl_ = std::make_unique<EnemyAmbientCtrl>(object());
    animator_ = getInChildren<engine::Animator>(true);
    setMotionSpeed(1); // whoever had the model before may have left another one
    destroyUnusedComponent();
    return true;
}

// Loads one action for each category and decides who picks the first: a logic person, which is
// returned, or this method through actionCategory_. With a valid logic index no category is set
// here, even if null comes back.
LogicPerson* EnemyBase::setupActions(const SetupInfo& info) {
    UnitManager& manager = *UnitManager::Instance();
    // Indexed by UnitActionCategory, so the order must follow that enum, and a new category needs
    // a list here.
    const std::vector<std::string>* lists[] = {&enemyParams_->actionSpawn, &enemyParams_->actionLeave,
                                               &enemyParams_->actionMain, &enemyParams_->actionPath};
    for (size_t category = 0; category < categoryActions_.size(); ++category) {
        // Leaving has a default action, so an enemy without a choice of its own can still go. For
        // the others an empty name means no action.
        std::string name = category == size_t(UnitActionCategory::Leave) ? "act_cmn_disappear" : "";
        // -1 stands for no choice. It fails the range check below, just as an index past the list
        // does, and the default remains.
        const int choice = category < info.actions.size() ? info.actions[category] : -1;
        if (choice >= 0 && choice < int(lists[category]->size())) name = (*lists[category])[size_t(choice)];
        if (!name.empty()) categoryActions_[category] = manager.getUnitAction(name, {}, enemyParams_->attribute2nd);
    }

    if (info.logic >= 0 && info.logic < int(enemyParams_->logicIds.size())) {
        LogicPerson* person =
            manager.getLogicPerson(enemyParams_->logicIds[size_t(info.logic)], {}, enemyParams_->attribute2nd);
        if (person) logicActions_ = person->GetAllActions();
        // Of those that all players see alike only the host's decide.
        const Battle* battle = Battle::Instance();
        // A guest still gets logicActions_, as they are stored before this, but no person, so
        // Setup makes no logic control for it.
        const bool isGuest = battle && battle->IsOnlineMode() && !battle->IsHost();
        return isGuest && (enemyParams_->isSynchroBoss() || enemyParams_->isSynchroZako()) ? nullptr : person;
    }
    // Off the path the first category that has an action wins: Spawn, or Main if there is nothing
    // to play at the spawn. On a path there is no such fallback.
    for (UnitActionCategory category : info.onPath ? std::vector{UnitActionCategory::Path}
                                                   : std::vector{UnitActionCategory::Spawn, UnitActionCategory::Main})
        if (categoryActions_[size_t(category)]) {
            actionCategory_ = category;
            break;
        }
    return nullptr;
}

// A model that is handed in goes before one from the pool. With neither, Setup fails.
bool EnemyBase::setupModel(engine::Object* model) {
    auto pool = ServiceLocator<Common::TemplatePoolManager>::InstanceOrNull();
    model_ = model ? model : pool ? pool->staticInstantiate(enemyParams_->model) : nullptr;
    if (!model_) return false;
    modelState_ = std::make_unique<ModelState>(*model_);
    // The node that trembles when the enemy is hit lies in the model, or around it.
    const engine::Object* mesh = model_->findDeep("ene_mesh");
    shaker_ = mesh ? mesh->transform() : engine::Object::create("shaker", anchor_)->transform();
    // If the shaking node is inside the model, the model goes right below the anchor. Otherwise it
    // goes below the new shaker, which lies between the two, so that shaking moves the whole
    // model.
    model_->transform()->setParent(mesh ? anchor_ : shaker_, false);
    collider_ = model_->get<engine::Collider>();
    enemyBody_ = model_->get<Common::EnemyBody>();
    if (enemyBody_)
        for (const engine::Transform* node : enemyBody_->getCollectNode())
            if (auto* collider = node ? node->get<engine::Collider>() : nullptr) collider->setEnabled(true);
    return true;
}

// Makes one control for each id in shotList, even for one without events, so that an index into
// shotCtrls_ means the same shot as in the list.
void EnemyBase::setupShots() {
    ShotEventCache& cache = UnitManager::Instance()->shotEventCache();
    const int attribute = BulletParams::convAttribute(enemyParams_->attribute1st, enemyParams_->attribute2nd);
    for (const std::string& shotId : enemyParams_->shotList) {
        auto shot = std::make_shared<ShotCtrl>();
        // The highest command index is included, and commands without events in between are left
        // out.
        for (int command = 0; command <= cache.findMaxCommandIndex(shotId); ++command)
            if (!cache.getShotEventList(shotId, command).empty())
                shot->setupEvent(unitBase_, shotId, command, attribute);
        shotCtrls_.push_back(std::move(shot));
    }
}

// The renderers have to be collected before the binders use them. The cutoff is set here, but its
// binder is first bound to the renderers in started.
void EnemyBase::setupLooks() {
    using Binder = Core::Mesh::PropertyBlockBinder;
    defaultShader_ = SceneResources::findShader("Mirel/Mirel_Toon_Line_01_Light");
    alphaShader_ = SceneResources::findShader("Mirel/Mirel_Toon_Line_01_Light_Noize");
    invincibleShader_ = SceneResources::findShader("Mirel/Mirel_Toon_Line_01_Shiny_Battle_Enemy");
    for (engine::Renderer* renderer : object()->getAllInChildren<engine::Renderer>(true))
        renderers_.push_back(renderer);
    alphaSetting_ = AlphaSetting::None;
    setAlphaBlend(true);

    const bool isBroken =
        enemyParams_->type == EnemyParams::Type::MBossBroken || enemyParams_->type == EnemyParams::Type::LBossBroken;
    cutOffBlockBinder_ = std::make_unique<Binder>("_Cutoff");
    // Broken bosses begin with half the cutoff, and all others at 0.
    setCutoff(isBroken ? 0.5f : 0.0f);
    if (enemyParams_->isBoss()) {
        dissolveShader_ = SceneResources::findShader("Mirel/Mirel_Dissolve_lw");
        dissolveBlockBinder_ = std::make_unique<Binder>("_DissolveAmount");
        dissolveBlockBinder_->Float(0);
        dissolveBlockBinder_->bind(renderers_);
        // The texture may arrive later than this method ends, so dissolveTexture_ can still be
        // empty while the enemy is already in play.
        if (auto texture = SceneResources::loadAsync<engine::Texture2D>("disolveTex_001"))
            texture->bindTo(*this).subscribe([this](const engine::Ref<engine::Texture2D>& it) {
                dissolveTexture_ = it;
                if (it) it->setWrap(engine::TextureWrap::Repeat); // it covers bodies of any size
            });
    }
    invincibleBlockBinder_ = std::make_unique<Binder>("_RimColor");
    // A clear rim doesn't show, so the enemy begins without the look of invincibility.
    invincibleBlockBinder_->ColorValue(engine::Colour::clear());
    invincibleBlockBinder_->bind(renderers_);
}

static const char* layerOf(EnemyParams::Category category) {
    switch (category) {
    case EnemyParams::Category::CommonGimmick: return "CommonGimmick";
    case EnemyParams::Category::PlayerGimmick: return "PlayerGimmick";
    case EnemyParams::Category::EnemyGimmick: return "EnemyGimmick";
    default: return "Enemy";
    }
}

// With a body, just the colliders on its collected nodes change their layer, and the rest of the
// model keeps its own. Those on PushBack are spared in both cases.
void EnemyBase::setLayer(EnemyParams::Category category) {
    const int layer = engine::Layers::named(layerOf(category));
    const engine::LayerMask pushBack = engine::Layers::mask({"PushBack"});
    if (!enemyBody_) return Util::ChangeLayer(object(), layer, pushBack);
    for (const engine::Transform* node : enemyBody_->getCollectNode())
        if (auto* collider = node ? node->get<engine::Collider>() : nullptr)
            if (!pushBack.has(collider->object()->layer())) collider->object()->setLayer(layer);
}

void EnemyBase::setAttribute(EnemyParams::Category category) {
    auto* attribute = get<CollisionAttribute>();
    if (!attribute) return;
    using Attribute = CollisionAttribute::Attribute;
    // In the order of EnemyParams::Category, which is the index. A category outside the table gets
    // None.
    static constexpr Attribute attributes[] = {Attribute::Enemy, Attribute::CommonGimmick, Attribute::PlayerGimmick,
                                               Attribute::EnemyGimmick};
    attribute->SetAttribute(size_t(category) < std::size(attributes) ? attributes[size_t(category)] : Attribute::None);
    attribute->pushback = true;
}

void EnemyBase::setShield(::UnitBase* parentUnit, EnemyParams::ShieldType type, float angle) {
    // In the order of ShieldType, with an empty entry for None, which returns before the table is
    // read. A new direction needs an entry here and a wider range check below.
    static constexpr Vector3 directions[] = {{}, {0, 0, 1}, {0, 0, -1}, {0, 1, 0}, {0, -1, 0}, {-1, 0, 0}, {1, 0, 0}};
    if (type <= EnemyParams::ShieldType::None || type > EnemyParams::ShieldType::Rightward) return;
    parentUnit->addCollidedAngleCheckTarget(std::make_shared<CollidedAngleCheckData>(
        angle, CollidedAngleCheckData::OriginType::None, directions[size_t(type)], true));
}

// Gimmicks and parts of bosses do without some of the unit's components. Setup calls this last,
// when nothing there needs them any more.
void EnemyBase::destroyUnusedComponent() {
    if (enemyParams_->isGimmick() || EnemyParams::isBossPartsType(enemyParams_->type))
        unitBase_->destroyUnusedComponentEnemy();
}

// A short way in place of Setup: it makes the anchor and finds the unit, but sets no parameters,
// model or actions. Code that can run afterwards has to cope with a null enemyParams_. Only a
// delay of exactly 0 switches the object on here.
void EnemyBase::setupSimulate(float delay) {
    anchor_ = engine::Object::create("anchor", transform())->transform();
    if (delay == 0) object()->setActive(true);
    unitBase_ = get<::UnitBase>();
    delay_ = delay;
}

void EnemyBase::started() {
    // Remembered for SpawnPosition, before the enemy moves on. It is kept even without a unit.
    spawnPosition_ = transform()->position();
    if (!unitBase_) return;
    bindHits();
    // Without setupLooks there is no binder.
    if (cutOffBlockBinder_) cutOffBlockBinder_->bind(renderers_);
}

// --- into play

void EnemyBase::activate() {
    // These types take over the node's place and rotation once. An attached enemy gets its node as
    // parent in Activate instead, a separate method that differs from this one in its first letter
    // alone.
    const bool isPlaced =
        nodeType_ == NodeType::None || nodeType_ == NodeType::Trace || nodeType_ == NodeType::StandAlone;
    if (isPlaced && referenceNode_) transform()->setPlace(referenceNode_->position(), referenceNode_->rotation());
    if (isPlayDemoAppear()) setEnableGame(false); // until the demo shows it
    if (isPlayDemoAppear() || !isPlaySpawnFade)
        Spawn({.to = 0});
    else
        Spawn({.to = 0.5f, .time = playSpawnFadeSeconds, .delay = 0.1f, .effect = true});
}

void EnemyBase::Activate() {
    if (collider_) collider_->setEnabled(true);
    // Rebuilt from nothing, so that a second call doesn't add to it. There is one entry for each
    // slot of childUnits, in the same order; an empty slot or a child that is no enemy counts as
    // 1.
    descendantCounts_.clear();
    for (const ::UnitBase* child : childUnits)
        descendantCounts_.push_back(child && child->EnemyBase() ? child->EnemyBase()->treeSize() : 1);
    // Takes the node's position afresh and leaves the rotation that activate has set.
    if (nodeType_ == NodeType::Trace && referenceNode_) transform()->setPosition(referenceNode_->position());
    if (nodeType_ == NodeType::Attach && referenceNode_) transform()->setParent(referenceNode_, false);
}

// Changes the cutoff at once or notes a fade towards it, and passes the same on to active children
// if the call is recursive. They get the target, time and delay but not the effect's settings.
void EnemyBase::Spawn(const SpawnInfo& info) {
    if (info.effect && enemyParams_->isEnableAppearEffect()) {
        // A node that is missing or has no name falls back on the enemy's own transform.
        const engine::Object* node =
            enemyParams_->effectNode.empty() ? nullptr : object()->findDeep(enemyParams_->effectNode);
        PlayEffect(info.effectName.empty() ? getCommonEffect(CommonEffectType::Appear) : info.effectName,
                   node ? node->transform() : transform());
    }
    if (info.to > 0) isBroken_ = false;
    if (info.time > 0 || info.delay > 0) {
        // The fade starts from the last target: if that was 0 and the new one is 0.5, it runs from
        // 0 to 0.5. A delay alone is enough to come here, even with a time of 0.
        cutoffFrom_ = std::exchange(cutoffTo_, info.to);
        cutoffTime_ = 0;
        cutoffDelay_ = info.delay;
        cutoffMax_ = info.time;
    } else {
        // Without time or delay all is set now. A target of 0 switches the renderers off, 0.5 has
        // them on with blending, and 1 has them on without it.
        cutoffTo_ = info.to;
        setCutoff(info.to);
        setAlphaBlend(info.to < 1);
        setActivateRenderer(info.to > 0);
    }
    if (!info.recursive) return;
    for (size_t i = 0; i < childUnits.size(); ++i) {
        EnemyBase* child = childUnits[i] ? childUnits[i]->EnemyBase() : nullptr;
        if (child && child->isActive) child->Spawn({.to = info.to, .time = info.time, .delay = info.delay});
    }
}

// Goes down the whole tree, as parts and crew pass it on to their own. Parts must be valid to be
// reached, while crew members just have to exist. unitBase_ must be set.
void EnemyBase::setEnableGame(bool enable) {
    unitBase_->EnableGame(enable);
    for (::UnitBase* child : childUnits)
        if (UnitActionUtility::isValid(child) && child->EnemyBase()) child->EnemyBase()->setEnableGame(enable);
    for (::UnitBase* crue : crueUnits_)
        if (crue && crue->EnemyBase()) crue->EnemyBase()->setEnableGame(enable);
}

// --- who it is

const std::string& EnemyBase::GetEnemyId() const { return enemyParams_->enemyId; }
int EnemyBase::Level() const { return unitBase_->getLevel(); }
int EnemyBase::Round() const { return unitBase_->getRound(); }

bool EnemyBase::isEnableSpawn() const {
    // A limit of 0 means no limit. With 3, spawning is allowed while the count is 0, 1 or 2.
    return enemyParams_->spawnLimit == 0 || spawnedCount < enemyParams_->spawnLimit;
}

Vector3 EnemyBase::SpawnPosition() const {
    // On a ship this follows the node as it moves. Elsewhere it is the place noted in started.
    return shipUnit_ && referenceNode_ ? referenceNode_->position() : spawnPosition_;
}

bool EnemyBase::IsEnableUnlockEffect() const {
    // The parameters are checked because they are null until Setup has run.
    return isEnableUnlockEffect_ && enemyParams_ && enemyParams_->isEnableUnlockEffect();
}
