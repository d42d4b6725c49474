/*
 * Runs the life of a unit in battle and keeps its hit points, switches, aim points and lists.
 * loaded() looks up the controllers, started() seeds the random numbers, eachUpdate() moves the
 * clocks and the measured movement on and then updates the controllers, and destroyed() lets go of
 * what the unit holds. A part of a larger enemy follows linkUnit_ up to its root, whose hit points
 * are the ones that are read. Controllers may be null, and the code tests for that before it uses
 * them.
 */
#include "battle/units/UnitBase.h"
#include "battle/Battle.h"
#include "battle/Util.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletParams.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitAvatarCtrl.h"
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitLookAtCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/control/UnitTutorialCtrl.h"
#include "battle/enemies/EnemyBase.h"
#include "battle/hud/BattleUICtrl.h"
#include "battle/hud/buttons/BattleInput.h"
#include "battle/hud/party/UIHPBar.h"
#include "battle/shots/FunnelCtrl.h"
#include "battle/skills/UnitBadStatusCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitJudgeWorkCacheData.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/Random.h"
#include "engine/Transform.h"
#include "engine/physics/SphereCollider.h"
#include "sound/Player.h"

COMPONENT(UnitBase)

using Common::AppTime;
using engine::Transform;
using engine::Vector3;

struct UnitBase::NodeCache : Util::NodeCache {};

// Starts with default parameters, so that getMaxHitPoint() and eachUpdate() have something to read
// before setBattleParam() is called.
UnitBase::UnitBase() : battleParam_(std::make_shared<UnitBattleParam>()) {}
// Has to stand here, where NodeCache and UnitJudgeWorkCacheData are complete types; unique_ptr
// can't delete what the header only declares.
UnitBase::~UnitBase() = default;

void UnitBase::fields(engine::Fields& f) {
    f("isPrimary", isPrimary);
    f("mass_", mass_);
    f("knockBackLimit_", knockBackLimit_);
}

// --- its life

// Enemies are set up before any other hook of theirs has run.
void UnitBase::loaded() {
    // A controller that isn't there leaves its reference null. One added later isn't noticed,
    // which is why setupTutorialComponent() stores its own.
    mainCtrl_ = get<UnitMainCtrl>();
    lockCtrl_ = get<UnitLockCtrl>();
    lockAtCtrl_ = get<UnitLookAtCtrl>();
    actionCtrl_ = get<PlayerActionCtrl>();
    chargeCtrl_ = get<UnitChargeCtrl>();
    moveCtrl_ = get<UnitMoveCtrl>();
    skillCtrl_ = get<UnitSkillCtrl>();
    avatarCtrl_ = get<UnitAvatarCtrl>();
    badStatusCtrl_ = get<UnitBadStatusCtrl>();
    enemyBase_ = get<::EnemyBase>();
    tutorialCtrl_ = get<UnitTutorialCtrl>();
}

void UnitBase::started() {
    damageShowSeed_ = uint32_t(engine::Random::range(0, 65535));
    xorshift_.Seed(damageShowSeed_);
    aliveTime_ = 0;
}

void UnitBase::eachUpdate() {
    // Runs for dead units too, unlike the clocks below.
    updateKnockBack();
    if (isAlive) {
        aliveTime_ += AppTime::DeltaTime();
        warningTime_ = std::max(0.f, warningTime_ - AppTime::DeltaTime());
        battleParam_->calcFixedParams();
        // exchange() stores the new centre and returns the previous one, so way is the step
        // between two updates.
        const Vector3 centre = getCenter(), way = centre - std::exchange(prevCenter_, centre);
        moveScale = way.length();
        // Takes a quarter of the difference each time. From rest, at a steady step of 1, this
        // gives 0.25, then 0.4375, and nears 1 over several frames.
        moveVector = lerp(moveVector, way, 0.25f);
    } else if (std::exchange(resurrection_, false)) {
        // The test has cleared the flag already, so one request brings the unit back once.
        resurrection();
    }
    Pause = AppTime::Instance()->IsPause();
    // Comes before the controllers, so that they start the frame with a cleared cache.
    if (judgeWorkCacheData_) judgeWorkCacheData_->clearForFrame();
    if (debugUpdateComponentManual_g) updateComponents();
    // After a search in vain the flag drops and later frames skip the search, until enabled()
    // raises it again.
    if (hasFunnelCtrl_) hasFunnelCtrl_ = FunnelCtrl();
}

// Later ones see what the earlier ones have done in this frame.
void UnitBase::updateComponents() {
    auto update = [](auto* ctrl) {
        if (ctrl) ctrl->update();
    };
    update(mainCtrl_.get());
    update(enemyBase_.get());
    // Goes through the getter, because loaded() doesn't fetch this controller; it is looked up on
    // first use.
    update(FunnelCtrl());
    update(lockCtrl_.get());
    update(lockAtCtrl_.get());
    update(actionCtrl_.get());
    update(chargeCtrl_.get());
    update(moveCtrl_.get());
    update(skillCtrl_.get());
    update(avatarCtrl_.get());
    update(badStatusCtrl_.get());
    update(tutorialCtrl_.get());
}

void UnitBase::destroyed() {
    stopRoutines();
    // Called while parameters, lists and the other callbacks are still in place. It is taken out
    // of the member first, so it can't run twice.
    if (auto callback = std::exchange(onDestroyCallback, nullptr)) callback();
    // Whoever still refers to the unit now finds it dead and can't lock on to it.
    isAlive = enableLock_ = false;
    // A std::function owns what it has captured, so clearing these releases that as well.
    calcDamage = nullptr;
    calcAvailability = nullptr;
    onDamageCallback = nullptr;
    onDeadCallback = nullptr;
    onResurrectionCallback = nullptr;
    linkUnit_ = nullptr;
    targetList_.clear();
    aimBullets_.clear();
    hitBullets_.clear();
    collidedCheckTargets_.clear();
    nodeCache_.reset();
    judgeWorkCacheData_.reset();
    // Frees the parameters unless somebody else shares them. getMaxHitPoint() and whatever else
    // reads them mustn't be called from here on.
    battleParam_.reset();
}

// --- who it is

bool UnitBase::isPlayerActress() const { return mainCtrl_ && !mainCtrl_->EnemyActress; }
bool UnitBase::isEnemyActress() const { return mainCtrl_ && mainCtrl_->EnemyActress; }
// Tells whether FunnelCtrl() has found a controller by now; it doesn't search for one itself.
bool UnitBase::isFunnel() const { return funnelCtrl_; }
bool UnitBase::isCurrentPlayer() const {
    const UnitManager* units = UnitManager::Instance();
    return units && units->isCurrentPlayer(this);
}

void UnitBase::setLinkUnit(UnitBase* parent) { linkUnit_ = parent; }

UnitBase* UnitBase::getLinkRoot() {
    // A unit without a parent is its own root. The chain must not form a loop, or the walk
    // wouldn't end.
    UnitBase* root = this;
    while (UnitBase* parent = root->linkUnit_) root = parent;
    return root;
}

UnitBase* UnitBase::getOwnerUnit() {
    UnitBase* owner = enemyBase_ ? enemyBase_->GetOwnerUnit() : nullptr;
    // Without an owner the unit stands for itself, so the result is never null.
    return owner ? owner : this;
}
// Linked parts give the id of their root and so count as one group.
int UnitBase::getHitGroupId() { return getLinkRoot()->object()->instanceId(); }
bool UnitBase::isOwner() { return !enemyBase_ || !enemyBase_->GetOwnerUnit(); }

// --- controllers

void UnitBase::TutorialCtrl(UnitTutorialCtrl* ctrl) { tutorialCtrl_ = ctrl; }
void UnitBase::setMouseCtrl(MouseCtrl* ctrl) { mouseCtrl_ = ctrl; }

// Hardly any unit is a funnel, so the search ends with the first one that finds nothing.
FunnelCtrl* UnitBase::FunnelCtrl() {
    if (!hasFunnelCtrl_) return nullptr;
    if (!funnelCtrl_) funnelCtrl_ = get<::FunnelCtrl>();
    return funnelCtrl_;
}

UnitCtrl::UnitJudgeWorkCacheData& UnitBase::JudgeWorkData() {
    if (!judgeWorkCacheData_) judgeWorkCacheData_ = std::make_unique<UnitCtrl::UnitJudgeWorkCacheData>(*this);
    return *judgeWorkCacheData_;
}

MouseCtrl* UnitBase::getActiveMouseCtrl() {
    // The unit's own control wins while it emulates input or while input is enabled. Otherwise the
    // battle's is returned, or null without a battle.
    if (mouseCtrl_ && (mouseCtrl_->EmulateMode() || BattleUI::BattleInput::isEnableInput_g)) return mouseCtrl_;
    return Battle::Instance() ? Battle::Instance()->getMouseCtrl() : nullptr;
}

void UnitBase::setupTutorialComponent() {
    // A controller that is already known is used again, so a second call only sets it up anew.
    if (!tutorialCtrl_) tutorialCtrl_ = object()->add<UnitTutorialCtrl>();
    tutorialCtrl_->setParentUnit(this);
    tutorialCtrl_->resetFlag();
}

void UnitBase::destroyUnusedComponentEnemy() {
    // The member is emptied before the component is destroyed, so updateComponents() no longer
    // reaches it.
    if (badStatusCtrl_) engine::destroy(std::exchange(badStatusCtrl_, nullptr));
    if (skillCtrl_) engine::destroy(std::exchange(skillCtrl_, nullptr));
}

bool UnitBase::isActionRestrict() const { return badStatusCtrl_ && badStatusCtrl_->isActiveActionRestrict(); }
void UnitBase::activateSkill() {
    if (skillCtrl_) skillCtrl_->activatePassiveSkillDefenseTiming();
}

// --- hit points and battle parameters

void UnitBase::setBattleParam(std::shared_ptr<UnitBattleParam> param) { battleParam_ = std::move(param); }
void UnitBase::setBattleParam(const BattleParamEn& params) {
    // Makes a new set instead of changing the old one, so another holder of that isn't affected.
    // setLevel() has to come first, as level_ is read here.
    battleParam_ = std::make_shared<UnitBattleParam>();
    battleParam_->setup(params, level_);
}
void UnitBase::setBadStatusResist(const std::string& resistId) {
    // Written into the present parameters, so a later setBattleParam() replaces it together with
    // them.
    battleParam_->badStatusResistList = UnitBadStatusCtrl::getResistList(resistId);
}

float UnitBase::getMaxHitPoint() const { return battleParam_->maxHitPoint; }
float UnitBase::getChargeHitPoint() const { return getLinkRoot()->battleParam_->maxChargeHitPoint; }
float UnitBase::getHitPointRatio() const {
    const UnitBase* root = getLinkRoot();
    const float max = root->getMaxHitPoint();
    // Points and maximum both come from the root, so a part shows the state of the whole: 50 of
    // 200 gives 0.25.
    return max > 0 ? root->hitPoint_ / max : 1;
}
void UnitBase::recoverHitPoint() { hitPoint_ = getMaxHitPoint(); }
// Adds points, while the float overload adds a share of the maximum. At 50 of 200,
// recoverHitPoint(1) gives 51, but recoverHitPoint(1.f) fills up to 200.
void UnitBase::recoverHitPoint(int value) { hitPoint_ = std::min(getMaxHitPoint(), hitPoint_ + float(value)); }
void UnitBase::recoverHitPoint(float ratio) {
    hitPoint_ = std::min(getMaxHitPoint(), hitPoint_ + getMaxHitPoint() * ratio);
}
void UnitBase::resetHitPoint() { hitPoint_ = getMaxHitPoint(); }
// Sets a share of the maximum, whatever was left before: 0.5 of 200 gives 100, and 1.5 is capped
// at 200.
void UnitBase::resetHitPoint(float ratio) { hitPoint_ = std::min(getMaxHitPoint(), getMaxHitPoint() * ratio); }

void UnitBase::refreshHitPointBar() {
    auto* ui = BattleUI::BattleUICtrl::Instance();
    // The bar shows the current player, so a change in another unit must not reach it.
    if (ui && isCurrentPlayer()) ui->HpBar()->set(hitPoint_, getHitPointRatio());
}
void UnitBase::debugAutoRecoverIfNeeded() {
    if (debugPlayerNoDeadEnable_g && isPlayerUnit() && hitPoint_ < 2) recoverHitPoint();
}

// --- switches

// Supporters and other players' characters never take damage from bullets, except those who are escorted.
void UnitBase::EnableBulletDamage(bool enable) {
    const bool isSafe =
        tutorialCtrl_ || (mainCtrl_ && (mainCtrl_->Supporter || mainCtrl_->Receiver) && !mainCtrl_->EscortClient);
    // Turning it off works for everybody. Turning it on is ignored for those found above, among
    // them any unit with a tutorial controller, and the switch keeps its state.
    if (!enable || !isSafe) enableBulletDamage_ = enable;
}
bool UnitBase::EnableDeadTutorial() const { return !tutorialCtrl_ || tutorialCtrl_->EnableDead; }

// --- where it is

void UnitBase::setCenter(Transform* node) { centerNode = node; }
void UnitBase::setCenter(const std::string& nodeName) {
    if (engine::Object* node = object()->findDeep(nodeName)) centerNode = node->transform();
}
// Falls back to the unit's own position until a centre is set, and again after setCenter() with a
// null node.
Vector3 UnitBase::getCenter() const { return (centerNode ? centerNode.get() : transform())->position(); }
float UnitBase::getMoveScale() const {
    const float ratio = AppTime::DeltaRatio();
    // A step of 0.4 at a ratio of 2 gives 0.2. At 0 the step is returned undivided, which avoids a
    // division by zero.
    return ratio == 0 ? moveScale : moveScale / ratio;
}

static engine::SphereCollider* addSphere(Transform& node, float radius, const char* layer) {
    auto* collider = node.object()->add<engine::SphereCollider>();
    collider->setRadius(radius);
    // The layer belongs to the object and not to the collider alone, so it affects whatever else
    // lies on that node.
    node.object()->setLayer(engine::Layers::named(layer));
    return collider;
}
void UnitBase::setBodyCollider(Transform* node, float radius) {
    if (!node) return;
    bodyCollider_ = addSphere(*node, radius, "Player");
    // The body's node becomes the centre too, so a different centre has to be set after this call.
    centerNode = node;
}
void UnitBase::setEnableBodyCollider(bool enable) {
    if (bodyCollider_) bodyCollider_->setEnabled(enable);
}
void UnitBase::setPushCollider(Transform* node, float radius) {
    if (node) pushCollider_ = addSphere(*node, radius, "PlayerPushBack");
}

// --- its points

TargetBase* UnitBase::addTarget(Transform* node) {
    // A node that has a point already reuses it but is listed once more, so pass each node once.
    auto* target = node->object()->getOrAdd<TargetBase>();
    targetList_.push_back(target);
    return target;
}
void UnitBase::setTargetBase(const std::vector<std::string>& nodeNames) {
    // Counts the nodes that are found, not the names: if the second of three is missing, the ids
    // end in _1 and _2.
    int number = 0;
    for (const std::string& name : nodeNames)
        if (engine::Object* node = object()->findDeep(name))
            addTarget(node->transform())->set(this, node->transform(), ++number);
}
void UnitBase::setTargetBase(const std::vector<std::string>& nodeNames, const std::vector<float>& radii) {
    if (nodeNames.size() != radii.size()) return;
    int number = 0;
    for (size_t i = 0; i < nodeNames.size(); i++)
        if (engine::Object* node = object()->findDeep(nodeNames[i]))
            addTarget(node->transform())->set(this, node->transform(), radii[i], ++number);
}
void UnitBase::setTargetBase(Transform* node) {
    // Takes the number 0, which the lists above don't give, as they begin at 1.
    if (node) addTarget(node)->set(this, node, 0);
}
bool UnitBase::containsTargetBase(const TargetBase* target) const {
    return std::ranges::find(targetList_, target) != targetList_.end();
}
bool UnitBase::HasInnerCameraTarget() const {
    return std::ranges::any_of(targetList_, [](const auto& target) { return target && target->isInnerCamera; });
}

// --- nodes by name

void UnitBase::setupNodeCache() {
    if (!nodeCache_) nodeCache_ = std::make_unique<NodeCache>();
}
void UnitBase::registryNode(const std::string& name) {
    if (name.empty()) return;
    setupNodeCache();
    nodeCache_->addNode(this, transform(), name);
}
void UnitBase::registryNode(const std::vector<std::string>& names) {
    if (names.empty()) return;
    setupNodeCache();
    nodeCache_->addNodes(this, transform(), names);
}
Transform* UnitBase::getCacheNode(const std::string& name) {
    setupNodeCache();
    return nodeCache_->getNode(this, transform(), name, true);
}

// --- lists and counters

void UnitBase::setShortWepAttribute(int first, int second) {
    shortWepAttribute_ = BulletParams::convAttribute(first, second);
}
void UnitBase::setLongWepAttribute(int first, int second) {
    longWepAttribute_ = BulletParams::convAttribute(first, second);
}
void UnitBase::setWepAttribute(bool isShort, int first, int second) {
    isShort ? setShortWepAttribute(first, second) : setLongWepAttribute(first, second);
}

static void addOnce(auto& list, const auto& item) {
    if (std::ranges::find(list, item) == list.end()) list.push_back(item);
}
void UnitBase::addAimBullet(BulletBase* bullet) { addOnce(aimBullets_, engine::Ref<BulletBase>(bullet)); }
void UnitBase::addHitBullet(BulletBase* bullet) { addOnce(hitBullets_, engine::Ref<BulletBase>(bullet)); }
void UnitBase::addCollidedAngleCheckTarget(std::shared_ptr<CollidedAngleCheckData> target) {
    // Null is dropped here, so the list doesn't get an entry that its readers can't dereference.
    if (target) addOnce(collidedCheckTargets_, target);
}
void UnitBase::removeCollidedAngleCheckTarget(const std::shared_ptr<CollidedAngleCheckData>& target) {
    // Compares pointers, so it takes the very object that was added; an unknown one changes
    // nothing.
    std::erase(collidedCheckTargets_, target);
}

void UnitBase::resetBattleCount() {
    totalDefeat_ = totalAttackHitCount_ = totalLongAttackCount_ = totalShortAttackCount_ = 0;
    totalDamage_ = totalWreakDamage_ = 0;
}

// --- sounds

int UnitBase::playSE(const std::string& seId, bool checkCurrent) {
    return checkCurrent && !isCurrentPlayer() ? 0 : Sound::Player::playSE(seId);
}
int UnitBase::playSE(base::Hash seId, bool checkCurrent) {
    return checkCurrent && !isCurrentPlayer() ? -1 : Sound::Player::playSE(seId);
}
void UnitBase::stopSE(int& handle) { Sound::Player::stopSE(std::exchange(handle, -1)); }
