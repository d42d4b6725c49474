/*
 * Keeps the forms of a unit's special attack, begins them, breaks them off and, on each update,
 * moves on to the next one when the derived control names it. A form is known by its skill id and
 * by its number in the order of registration; shot commands are built from that number, so the
 * order of the setup calls matters. Online, the unit that decides sends the number to its copies,
 * and a receiver waits for it instead of checking for itself. Before the first setup there is no
 * parent unit and update does nothing.
 */
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/Battle.h"
#include "battle/BattleSoundPlayer.h"
#include "battle/control/MouseCtrl.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/SpSkillCtrl.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/sync/SynchronizedObject2.h"
#include "core/Singleton.h"
#include "tables/DefinesTableAccessor.h"

UnitSpSkillCtrl::UnitSpSkillCtrl() = default;
// Defined here, where SpSkillCtrl is a complete type, since the list owns its forms through
// unique_ptr and has to delete them.
UnitSpSkillCtrl::~UnitSpSkillCtrl() = default;

// A unit without a main control doesn't count as a receiver and so decides for itself.
static bool isReceiver(const UnitBase& unit) { return unit.MainCtrl() && unit.MainCtrl()->Receiver; }

// --- its forms

int UnitSpSkillCtrl::setup(UnitBase* parent, const std::string& skillId, SpType spType) {
    parentUnit_ = parent;
    // A known id keeps its form and its number; making it anew would lose the state of one that
    // may be running.
    if (spCtrlList_.contains(skillId)) return -1;
    auto form = std::make_unique<SpSkillCtrl>();
    form->setupSpEvent(parent, this, skillId, spType);
    spCtrlList_.set(skillId, std::move(form));
    return int(spCtrlList_.size()) - 1;
}

const std::string& UnitSpSkillCtrl::getRegistSkillId(int registId) const {
    // Static because a reference is returned, which must outlive the call.
    static const std::string none;
    return registId >= 0 && registId < int(spCtrlList_.size()) ? (spCtrlList_.begin() + registId)->first : none;
}

int UnitSpSkillCtrl::getRegistId(const std::string& skillId) const {
    int number = 0;
    for (const auto& [id, form] : spCtrlList_) {
        if (id == skillId && !skillId.empty()) return number;
        ++number;
    }
    return -1;
}

// Each form has two commands: 11 and 12, 13 and 14, and so on.
int UnitSpSkillCtrl::getSpShotCommandId(const std::string& skillId, ShotCommandType commandType) const {
    // If Special is 11, form 2 turns Special2, 12, into 12 + 2 * 2 = 16. Form 0 keeps the plain
    // commands.
    const int registId = getRegistId(skillId);
    const bool isSpecial = commandType == ShotCommandType::Special || commandType == ShotCommandType::Special2;
    return registId >= 0 && isSpecial ? int(commandType) + 2 * registId : -1;
}
int UnitSpSkillCtrl::exCommandToShotCommand(int id) {
    constexpr int first = int(ShotCommandType::Special);
    // The way back, without the form: with 11 as the first, 14 becomes 11 + 3 % 2 = 12 and 15
    // becomes 11. Ids outside the range pass unchanged.
    return id > first && id < int(ShotCommandType::ExtendCommand) ? first + (id - first) % 2 : id;
}

// --- begun and broken off

// A form can begin while another runs, and breaks that off.
bool UnitSpSkillCtrl::activate(std::string skillId) {
    const auto* form = spCtrlList_.find(skillId);
    if (!form || skillId.empty()) return false;
    // Set only while the form begins, so that code called from there can tell. The current id is
    // still that of the former form during this call.
    isLeadingOn_ = true;
    (*form)->activeSpAttack();
    isLeadingOn_ = false;
    currentSkillId_ = std::move(skillId);
    // A received number is good for one change only; left in place, it would start the same form
    // again at the next watch.
    receiveDerivedSpId_ = -1;
    return true;
}

void UnitSpSkillCtrl::abort(bool force) {
    // The id is cleared before the form is broken off, so an abort called from within doesn't
    // break it off twice.
    const auto* form = spCtrlList_.find(std::exchange(currentSkillId_, ""));
    if (!form) return;
    (*form)->abortSpAttack(force);
    // An open watch would otherwise let another form follow the attack just aborted.
    spDerivedCtrl_.checkFinish();
}

void UnitSpSkillCtrl::requestSpStopMusicForce() {
    BattleSoundPlayer* music = BattleSoundPlayer::Instance();
    if (music && parentUnit_ && parentUnit_->isCurrentPlayer())
        music->changeStopBgm(Singleton<DefinesTableAccessor>::Instance()->spSkillMusicForceStopTime);
}

// --- the form that follows

void UnitSpSkillCtrl::update() {
    if (!parentUnit_) return;
    if (spDerivedCtrl_.IsDerived() || spDerivedCtrl_.IsNiceShotSp()) updateDeriveSp();
    if (spDerivedCtrl_.IsFinishSp()) updateFinishSp();
}

void UnitSpSkillCtrl::updateDeriveSp() {
    if (!spDerivedCtrl_.IsCheck()) return;
    int next = receiveDerivedSpId_;
    const bool decidesHere = !Battle::isOnline() || !isReceiver(*parentUnit_);
    if (decidesHere) {
        const bool isTap = spDerivedCtrl_.IsNiceShotSp();
        // Only the current player's finger is read; for other units the tap never comes and the
        // time limit leads to the default form.
        const MouseCtrl* finger = isTap && parentUnit_->isCurrentPlayer() ? parentUnit_->getActiveMouseCtrl() : nullptr;
        if (finger && finger->Tap() == MouseState::End) spDerivedCtrl_.onNiceShotTap();
        next = isTap ? spDerivedCtrl_.checkNiceShot(parentUnit_) : spDerivedCtrl_.checkActivate(parentUnit_);
        // A form found by conditions or tap goes before the time limit, and the clock isn't moved
        // in that frame.
        if (next < 0 && spDerivedCtrl_.checkTimeOut()) next = spDerivedCtrl_.DefaultDeriveId();
    }
    if (next < 0) return;
    activate(next);
    // A receiver doesn't pass the number on, as it got it from the unit that decided.
    if (decidesHere && Battle::isOnline()) request(3, next);
    spDerivedCtrl_.checkFinish();
}

void UnitSpSkillCtrl::updateFinishSp() {
    UnitSkillCtrl* skills = parentUnit_->SkillCtrl();
    const auto* special = skills ? skills->getActiveSkill(BattleUI::SkillType::Special) : nullptr;
    if (!special || !parentUnit_->isCurrentPlayer()) return;
    // The ratio is turned round to fit the window: 0.6 gives 0.4, which lies past a start of 0.3.
    const bool mayFinish = spDerivedCtrl_.checkFinishSp(1 - special->EffectTimeNormalizedRatio());
    // Acts only when the answer changes, not on every update.
    if (mayFinish == skills->isEnableSpAltShotFinish()) return;
    mayFinish ? skills->enableSpAltShotFinish() : skills->disableSpAltShotFinish();
}

void UnitSpSkillCtrl::activateBranchSp(int index) {
    // Begins here without waiting for the network; only the current player's unit then tells its
    // copies.
    activate(index);
    if (Battle::isOnline() && parentUnit_ && parentUnit_->isCurrentPlayer()) request(4, index);
}

// To the copies of this unit. The types are those of ShotCommandPacket.
void UnitSpSkillCtrl::request(int type, int value) {
    PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    if (!action) return;
    const uint32_t seed = action->getRandomSeed(true);
    // The seed sent is also set here, so that the unit and its copies draw the same random numbers
    // for this action.
    action->setRandomSeed(seed);
    if (auto* synchronized = parentUnit_->get<SynchronizedObject2>())
        synchronized->requestActionCommand(type, value, {}, seed, 0);
}
