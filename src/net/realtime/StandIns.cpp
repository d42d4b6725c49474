// Bodies for what is still to come in this room. A battle without a room runs on them.
#include "battle/skills/SkillDetail.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitManager.h"
#include "net/realtime/AreaStatusContainer.h"
#include "net/realtime/BattleResultPacketClient.h"
#include "net/realtime/PlayerSettingContainer2.h"
#include "net/realtime/SkillCommandPacket.h"
#include "net/realtime/SyncStatus.h"
#include "net/realtime/SynchronizedBoss.h"
#include "net/realtime/SynchronizedObject2.h"
#include "net/realtime/SynchronizedZako.h"
#include "net/realtime/Synchronizer2.h"

COMPONENT(SynchronizedBoss)
COMPONENT(SynchronizedObject2)
COMPONENT(SynchronizedZako)
COMPONENT(Synchronizer2)
COMPONENT(WebSocketServer)

Synchronizer2::Synchronizer2() = default;
Synchronizer2::~Synchronizer2() = default;
void Synchronizer2::created() {
    // While one instance is registered, a further one returns here without setup, so its own
    // areaStatus_ and playerSetting_ stay null.
    if (instance_g) return;
    instance_g = this;
    setup();
}
int Synchronizer2::BattlePlayerSlotNum() { return 1; }
void Synchronizer2::setup() {
    // Running this again replaces both containers, so pointers taken earlier from AreaStatus() or
    // PlayerSetting() no longer hold.
    areaStatus_ = std::make_unique<Common::Network::AreaStatusContainer>();
    playerSetting_ = std::make_unique<Common::Network::PlayerSettingContainer2>();
}
void Synchronizer2::reset() {
    // A pending wait is dropped without being called, and commands still queued are never applied.
    waiting_ = nullptr;
    skillCommands_.clear();
}
void Synchronizer2::clear4AreaBattle() {
    // Needs areaStatus_, so setup must have run before the first area.
    areaStatus_->MyStatus().clear();
    areaStatus_->CommonStatus().clear();
    areaStatus_->IsRecv(false);
    areaStatus_->IsUpdate(false);
}
void Synchronizer2::clearBattleMember() {}
std::optional<std::string> Synchronizer2::getPlayerName(int) const { return {}; }

void Synchronizer2::requestSyncMainStatus(SyncStatus) {}
void Synchronizer2::requestSyncMainProgress(SyncStatus) {}
void Synchronizer2::waitSameAllProgress(int, Callback callback) {
    // The callback never runs inside this call. The counter goes from 2 to 1 in one late update
    // and from 1 to 0 in the next, which makes the call. A newer wait also starts the count
    // afresh.
    waiting_ = std::move(callback);
    framesToWait_ = 2;
}
void Synchronizer2::eachLateUpdate() {
    // The queue is emptied before the loop, so a command that requests another one while it is
    // applied adds to a new list, which waits for the next late update, and the loop is not
    // disturbed.
    for (const auto& command : std::exchange(skillCommands_, {})) Common::Network::applySkillCommand(command);
    // The counter only moves while somebody waits. waiting_ is emptied before the call, so the
    // callback can start the next wait without losing it afterwards.
    if (waiting_ && --framesToWait_ <= 0) std::exchange(waiting_, nullptr)();
}
engine::Routine Synchronizer2::autoWaitSameAllProgress(SyncStatus progress, Callback callback) {
    // The flag is shared because the stored callback and this routine can each outlive the other.
    auto isOver = std::make_shared<bool>(false);
    waitSameAllProgress(progress, [isOver] { *isOver = true; });
    while (!*isOver) co_await engine::nextFrame();
    if (callback) callback();
}
void Synchronizer2::requestUpdateGameProgress(const std::string& gameId, bool isOutsidePeriod,
                                              const std::vector<int64_t>&) {
    // Stored and flagged in one step, so IsRecieveCondition() is true right after the call and
    // stays so until its setter clears it.
    gameId_ = gameId;
    isOutsidePeriod_ = isOutsidePeriod;
    isRecieveCondition_ = true;
}

// Without a room all commands come back in the same frame.
bool Synchronizer2::requestSkillCommand(const Common::Network::SkillCommandPacket& packet) {
    skillCommands_.push_back(packet);
    return true;
}
// This and the next two report success without sending or storing anything.
bool Synchronizer2::requestEnemyBadStatus(const Common::Network::EnemyBadStatusPacket&) { return true; }
bool Synchronizer2::addPacketList(const std::vector<Common::Network::DecoyCommandPacket>&) { return true; }
bool Synchronizer2::deleteSceneObject(const ObjId&, EnemyDestroyMode) { return true; }
bool Synchronizer2::isSyncStarted(const ObjId&) const { return false; }
void Synchronizer2::initMyResult() {}
void Synchronizer2::setMyResult(const Common::Network::BattleResultPacketClient&) {}
const Common::Network::BattleResultPacketClient* Synchronizer2::getResult(int) const { return nullptr; }

void SynchronizedObject2::setup(bool isLocal, const ObjId& objId, const std::string& unitCode, bool) {
    isLocal_ = isLocal;
    uid = objId;
    UnitCode = unitCode;
}
void SynchronizedObject2::requestActionCommand(int, int, engine::Vector3, uint32_t, uint16_t) {}
void SynchronizedObject2::recvShotCommand(const Common::Network::ShotCommandPacket&) {}
void SynchronizedObject2::requestBadStatus(const std::string&, float, float, engine::Vector3) {}
void SynchronizedObject2::recvBadStatus(const Common::Network::PlayerBadStatusPacket&) {}
void SynchronizedBoss::setup(const ObjId& objId, UnitBase*) { uid = objId; }
void SynchronizedZako::setup(const ObjId& objId, UnitBase*) { uid = objId; }
