/*
 * Brings single enemies and whole groups into the battle over several frames. A group controller
 * sets up its formation, waits for its time and then asks for one enemy per slot. An enemy
 * controller loads what is missing, builds the enemy with its parts, waits for its own time and
 * switches them on together. updateGenerate drives both lists and drops the controllers that are
 * Complete. Results come back through callbacks: an enemy answers its group with a unit, or with
 * null if it couldn't be made, and the group ends when the answers match the places.
 */
#include "battle/units/UnitManagerGenerate.h"
#include "base/Convert.h"
#include "battle/Battle.h"
#include "battle/ProgressManager.h"
#include "battle/TemplatePoolManager.h"
#include "battle/areas/AreaManager.h"
#include "battle/areas/BezierSpline.h"
#include "battle/areas/FormCtrl.h"
#include "battle/areas/SplineWalker.h"
#include "battle/areas/WaveGroup.h"
#include "battle/areas/WaveManager.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/EffectManager.h"
#include "battle/cameras/BattleCameraCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/banners/UIPremonition.h"
#include "battle/shots/ShotEvent.h"
#include "battle/shots/ShotEventCache.h"
#include "battle/skills/BattleRuleBuffs.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "core/Diagnostics.h"
#include "core/ServiceLocator.h"
#include "engine/Transform.h"

using engine::Object;
using engine::Transform;
using engine::Vector3;

// --- asked for

void UnitManager::generateEnemy(GenerateEnemyInfo info, GenerateEnemyCallback callback) {
    // A failure is reported but not passed on; a caller that has to count failures uses
    // generateEnemyOrNull, as groups do.
    generateEnemyOrNull(std::move(info), [callback = std::move(callback)](UnitBase* unit) {
        if (unit && callback) callback(unit);
    });
}

// Each may call back as it begins, and ask for more.
void UnitManager::generateEnemyOrNull(GenerateEnemyInfo info, GenerateEnemyCallback callback) {
    generateEnemyCtrls_.push_back(std::make_unique<GenerateEnemyCtrl>(*this, std::move(info), std::move(callback)));
    // begin may add to the list and so move its entries, but the controller itself lies on the
    // heap behind its unique_ptr, and this reference stays good.
    GenerateEnemyCtrl& ctrl = *generateEnemyCtrls_.back();
    ctrl.begin();
}

void UnitManager::generateGroup(GenerateGroupInfo info, GenerateGroupCallback callback) {
    generateGroupCtrls_.push_back(std::make_unique<GenerateGroupCtrl>(*this, std::move(info), std::move(callback)));
    GenerateGroupCtrl& ctrl = *generateGroupCtrls_.back();
    ctrl.begin();
}

void UnitManager::generateGroup(std::shared_ptr<WaveGroup> group, int level, int round,
                                GenerateGroupCallback callback) {
    generateGroup(GenerateGroupInfo(std::move(group), level, round), std::move(callback));
}

void UnitManager::updateGenerate() {
    auto step = [](auto& ctrls) {
        // Goes by index and reads the size anew, because update may call back and add entries.
        // After an erase the next one slides into place i: of A, B and C, when B ends at 1, C is
        // looked at next and isn't skipped.
        for (size_t i = 0; i < ctrls.size();) {
            if (ctrls[i]->update())
                ctrls.erase(ctrls.begin() + std::ptrdiff_t(i));
            else
                ++i;
        }
    };
    // Groups go first, so the enemies they ask for are updated in the same frame. What those
    // enemies deliver is noticed by the group one update later.
    step(generateGroupCtrls_);
    step(generateEnemyCtrls_);
}

void UnitManager::transformPlacement(Transform* transform, Vector3 position, Vector3 angles,
                                     WavePlacement placement) const {
    auto* camera = BattleCameraCtrl::Instance();
    WaveManager::transformPlacement(transform, position, angles, placement,
                                    currentPlayer_ ? currentPlayer_->transform() : nullptr,
                                    camera ? camera->transform() : nullptr);
}

void UnitManager::addEnemyUnitBase(const EnemyParams& params, UnitBase* unit) {
    addUnitBase(params.isGimmick() ? Type::Gimmick : Type::Enemy, unit);
}

// --- one enemy

using EnemyCtrl = UnitManager::GenerateEnemyCtrl;

static Common::TemplatePoolManager& templatePool() { return *ServiceLocator<Common::TemplatePoolManager>::Instance(); }

void EnemyCtrl::begin() { guard(&EnemyCtrl::load); }

bool EnemyCtrl::update() {
    if (state_ == Loading)
        guard(&EnemyCtrl::waitForLoads);
    else if (state_ == Waiting)
        guard(&EnemyCtrl::waitForTime);
    return state_ == Complete;
}

// An enemy that can't be made is reported, and the battle goes on.
void EnemyCtrl::guard(void (EnemyCtrl::*step)()) {
    try {
        (this->*step)();
    } catch (const std::exception& e) {
        fail(e.what());
    }
}

// Undoes what has been made so far and passes null on. A group counts that null as an empty place;
// without it, it would wait for this enemy for good.
void EnemyCtrl::fail(const std::string& why) {
    Diagnostics::Error::stop("enemy " + info_.enemyId + ": " + why);
    state_ = Complete;
    // The list and the callback are moved out before use, so a call back into this controller
    // finds nothing to do twice. unit is checked again after removeSelfForce, in case that has
    // already destroyed it.
    for (const auto& unit : std::exchange(enemies_, {})) {
        if (!unit) continue;
        if (unit->EnemyBase() && unit->EnemyBase()->isActive) unit->EnemyBase()->removeSelfForce();
        if (unit) engine::destroy(unit->object());
    }
    if (auto callback = std::exchange(callback_, nullptr)) callback(nullptr);
}

// Another enemy can have brought its model: without its own logic and actions it would stand still.
static bool areActionsThere(UnitManager& um, const EnemyParams& params) {
    // Asking is also what starts the loads: whatever isn't there yet raises the load count and
    // makes the answer false. A load running for some other enemy does the same.
    for (const std::string& logic : params.logicIds) um.getLogicPerson(logic, {}, params.attribute2nd);
    um.loadEnemyActions(params);
    return !um.isLoadingLogicOrAction();
}

// And without its own bullets nothing would leave.
static bool areBulletsThere(UnitManager& um, const EnemyParams& params) {
    auto* bullets = BulletManager::Instance();
    const int attribute = BulletParams::convAttribute(params.attribute1st, params.attribute2nd);
    ShotEventCache& cache = um.shotEventCache();
    for (const std::string& shotId : params.shotList)
        for (int command = 0; command <= cache.findMaxCommandIndex(shotId); ++command)
            for (const auto& event : cache.getShotEventList(shotId, command))
                if (bullets && event->eventType == ShotEventType::Bullet &&
                    !bullets->isExistBulletTemplate(event->effectId, attribute))
                    return false;
    return true;
}

static bool isWholeThere(UnitManager& um, const EnemyParams& params) {
    return templatePool().isLoadedTemplate(params.model) && areActionsThere(um, params) && areBulletsThere(um, params);
}

void EnemyCtrl::load() {
    enemyParams_ = um_.getEnemyParams(info_.enemyId);
    // Parts are looked up before anything is decided, since an enemy whose own model is there may
    // still lack that of a part. If nothing is missing, it is built at once, within begin.
    collectMissing(*enemyParams_, 1);
    if (loadingParts_.empty() && isWholeThere(um_, *enemyParams_)) return generate();
    um_.readyEnemyBase(info_.enemyId, nullptr, true);
    for (const std::string& enemyId : loadingParts_) um_.readyEnemyBase(enemyId, nullptr, true);
    if (auto* bullets = BulletManager::Instance()) bullets->setNeedFixRequestCreatePool();
}

// Goes through parts of parts, deepest first, and lists an id once however many parts use it. The
// depth limit ends the walk if enemies name each other as children.
void EnemyCtrl::collectMissing(const EnemyParams& params, int depth) {
    if (depth > ENEMY_DEPTH_MAX) return;
    for (const std::string& id : params.childIds) {
        const std::shared_ptr<EnemyParams> child = um_.getEnemyParams(id);
        collectMissing(*child, depth + 1);
        if (std::ranges::find(loadingParts_, id) == loadingParts_.end() && !isWholeThere(um_, *child))
            loadingParts_.push_back(id);
    }
}

void EnemyCtrl::waitForLoads() {
    auto* effects = EffectManager::Instance();
    auto* bullets = BulletManager::Instance();
    if ((effects && !effects->isLoadRequestComplete()) || (bullets && !bullets->isLoadRequestComplete())) return;
    if (um_.isLoadingLogicOrAction()) return;
    std::erase_if(loadingParts_, [&](const std::string& id) {
        return templatePool().isLoadedTemplate(um_.getEnemyParams(id)->model);
    });
    // Once nothing loads any more, who is missing won't come: parts are left out.
    const bool isThere = loadingParts_.empty() && templatePool().isLoadedTemplate(enemyParams_->model);
    // The second condition ends the wait for a model that failed to come. If it is the enemy's
    // own, generate throws and fail reports it; if it is a part's, execGenerateEnemyChild reports
    // it and the rest still comes.
    if (isThere || templatePool().IsReady()) generate();
}

// On null nothing is left over, whichever step failed. On success the caller answers for the model
// as well as the unit, and has to release the model to the pool if Setup fails.
UnitBase* EnemyCtrl::instantiate(const std::string& enemyId, Object*& model) {
    if (!um_.enemyBaseTemplate_) return nullptr;
    model = getEnemyTemplate(enemyId);
    if (!model) return nullptr;
    Object* object = engine::instantiate(um_.enemyBaseTemplate_);
    auto* unit = object->getInChildren<UnitBase>(true);
    if (unit && unit->EnemyBase()) return unit;
    engine::destroy(object);
    templatePool().releaseTemplate(model);
    return nullptr;
}

static bool isShootingArea() {
    AreaManager* area = Battle::Instance() ? Battle::Instance()->AreaMan() : nullptr;
    return area && area->IsShootingArea();
}

void EnemyCtrl::generate() {
    const std::optional<int> group = base::tryParse<int>(info_.groupId);
    // The number becomes part of objId. It is checked before an object exists, so nothing has to
    // be undone.
    if (!group) throw std::runtime_error("group \"" + info_.groupId + "\" is no number");
    Object* model = nullptr;
    UnitBase* unit = instantiate(info_.enemyId, model);
    if (!unit) throw std::runtime_error("there is no model " + enemyParams_->model);
    unitBase_ = unit;
    // Entered before Setup, so that a throw from here on lets fail destroy the object. The model
    // isn't covered by that, hence the release below.
    enemies_.push_back(unit);
    unit->transform()->setPlace(info_.position, {});
    unit->transform()->setParent(um_.transform(), false);
    unit->objId = ObjId::generateGroup2ObjId(*group, info_.index);
    unit->exclusions = info_.exclusions;
    unit->legionId = info_.legionId;
    unit->setLevel(info_.level);
    unit->setRound(info_.round);

    EnemyBase& enemy = *unit->EnemyBase();
    if (!enemy.Setup({model, enemyParams_, info_.formCtrl, info_.onPath, info_.actions, info_.logic, info_.groupId,
                      info_.legionId, info_.wait})) {
        templatePool().releaseTemplate(model);
        throw std::runtime_error("can't be set up");
    }
    enemy.SetAutoDestroy(isShootingArea());
    enemy.SetReferenceNode(info_.traceNode, info_.nodeType, info_.speed);
    enemy.demoType = info_.demoType;
    enemy.isDemoFinish = !EnemyDemoTypeHelper::hasAppear(info_.demoType);
    enemy.isPlaySpawnFade = info_.playSpawnFade;
    enemy.playSpawnFadeSeconds = info_.playSpawnFadeSeconds;
    enemy.generateType = info_.generateType;
    if (unit->SkillCtrl()) {
        unit->SkillCtrl()->setup();
        if (Battle::Instance() && Battle::Instance()->RuleBuffs())
            Battle::Instance()->RuleBuffs()->setPassiveSkiillEnemy(unit);
    }
    if (enemyParams_->link != EnemyLinkType::None && info_.ownerUnit) unit->setLinkUnit(info_.ownerUnit);
    if (!enemyParams_->isGimmick()) addTargets(*unit, *enemyParams_);
    // Parts take level, round and exclusions from unitBase_, so they are made after these are set.
    // They also have to be there before Waiting, since activate goes through enemies_ once.
    generateChildren();
    state_ = Waiting;
}

void EnemyCtrl::addTargets(UnitBase& unit, const EnemyParams& params) {
    unit.setTargetBase(params.targetNodes, params.targetRadius);
    targets_.insert(targets_.end(), unit.getTargetBase().begin(), unit.getTargetBase().end());
}

void EnemyCtrl::generateChildren() {
    const EnemyParams& params = *enemyParams_;
    UnitBase* last = unitBase_; // of the chain
    for (size_t i = 0; i < params.childIds.size(); i++) {
        // The first childChain ids hang one behind the other, the others sit on nodes of the main
        // enemy: with five ids and a chain of 3, ids 0 to 2 form the chain and ids 3 and 4 take
        // childNodes 0 and 1. If a link can't be made, the next one follows the last that was.
        if (int(i) < params.childChain) {
            UnitBase* child = execGenerateEnemyChild({params.childIds[i], last, nullptr, 1});
            if (!child) continue;
            if (info_.formCtrl) info_.formCtrl->add(child, true);
            last = child;
            continue;
        }
        const size_t node = i - size_t(params.childChain);
        if (node >= params.childNodes.size()) continue;
        if (Object* found = unitBase_->object()->findDeep(params.childNodes[node]))
            execGenerateEnemyChild({params.childIds[i], unitBase_, found->transform(), 1});
    }
}

UnitBase* EnemyCtrl::execGenerateEnemyChild(const Child& child) {
    if (child.depth > ENEMY_DEPTH_MAX) return nullptr;
    Object* model = nullptr;
    UnitBase* unit = instantiate(child.enemyId, model);
    if (!unit) {
        Diagnostics::Error::stop("enemy " + info_.enemyId + ": no model for its part " + child.enemyId);
        return nullptr;
    }
    const std::shared_ptr<EnemyParams> params = um_.getEnemyParams(child.enemyId);
    // This is the main enemy even for a part of a part. Its childCount numbers the parts of every
    // depth, so no two get the same number.
    UnitBase& owner = *unitBase_;
    unit->object()->setName(unit->name() + "child" + std::to_string(child.depth));
    unit->objId = ObjId::generateGroup2ObjId(owner.objId.GroupId(), owner.objId.FromId(), owner.childCount++);
    unit->setLevel(owner.getLevel());
    unit->setRound(owner.getRound());
    unit->exclusions = owner.exclusions;

    EnemyBase& enemy = *unit->EnemyBase();
    enemy.ReserveParentNode(um_.transform());
    if (!enemy.Setup({model, params, info_.formCtrl, false, {0, 0, 0, 0}, 0, info_.groupId, -1, 0})) {
        Diagnostics::Error::stop("enemy " + info_.enemyId + ": its part " + child.enemyId + " can't be set up");
        templatePool().releaseTemplate(model);
        engine::destroy(unit->object());
        return nullptr;
    }
    // Entered after Setup, unlike the main enemy; that's why the failure above destroys the object
    // itself. A part that fails is left out, and the enemy still comes.
    enemies_.push_back(unit);
    enemy.SetAutoDestroy(isShootingArea());
    enemy.SetOwnerUnit(&owner);
    if (child.node) {
        enemy.SetReferenceNode(child.node, EnemyNodeType::Attach, 0);
        enemy.SetParentUnit(child.parent);
    } else {
        // A link of the chain has no node: it is put where its predecessor is and has that one as
        // its ship unit, but the main enemy as its parent.
        unit->transform()->setPlace(child.parent->transform()->position(), child.parent->transform()->rotation());
        unit->transform()->setParent(um_.transform(), false);
        enemy.SetParentUnit(&owner);
        enemy.SetShipUnit(child.parent);
    }
    if (params->link != EnemyLinkType::None) unit->setLinkUnit(child.parent);

    // Below the first level there are no chains. Ids and nodes go in pairs, and an id beyond the
    // shorter list is left out, like the third of 3 ids with 2 nodes.
    for (size_t i = 0; i < std::min(params->childIds.size(), params->childNodes.size()); i++)
        if (Object* node = unit->object()->findDeep(params->childNodes[i]))
            execGenerateEnemyChild({params->childIds[i], unit, node->transform(), child.depth + 1});
    if (!params->isGimmick()) addTargets(*unit, *params);
    return unit;
}

void EnemyCtrl::waitForTime() {
    if (std::exchange(waitOneFrame_, false)) return;
    // The unit can be destroyed while it waits; the throw then leads to fail, and the callback
    // gets its null.
    if (!unitBase_ || !unitBase_->EnemyBase()) throw std::runtime_error("was taken away before it came");
    if (!unitBase_->EnemyBase()->isActive || AreaTime() < info_.createTime) return;
    activate();
    state_ = Complete;
    if (auto callback = std::exchange(callback_, nullptr)) callback(unitBase_);
}

void EnemyCtrl::activate() {
    unitBase_->EnemyBase()->activate();
    for (const auto& unit : enemies_) {
        // A part may have gone since it was made. Those left are filed by their own params, so a
        // gimmick that is part of a common enemy goes under Gimmick.
        if (!unit) continue;
        unit->object()->setActive(true);
        unit->EnemyBase()->Activate();
        um_.addEnemyUnitBase(*unit->EnemyBase()->enemyParams(), unit);
    }
    // The targets gathered from the enemy and its parts are entered in one go, after the units
    // themselves are known to the manager.
    if (!enemyParams_->isGimmick()) um_.addTargetBase(Type::Enemy, targets_);
}

// --- a group

using GroupCtrl = UnitManager::GenerateGroupCtrl;

void GroupCtrl::begin() {
    // The wait counts from the request. An empty enemyId makes a mere pause: no formation is
    // built, and at its time an empty group is handed back.
    createTime_ = info_.wait + AreaTime();
    if (!info_.enemyId.empty()) guard(&GroupCtrl::createFormation);
}

bool GroupCtrl::update() {
    if (state_ == Waiting)
        guard(&GroupCtrl::waitForTime);
    else if (state_ == Creating)
        guard(&GroupCtrl::waitForMembers);
    return state_ == Complete;
}

// A group that can't come ends at its time with those who have come.
void GroupCtrl::guard(void (GroupCtrl::*step)()) {
    try {
        (this->*step)();
    } catch (const std::exception& e) {
        Diagnostics::Error::stop("group " + info_.groupId + ": " + e.what());
        // With members still on their way the group stays in Creating, and waitForMembers ends it
        // when the last has answered. Ending it now would leave their callbacks with a controller
        // that is gone.
        if (state_ == Creating && counter_ == places_) complete(group_);
        // Without its formation the group goes on waiting and then ends empty in waitForTime.
        if (state_ == Waiting && form_) engine::destroy(std::exchange(form_, nullptr));
    }
}

void GroupCtrl::createFormation() {
    const std::string formId = info_.formId.empty() ? "form_enemy_default" : info_.formId;
    const FormationData* data = WaveManager::Instance() ? WaveManager::Instance()->getFormationData(formId) : nullptr;
    if (!data || !data->go) throw std::runtime_error("there is no formation " + formId);
    form_ = engine::instantiate(data->go);
    form_->transform()->setParent(um_.transform(), false);
    form_->transform()->setLocalScale(Vector3::one());
    // With a spline the placement is applied to the path below instead.
    if (!info_.spline) um_.transformPlacement(form_->transform(), info_.position, info_.angles, info_.placement);
    walker_ = form_->getInChildren<SplineWalker>(true);
    if (!walker_) throw std::runtime_error("formation " + formId + " has no SplineWalker");
    formCtrl_ = form_->getOrAdd<FormCtrl>();
    formCtrl_->shotApproveNumber(info_.shotApproveNumber);

    if (info_.parent) {
        Object* node = info_.formAttachNode.empty() ? nullptr : info_.parent->findBroad(info_.formAttachNode);
        walker_->SetTraceParent(node ? node : info_.parent.get(), info_.position,
                                engine::Quaternion::euler(info_.angles));
    } else {
        walker_->Interpolation(info_.interpolation);
        if (info_.spline) {
            Object* path = engine::instantiate(info_.spline);
            um_.transformPlacement(path->transform(), info_.position, info_.angles, info_.placement);
            path->transform()->setParent(um_.transform(), false);
            walker_->Spline(path->get<BezierSpline>());
        }
        walker_->Speed(info_.speed);
    }
    form_->setActive(false);
}

// Then nobody comes any more, and nothing has to wait for them. While an area loads, the try before it still counts.
static bool isAreaDecided() {
    const Battle* battle = Battle::Instance();
    const WaveManager* waves = battle ? battle->WaveMan() : nullptr;
    return waves && waves->IsReady() && (waves->IsClearedBattle() || battle->Outcome() != BattleOutcome::None);
}

void GroupCtrl::waitForTime() {
    const bool isTooLate = isAreaDecided();
    if (isTooLate && form_) engine::destroy(std::exchange(form_, nullptr));
    if (!isTooLate && AreaTime() < createTime_) {
        const ProgressManager* progress = Battle::Instance() ? Battle::Instance()->ProgressMan() : nullptr;
        // A group may come before its time if no enemy is left and no other group is being brought
        // in. Moving createTime_ to now keeps the spacing of its members: planned for 30 but
        // called at 22, with a delay of 0.5, the third enemy is due at 23 instead of 31.
        if (um_.isTimeSaving_g || !progress || !progress->IsEnableTimeSaving() || !um_.checkExistEnemy()) return;
        createTime_ = AreaTime();
    }
    if (!isTooLate && info_.demoType != EnemyDemoType::None && BattleUI::CutIn::UIPremonition::isPlaying_g) return;
    // Held until complete: while the members load there is still no enemy, and the next group
    // would otherwise be called forward as well.
    um_.isTimeSaving_g = true;
    if (form_) return createEnemies();
    auto nobody = std::make_shared<WaveGroup>(info_.groupId, base::Hash());
    if (!info_.enemyId.empty()) nobody->onCreatedAll(); // they couldn't come
    complete(std::move(nobody));
}

void GroupCtrl::createEnemies() {
    state_ = Creating;
    group_ = info_.group ? info_.group : std::make_shared<WaveGroup>(info_.groupId, info_.hash);
    form_->setActive(true);
    walker_->UpdateFrame();
    const std::vector<Transform*> slots = form_->transform()->children();
    walker_->DelayMax(info_.delay * float(slots.size()));
    for (size_t i = 0; i < slots.size(); i++) {
        GenerateEnemyInfo info;
        info.formCtrl = formCtrl_;
        info.enemyId = info_.enemyId;
        info.level = info_.level;
        info.round = info_.round;
        info.position = slots[i]->position();
        info.groupId = info_.groupId;
        info.index = int(i) + info_.index1st;
        info.traceNode = slots[i];
        info.speed = info_.speed;
        info.wait = float(i) * info_.delay;
        info.actions = info_.actions;
        info.logic = info_.logic;
        info.exclusions = info_.exclusions;
        info.legionId = info_.legionId;
        info.demoType = info_.demoType;
        // This is area time, while wait above counts from the group's start: with a start at 20
        // and a delay of 0.5, slot 2 gets a wait of 1 and a createTime of 21.
        info.createTime = createTime_ + float(i) * info_.delay;
        info.playSpawnFade = info_.playSpawnFade;
        info.playSpawnFadeSeconds = info_.playSpawnFadeSeconds;
        info.generateType = info_.generateType;
        if (info_.spline) {
            info.nodeType = EnemyNodeType::Trace;
            info.onPath = true;
        } else if (info_.parent && !info_.formId.empty()) {
            info.nodeType = EnemyNodeType::Formation;
        }
        // Counted before the request, which may call deliver at once with null. The callback holds
        // this controller, which is kept in the list until the places asked for have answered.
        ++places_;
        um_.generateEnemyOrNull(std::move(info), [this](UnitBase* unit) { deliver(unit); });
    }
}

// Null: the place stays empty.
void GroupCtrl::deliver(UnitBase* unit) {
    ++counter_;
    if (!unit) return;
    unit->object()->setName(info_.enemyId + "_" + unit->objId.Id());
    if (walker_ && walker_->ManualRotation()) unit->EnemyBase()->TurnScale(0);
    if (formCtrl_) formCtrl_->add(unit, false);
    members_.push_back(unit);
    group_->add(unit);
}

void GroupCtrl::waitForMembers() {
    // A formation without slots passes at once, since 0 isn't below 0.
    if (counter_ < places_) return;
    group_->onCreatedAll();
    if (form_) form_->setActive(true);
    // Done when the last has answered, so that the members are attached together; some may have
    // been destroyed by then.
    for (const auto& unit : members_)
        if (unit && unit->EnemyBase()) unit->EnemyBase()->AttachParentNode();
    complete(group_);
}

void GroupCtrl::complete(std::shared_ptr<WaveGroup> group) {
    state_ = Complete;
    // Cleared before the callback, which may ask for the next group. The callback is moved out
    // first, so that it runs once.
    um_.isTimeSaving_g = false;
    if (auto callback = std::exchange(callback_, nullptr)) callback(std::move(group));
}
