/*
 * Runs a funnel from its launch to its return to the pool. A trigger leads to createFunnel()
 * calls; each takes an object from BulletManager, places it, sets up four phases from its params
 * and enters Open. After that update() ages it, chooses the unit it follows and runs the current
 * phase, while phases ask for a change through transitState(). They share launch_, currentUnit_
 * and the counts of shots and cycles with it. A funnel that is taken back early can leave its
 * state with its owner, and reactivateFunnel() resumes from that.
 */
#include "battle/shots/FunnelCtrl.h"
#include "avatar/TemplateSkinMeshs.h"
#include "battle/Battle.h"
#include "battle/bullets/BulletBase.h"
#include "battle/bullets/BulletManager.h"
#include "battle/bullets/CollisionAttribute.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/SupportInfo.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitSupportCtrl.h"
#include "battle/shots/ShotCtrl.h"
#include "battle/shots/ShotEvent.h"
#include "battle/shots/ShotSpread.h"
#include "battle/units/TargetBase.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "battle/units/UnitManager.h"
#include "core/time/AppTime.h"
#include "engine/drawing/TrailRenderer.h"
#include "engine/physics/SphereCollider.h"
#include "sound/Player.h"

COMPONENT(FunnelCtrl)

using Common::AppTime;
using engine::Object;
using engine::Quaternion;
using engine::Transform;
using engine::Vector3;

FunnelCtrl::FunnelCtrl() = default;
FunnelCtrl::~FunnelCtrl() = default;

void FunnelCtrl::fields(engine::Fields& f) {
    EffectBodyBinder::fields(f);
    f("targetBase_", targetBase_);
    f("collider_", collider_);
    f("radius_", radius_);
}
void FunnelCtrl::created() {
    EffectBodyBinder::created();
    parentUnit_ = get<UnitBase>();
    attribute_ = get<CollisionAttribute>();
    shotCtrl_ = std::make_shared<ShotCtrl>();
}
void FunnelCtrl::eachUpdate() {
    if (!UnitBase::debugUpdateComponentManual_g) update();
}
void FunnelCtrl::destroyed() {
    EffectBodyBinder::destroyed();
    shotCtrl_.reset();
}
void FunnelCtrl::ready() { skinMesh_ = getInChildren<Common::Avatar::TemplateSkinMeshs>(true); }

// --- whose it is

UnitBase* FunnelCtrl::getFunnelOwner(UnitBase* unit, UnitBase* defaultOwner) {
    // A null unit, a unit that is no funnel and a funnel without an owner all give the default.
    const FunnelCtrl* funnel = unit ? unit->FunnelCtrl() : nullptr;
    return funnel && funnel->OwnerUnit() ? funnel->OwnerUnit() : defaultOwner;
}
UnitBase* FunnelCtrl::getFunnelOwner(BulletBase* blt, UnitBase* defaultOwner) {
    return getFunnelOwner(blt ? blt->getOwnerUnit() : nullptr, defaultOwner);
}
UnitBase* FunnelCtrl::getFunnelPlayerUnit(UnitBase* unit, UnitBase* defaultOwner) {
    // Null is passed on instead of the default, so that the default is returned as it is and isn't
    // asked for a MainCtrl.
    UnitBase* owner = getFunnelOwner(unit, nullptr);
    return owner && owner->MainCtrl() ? owner : defaultOwner;
}

static UnitBase* playedUnit() {
    const UnitManager* units = UnitManager::Instance();
    return units ? units->getCurrentPlayer() : nullptr;
}

// --- launched

engine::Routine FunnelCtrl::executeTrigger(ShotDefine::Trigger trigger) {
    const ShotEvent& evt = *trigger.evt;
    const BulletManager* bullets = BulletManager::Instance();
    // Without a template nothing is launched, but the callback at the end still runs, so whoever
    // waits for the trigger goes on.
    if (bullets && bullets->isExistTemplate(evt.effectId)) {
        // A generator of its own, started from the shot's seed, hands each funnel a seed, so the
        // draws here don't advance the shot's generator.
        PMath::Xorshift random(trigger.shotCtrl->Xorshift().Seed()); // the same on every device
        if (evt.timing > 0) co_await AppTime::waitSec(evt.timing);
        ShotSpread spread(evt, 0);
        for (int i = 0; i < evt.count; ++i) {
            spread.update(i);
            // Nodes are looked up anew in each round, as time may have passed since the last one.
            // The names repeat: 2 names and 5 funnels use 0, 1, 0, 1, 0. A node that isn't found
            // costs that funnel but not the later ones.
            const auto& nodes = trigger.shotCtrl->getNodeList();
            const auto found = nodes.find(evt.nodes.empty() ? "" : evt.nodes[size_t(i) % evt.nodes.size()]);
            if (Transform* node = found == nodes.end() ? nullptr : found->second.get(); node && trigger.parent)
                ShotDefine::createFunnel({.parent = trigger.parent,
                                          .evt = &evt,
                                          .node = node,
                                          .forward = node->forward(),
                                          .shotSpread = &spread,
                                          .index = i,
                                          .seed = random.Random()});
            if (evt.interval > 0) co_await AppTime::waitSec(evt.interval);
        }
    }
    if (trigger.callback) trigger.callback(trigger.parent, evt, trigger.bullet);
}

// The order matters. It is placed before setup(), which stores the start position and lets the
// chase phase read its place, and it is seeded before setupComplete() enters the first phase.
static Object* launch(const FunnelLaunch& launch, Vector3 position, Quaternion rotation, std::optional<uint32_t> seed) {
    Object* object = BulletManager::Instance()->allocFunnel(launch.effectId);
    auto* funnel = object ? object->get<FunnelCtrl>() : nullptr;
    if (!funnel) return nullptr;
    funnel->play();
    funnel->transform()->setPlace(position, rotation);
    funnel->setup(launch);
    if (seed) funnel->setRandomSeed(*seed);
    funnel->setupComplete();
    return object;
}

Object* ShotDefine::createFunnel(const FunnelOrder& order) {
    const ShotEvent& evt = *order.evt;
    // The command is traced back to its root if the parent has a ShotCtrl, and is otherwise taken
    // as it is.
    const ShotCtrl* shots = order.parent->ActionCtrl() ? order.parent->ActionCtrl()->getShotCtrl() : nullptr;
    FunnelLaunch by{.owner = order.parent,
                    .effectId = evt.effectId,
                    .funnelId = evt.getExtraValueInt(0, 1),
                    .params = nullptr,
                    .dir = calcDirection(order.forward, *order.shotSpread),
                    .deriveCommandId = shots ? shots->getRootCommandId(evt.commandId) : evt.commandId,
                    .node = order.node,
                    .index = order.index};
    by.params = FunnelParams::getFunnelParams(by.funnelId);
    // An unknown funnel id ends here, before an object is taken from the pool or a sound is
    // played.
    if (!by.params) return nullptr;
    // The offset is in the node's axes, so it turns with the node, while the funnel itself looks
    // along the spread direction.
    Object* object = launch(by, order.node->position() + order.node->rotation() * evt.nodeOffset,
                            Quaternion::look(by.dir), order.seed);
    if (object)
        for (base::Hash sound : evt.seIds) Sound::Player::playSE(sound);
    return object;
}

void ShotDefine::reactivateFunnel(const FunnelBackupParams& backupParams) {
    // The params are looked up again by id, and the direction becomes plain forward because the
    // stored rotation already gives its heading. No seed is passed, so the generator isn't started
    // anew.
    FunnelLaunch by = backupParams.launch;
    by.params = FunnelParams::getFunnelParams(by.funnelId);
    by.dir = Vector3::forward();
    if (!by.params) return;
    if (Object* object = launch(by, backupParams.position, backupParams.rotation, {}))
        object->get<FunnelCtrl>()->reactivateFunnel(backupParams);
}

void FunnelCtrl::setup(const FunnelLaunch& launch) {
    // This comes first, since the phases set up below ask for the offset and node that belong to
    // launch_.index.
    launch_ = launch;
    UnitBase* owner = launch.owner;
    PlayerActionCtrl* action = owner ? owner->ActionCtrl() : nullptr;
    // An owner who is no player actress is replaced by the unit being played, so the funnel has
    // someone to follow.
    currentUnit_ = owner && owner->isPlayerActress() ? owner : playedUnit();
    if (owner && owner->getBattleParam()) parentUnit_->setBattleParam(owner->getBattleParam()->shared_from_this());
    state_ = State::Open;
    startPosition_ = transform()->position();
    if (auto* trail = getInChildren<engine::TrailRenderer>()) trail->clear();
    // The object comes from a pool, so whatever its last flight counted has to be cleared.
    processTime_ = shotTimer_ = 0;
    chaseCount_ = shotCount_ = 0;
    isExecuteShot_ = false;
    isAltShotFunnel_ = ShotDefine::isShotCategoryCommandId(launch.deriveCommandId) && action && action->getShotCtrl() &&
                       action->getShotCtrl()->IsExecSpAltShot();
    if (action) action->addFunnelCtrl(this);
    setupDecoy();
    setupAttribute();

    const int attribute =
        ShotDefine::getLongCommandIdAttribute(parentUnit_, launch.deriveCommandId, ExShotPart::None, false);
    const FunnelParams& params = getParams();
    shotCtrl_->setupFunnelCtrlEventList(parentUnit_, params.shotId, attribute);
    open_.setup(params.openType, params.openValues);
    chase_.setup(params.chaseType, params.chaseValues);
    shoot_.setup(params.shootType, params.shootValues);
    exit_.setup(params.exitType, params.exitValues);
}

void FunnelCtrl::setRandomSeed(uint32_t seed) { shotCtrl_->Xorshift().Seed(seed); }

void FunnelCtrl::setupComplete() {
    state_ = State::None; // nothing has to be left
    change(State::Open);
    keepUpright();
}

// By now the funnel has been launched like a new one and is in Open. The stored time goes on, so
// with a life of 10 seconds and 7 spent it has 3 left, but the stored phase begins from its start.
// currentUnit_ is restored first because entering a phase can read it.
void FunnelCtrl::reactivateFunnel(const FunnelBackupParams& backupParams) {
    currentUnit_ = backupParams.currentUnit;
    processTime_ = backupParams.processTime;
    shotCount_ = backupParams.shotCount;
    transitState(backupParams.state, false);
}

Vector3 FunnelCtrl::getCurrentOffsetVector() const {
    const std::vector<float>& offsets = getParams().offsets;
    // Offsets are a flat list with three numbers for each place, and an incomplete rest is
    // ignored. Seven numbers make 2 places; index 3 then gets the second one, numbers 3 to 5
    // counted from 0.
    const size_t places = offsets.size() / 3;
    if (places == 0) return {};
    const float* place = &offsets[size_t(launch_.index) % places * 3];
    return {place[0], place[1], place[2]};
}
std::string FunnelCtrl::getCurrentNodeName() const {
    const std::vector<std::string>& nodes = getParams().nodes;
    return nodes.empty() ? "" : nodes[size_t(launch_.index) % nodes.size()];
}

// --- its phases

FunnelBase* FunnelCtrl::phaseOf(State state) {
    switch (state) {
    case State::Open: return &open_;
    case State::Chase: return &chase_;
    case State::Shoot: return &shoot_;
    case State::Exit: return &exit_;
    default: return nullptr;
    }
}

// Takes one of the four phases and not None, which has no object to enter. Going to the current
// state again is allowed and restarts that phase.
void FunnelCtrl::change(State state) {
    if (FunnelBase* phase = phaseOf(state_)) phase->exit();
    state_ = state;
    phaseOf(state)->enter();
}

bool FunnelCtrl::isGuest() {
    const Battle* battle = Battle::Instance();
    return battle && battle->IsOnlineMode() && !battle->IsHost();
}

void FunnelCtrl::transitState(State state, bool sync) {
    // On a guest, a funnel with a decoy enters Chase or Shoot only on a synced call. Its own
    // requests for them are dropped, while Open and Exit pass, so it can still end by itself.
    const bool isHostsTurn = state == State::Chase || state == State::Shoot;
    if (isHostsTurn && !sync && decoyType_ != DecoyType::None && isGuest()) return;
    if (phaseOf(state)) change(state);
}

// --- each frame

void FunnelCtrl::update() {
    if (!isEnabled() || state_ == State::None) return;
    // While time stands still no phase runs and no life is spent, but the children are still kept
    // upright.
    if (AppTime::TimeScale() > 0) {
        // Exit is left out because isOver() can stay true, and change() would then restart the
        // exit phase in each frame.
        if (state_ != State::Exit) {
            if (isGuest()) syncInterval_ += AppTime::DeltaTime();
            // During a shot started by executeShotEvent() the followed unit isn't replaced here
            // and the end has to wait. Its life is still spent, so a funnel that is overdue goes
            // as soon as the shot is done.
            if (!isExecuteShot_) {
                if (!OwnerUnit() || !OwnerUnit()->isPlayerActress()) currentUnit_ = playedUnit();
                if (isOver()) change(State::Exit);
            }
            processTime_ += AppTime::DeltaTime();
        }
        // Has to come before execute(), since the phases read the followed unit and its target.
        checkCurrentUnit();
        phaseOf(state_)->execute();
    }
    keepUpright();
}

// Running out of shots ends it just in the mode without a shot phase.
bool FunnelCtrl::isOver() const {
    return !OwnerUnit() || !OwnerUnit()->isAlive || processTime_ >= getParams().time ||
           (getParams().skipShotPhase && !hasShotsLeft());
}

// It follows nobody who is off the field.
void FunnelCtrl::checkCurrentUnit() {
    const UnitMainCtrl* main = currentUnit_ ? currentUnit_->MainCtrl() : nullptr;
    UnitSupportCtrl* support = main && main->Supporter ? main->getSupportCtrl() : nullptr;
    // The played unit can be null too, so users of currentUnit_ still have to check it.
    if (!main || main->Reserve || (support && support->getSupportInfo().state == SupportState::Ready))
        currentUnit_ = playedUnit();
}

void FunnelCtrl::keepUpright() {
    if (!getParams().keepWorldUp) return;
    // The tilt is taken from the children and not from the funnel, whose own rotation steers its
    // flight. Their turn around the vertical axis is kept.
    for (Transform* child : transform()->children()) child->setAngles({0, child->angles().y, 0});
}

TargetBase* FunnelCtrl::getCurrentTarget() const {
    return currentUnit_ && currentUnit_->LockCtrl() ? currentUnit_->LockCtrl()->getLockTarget() : nullptr;
}

// --- shots

int FunnelCtrl::getActiveShotCommand() const {
    const std::vector<int8_t>& commands = getParams().commandList;
    // The list repeats: with 3 commands and shotCount_ at 4, the second is next. An empty list
    // gives command 0.
    return commands.empty() ? 0 : commands[size_t(shotCount_) % commands.size()];
}

void FunnelCtrl::executeShotEvent() {
    // Set before the events start, because a callback that ran at once would otherwise be
    // overwritten and the flag would stay on. The command is read before the count goes up, or the
    // first entry would be skipped. whileAlive() ties the callback to the funnel's life.
    isExecuteShot_ = true;
    const int command = getActiveShotCommand();
    ++shotCount_;
    shotCtrl_->execEvents(parentUnit_, command, 0, engine::whileAlive(*this, [this](bool) { isExecuteShot_ = false; }));
}

// Unlike executeShotEvent() it leaves isExecuteShot_ alone, so a funnel that shoots in flight can
// change its unit or end meanwhile.
void FunnelCtrl::shoot() {
    const int command = getActiveShotCommand();
    ++shotCount_;
    shotCtrl_->execEvents(parentUnit_, command, 0, nullptr);
}

void FunnelCtrl::updateChaseShot() {
    // The timer starts at 0, so the first call shoots at once. A call that counts down doesn't
    // shoot as well: with an interval of 1 and frames of 0.25, four calls count down and the fifth
    // shoots. Time passes only while it is called, so a chase without a target pauses it.
    if (shotTimer_ > 0) {
        shotTimer_ -= AppTime::DeltaTime();
        return;
    }
    shotTimer_ = getParams().shotInterval;
    shoot();
}

// --- its end

void FunnelCtrl::fade(float alpha) {
    if (!skinMesh_) return;
    // Alpha from 0 to 1 becomes a cutoff from 0 to 0.5.
    for (engine::Material* material : skinMesh_->AllMaterial())
        if (material) material->setNumber("_Cutoff", alpha * 0.5f);
}

void FunnelCtrl::playExitEffect() {
    const std::string& effect = getParams().exitEffectId;
    if (!effect.empty() && EffectManager::Instance())
        EffectManager::Instance()->playOneShot(effect, nullptr, transform()->position(), transform()->rotation(),
                                               Vector3::one());
}

void FunnelCtrl::exit() {
    // The effect comes first, while the funnel is still at the place where it is to appear. The
    // owner has to let go of it before it stops, or its list would keep a funnel that is no longer
    // in flight.
    playExitEffect();
    if (!getParams().exitSeId.empty()) Sound::Player::playSE(getParams().exitSeId);
    if (OwnerUnit() && OwnerUnit()->ActionCtrl()) OwnerUnit()->ActionCtrl()->removeFunnelCtrl(this);
    removeDecoy();
    stopRoutines();
    stop();
}

// Also when all go at once. A shot that it was firing ends with it, and mustn't hold its next flight.
void FunnelCtrl::freePoolCallback() {
    removeDecoy();
    shotCtrl_->abortShotEvent(parentUnit_, false, 0, 0);
    const BulletManager* bullets = BulletManager::Instance();
    // A funnel that was already leaving isn't stored, as it would come back just to leave again.
    // Without an owner there is nobody to keep the backup.
    if (!bullets || !bullets->BackupFunnel() || state_ == State::Exit || !OwnerUnit() || !OwnerUnit()->ActionCtrl())
        return;
    // The clock of the phase and the count of chase cycles aren't stored, so a form that moves
    // once makes its move again after the return.
    OwnerUnit()->ActionCtrl()->backupFunnel(
        std::make_shared<FunnelBackupParams>(FunnelBackupParams{.launch = launch_,
                                                                .currentUnit = currentUnit_,
                                                                .position = transform()->position(),
                                                                .rotation = transform()->rotation(),
                                                                .state = state_,
                                                                .processTime = processTime_,
                                                                .shotCount = shotCount_}));
}
