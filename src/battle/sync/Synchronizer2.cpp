/*
 * Turns the state of a battle into bytes and back. On each late update it marks what is due,
 * measures it, writes it into one buffer, hands that to the server if there is one, and reads the
 * same buffer as a received message. Messages are cut into commands that wait in a queue, from
 * which a limited number is dispatched per frame. Nothing runs before a setup, and whether server_
 * is null decides between the room and the lone player. The measuring and the writing test the
 * same conditions, so a change to one needs the same change in the other.
 */
#include "battle/sync/Synchronizer2.h"
#include "app/Configs.h"
#include "base/Convert.h"
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/SynchronizerContainers.h"
#include "core/Diagnostics.h"
#include "core/time/AppTime.h"
#include "engine/Report.h"
#include "engine/Time.h"
#include "net/realtime/SyncStatus.h"
#include "net/realtime/ZrqWebSocket3.h"

COMPONENT(Synchronizer2)

using namespace Common::Network;
using Common::AppTime;
using RTC::Protocol::Packer;

// A cap on the work of one frame: 250 waiting commands take three frames, with 100, 100 and 50, if
// nothing new comes.
constexpr int CommandsInFrame = 100;
// In bytes. A frame that needs more gets a buffer of its own from allocBuffer.
constexpr size_t TemporarySize = 1024;
constexpr int SendsInBattle = 8, SendsBefore = 4; // a second

// --- its life

Synchronizer2::Synchronizer2() : containers_(std::make_unique<Containers>()) {}
// Has to stand here and not in the header: deleting through the unique_ptr needs the complete
// Containers, which the header only declares.
Synchronizer2::~Synchronizer2() = default;

void Synchronizer2::created() {
    // A second component leaves the first one registered and gets no buffer to reuse; allocBuffer
    // then sees a use count of 0 instead of 1 and makes a new one each time.
    if (instance_g) return;
    instance_g = this;
    singleModeTempSendBuffer_ = std::make_shared<base::Bytes>(TemporarySize);
}

void Synchronizer2::destroyed() {
    containers_->syncStatus.clear(); // whoever waits is told
}

// The common part of both setups. A null server leaves isOnlineMode_ and isReady_ false, so
// nothing is sent. The error flags of an earlier room are wiped here; whoever wants to show them
// has to read them before the next setup.
void Synchronizer2::begin(WebSocketServer* server) {
    server_ = server;
    isOnlineMode_ = server;
    AppTime::setSendCount(SendsInBattle);
    if (Configs::UserId() == 0) Diagnostics::Error::stop("UserId is invalid.");
    containers_->info.setup(server, server, std::to_string(Configs::UserId()));
    chats_.clear();
    isSetup_ = true;
    isReady_ = server;
    isRoomBroken_ = isDisconnectError_ = isAppTimeoutError_ = isFreeze_ = false;
}

void Synchronizer2::setup() {
    begin(nullptr);
    for (HeaderContainer* header : {&containers_->header, &containers_->headerTCP}) {
        header->clear();
        header->addMember(UserName());
    }
}

// Chat doesn't travel in the frame's buffer but through the socket's two observables. The
// subscriptions capture this, so they must not outlive the component; chats_ holds them, and both
// begin and reset clear it.
void Synchronizer2::setup(WebSocketServer* server) {
    if (!server) return setup();
    begin(server);
    auto* facade = server->Socket();
    if (!facade) return;
    chats_.add(facade->OnChatReceiveAsObservable().subscribe(
        [this](const auto& chat) { containers_->roomChat.deserializeMessage({chat.time, chat.slot, chat.data}); }));
    chats_.add(facade->OnSymbolChatReceiveAsObservable().subscribe(
        [this](const auto& chat) { containers_->roomChat.deserializeStamp({chat.time, chat.slot, chat.data}); }));
}

// The flags and server_ go before clear does, because emptying syncStatus tells those who wait,
// and what they call then already finds no room. The queue is emptied only here: a plain clear
// leaves received commands waiting.
void Synchronizer2::reset() {
    isReady_ = isSetup_ = isOnlineMode_ = false;
    server_ = nullptr;
    chats_.clear();
    clear();
    containers_->cachedCommands.clear();
}

// The widest of three nested clears: it calls clear4Game, which calls clear4AreaBattle.
void Synchronizer2::clear() {
    Containers& all = *containers_;
    all.battleProgress.clear();
    all.info.clear();
    all.checker.clear();
    all.header.clear();
    all.headerTCP.clear();
    all.playerSetting.clear();
    all.roomChat.clear();
    all.roomSetting.forgetLast();
    all.updateInfo.forgetLast();
    all.syncStatus.clear();
    clear4Game();
}

// Chat, headers and settings of the room stay. Of the results only the player's own starts anew
// here; the whole container is emptied by fixBattleMember.
void Synchronizer2::clear4Game() {
    containers_->info.clear4Game();
    containers_->battleCondition.clear();
    containers_->hitAllowance.clear();
    clear4AreaBattle();
    initMyResult();
}

void Synchronizer2::clear4AreaBattle() {
    Containers& all = *containers_;
    all.areaStatus.clear();
    all.addObject.clear();
    all.deleteObject.clear();
    all.transObject.clear();
    all.unitStatus.clear();
    all.shotCommand.clear();
    all.skillCommand.clear();
    all.badStatus.clear();
    all.bossStatus.clear();
    all.enemyStatus.clear();
    all.enemyDamage.clear();
    all.battleProgress.clear4Area();
}

void Synchronizer2::clearBattleMember() {
    containers_->info.clearMemberList();
    clear4Game();
}

// Needs the host's battle condition to have come. Without a game id or members there is no battle
// to fix: in a room the connection is dropped, and the outcome of that is ignored, errors
// included; without a room nothing happens.
void Synchronizer2::fixBattleMember() {
    containers_->result.clear(); // of the battle before
    const BattleConditionPacket& condition = containers_->battleCondition.HostStatus();
    if (!condition.gameId.empty() && !condition.Members().empty())
        containers_->info.fixedMemberList(server_, condition.gameId, condition.Members());
    else if (server_)
        server_->disconnect().subscribe({}, [](std::exception_ptr) {});
}

// --- each frame

void Synchronizer2::eachLateUpdate() {
    if (!isSetup_) return;
    // The order counts: emit looks at the marks, so marking precedes it, and it fills the queue
    // before processCachedCommands empties it. Own commands thus take effect in the same frame
    // unless too many wait before them.
    adjustSendRate();
    const auto time = AppTime::Instance();
    const bool isAlone = !isOnlineMode_ && containers_->battleProgress.IsWaitingSync(); // nobody else hears it
    // A member, since calcBufferSize and emit both read it and must agree within the frame. A lone
    // player who waits gets a tick each frame and isn't held up until the next send time.
    isSendTick_ = time->IsSendTime() || isAlone;
    if (isSendTick_) markForSending();
    emit();
    if (time->IsSendTimeTCP()) emitTCP();
    processCachedCommands(CommandsInFrame);
    containers_->checker.update(isCheckFreeze_g);
    checkFreeze();
}

// Goes by the host's status alone: 8 sends a second from PrepareStart on, 4 before it or while
// none has come from slot 1. Without a room the rate from begin stays.
void Synchronizer2::adjustSendRate() {
    if (!isOnlineMode_) return;
    const SyncStatusPacket* host = getMainStatus(1);
    const bool isBattle = host && host->mainStatus >= static_cast<int>(SyncStatus::PrepareStart);
    AppTime::setSendCount(isBattle ? SendsInBattle : SendsBefore);
}

// States are marked on each send tick whether they changed or not, so one that got lost goes out
// again a tick later. The condition and the result are marked only once there is something to
// tell.
void Synchronizer2::markForSending() {
    Containers& all = *containers_;
    all.syncStatus.IsUpdate = true;
    if (all.battleCondition.IsRequest) all.battleCondition.IsUpdate = true;
    if (IsGameHost()) all.battleProgress.IsUpdateHost = true;
    all.battleProgress.IsUpdateClient = true;
    if (all.result.IsEnableMyResult()) all.result.IsUpdate = true;
    all.bossStatus.IsupdateSyncStatus = true;
}

// The buffer is allocated by this number before anything is written, so it must not be less than
// what emit writes.
int Synchronizer2::calcBufferSize() const {
    const Containers& all = *containers_;
    int size = 0;
    if (isSendTick_) {
        size += (all.battleCondition.IsUpdate ? all.battleCondition.BufferSize() : 0) +
                (all.syncStatus.IsUpdate ? all.syncStatus.BufferSize() : 0) +
                (all.battleProgress.IsUpdateHost ? BattleProgressContainer::BufferSizeHost : 0) +
                (all.battleProgress.IsUpdateClient ? BattleProgressContainer::BufferSizeClient : 0) +
                all.playerSetting.BufferSizeConfirm() + (all.areaStatus.IsUpdate() ? all.areaStatus.BufferSize() : 0) +
                (all.result.IsUpdate ? all.result.BufferSize() : 0) + all.roomSetting.BufferSize() +
                all.updateInfo.BufferSize();
    }
    for (const ContainerBase* container : all.eachBuffer()) size += container->BufferSize();
    size += all.bossStatus.BufferSizeHost() + all.bossStatus.BufferSizeClient() + all.decoyCommand.BufferSize();
    size += (all.enemyStatus.IsUpdate && IsGameHost() ? all.enemyStatus.BufferSize() : 0) +
            (all.enemyDamage.IsUpdate ? all.enemyDamage.BufferSize() : 0);
    // With 30 bytes of commands the buffer takes 30, the header and 2 for the end code. With none
    // the answer is 0, not the size of a bare header, and emit then sends nothing.
    return size < 1 ? 0 : size + HeaderPacket::Size + PACKET_ENDCODE_SIZE;
}

// A size of 1024 still fits the reused buffer, 1025 doesn't. Reuse leaves bytes of earlier frames
// behind those written now; the end code keeps receive from reading them.
Synchronizer2::ByteArray Synchronizer2::allocBuffer(int size) {
    const bool isLeaving = isOnlineMode_ && IsConnected() && IsInRoom();
    // Commands that wait still lie in it.
    const bool isFree = singleModeTempSendBuffer_.use_count() == 1 && size_t(size) <= TemporarySize;
    return !isLeaving && isFree ? singleModeTempSendBuffer_ : std::make_shared<base::Bytes>(size_t(size));
}

void Synchronizer2::emit() {
    const int size = calcBufferSize();
    if (size == 0) return;
    Containers& all = *containers_;
    const ByteArray buffer = allocBuffer(size);
    Packer packer(buffer);
    all.header.emit(packer);
    if (isSendTick_) {
        if (all.battleCondition.IsUpdate) all.battleCondition.emit(packer);
        if (all.syncStatus.IsUpdate) all.syncStatus.emit(packer);
        if (all.battleProgress.IsUpdateHost) all.battleProgress.emitHost(packer);
        if (all.battleProgress.IsUpdateClient) all.battleProgress.emitClient(packer);
        all.playerSetting.emitConfirm(packer);
        if (all.areaStatus.IsUpdate()) all.areaStatus.emit(packer);
        if (all.result.IsUpdate) all.result.emit(packer);
        all.roomSetting.emit(packer);
        all.updateInfo.emit(packer);
    }
    for (ContainerBase* container : all.eachBuffer()) container->emit(packer);
    all.bossStatus.emitHost(packer);
    all.bossStatus.emitClient(packer);
    all.decoyCommand.emit(packer);
    if (all.enemyStatus.IsUpdate && IsGameHost()) all.enemyStatus.emit(packer);
    if (all.enemyDamage.IsUpdate) all.enemyDamage.emit(packer);
    // Not counted in calcBufferSize, and reached only if the frame has something else to write;
    // until then a chat waits.
    all.roomChat.emit(server_ ? server_->Socket() : nullptr); // goes a way of its own
    // The end code, a length of 0, at which receive stops.
    packer.write(uint16_t(0));

    // Alone in a room there is nobody to send to. Only the bytes written go out, as the buffer may
    // be longer.
    if (isReady_ && server_ && server_->MemberList().size() > 1)
        server_->send("", SYNC_HASH_CODE, base::ByteView(*buffer).first(size_t(packer.Offset())));
    // Not copied: the queued commands share the buffer and keep it alive.
    receive(UserName(), buffer);
}

// For the player setting alone. The size is asked for after checkUpdate, and there is no end code:
// receive ends when too few bytes are left. Unlike emit, it sends even if nobody else is in the
// room.
void Synchronizer2::emitTCP() {
    auto& setting = containers_->playerSetting;
    if (!setting.IsUpdate()) return;
    setting.checkUpdate();
    const int size = setting.BufferSize();
    if (size < 1) return;
    const auto buffer = std::make_shared<base::Bytes>(size_t(size) + HeaderPacket::Size);
    Packer packer(buffer);
    containers_->headerTCP.emit(packer);
    setting.emit(packer);
    if (isReady_ && server_) server_->sendReliable("", SYNC_HASH_CODE, *buffer);
    receive(UserName(), buffer);
}

// --- what comes

void Synchronizer2::onReceive(const std::string& sender, base::Bytes message) {
    receive(sender, std::make_shared<base::Bytes>(std::move(message)));
}

void Synchronizer2::receive(const std::string& sender, const ByteArray& message) {
    if (sender.empty() || message->size() < HeaderPacket::Size) return;
    Containers& all = *containers_;
    Packer packer(message);
    HeaderPacket header;
    header.unpack(packer);
    // Outside a room only the player's own messages count, and they skip the header check and the
    // counter.
    if (!isOnlineMode_ || !IsConnected() || !IsInRoom()) {
        if (sender != UserName()) return;
    } else if (header.isTCP) {
        if (!all.headerTCP.checkUpdate(sender, header)) return;
    } else {
        // A refused message is dropped whole, but still counted as disposed; a refused TCP message
        // isn't counted.
        if (!all.header.checkUpdate(sender, header)) return all.checker.addDisposeCounter(sender);
        all.checker.addCounter(sender, int(message->size()));
    }
    while (packer.Left() >= ContainerBase::HEADER_SIZE) {
        // The length includes the command's own header: HEADER_SIZE + 8 leaves 8 bytes of content.
        // The end code gives less than 1 and ends the loop, as does a command without content.
        const int size = packer.read_short() - ContainerBase::HEADER_SIZE;
        if (size < 1) break;
        const char code = char(packer.read_byte());
        // A length that reaches past the message, or a full queue, ends the reading. Commands
        // queued before that stay.
        if (size > packer.Left() || all.cachedCommands.size() >= Containers::MostCommands) break;
        all.cachedCommands.push_back({sender, code, message, packer.Offset(), size});
        packer.Offset(packer.Offset() + size);
    }
}

void Synchronizer2::processCachedCommands(int maxCommand) {
    std::deque<NetCommand>& waiting = containers_->cachedCommands;
    for (int i = 0; i < maxCommand && !waiting.empty(); ++i) {
        const NetCommand command = std::move(waiting.front()); // it may empty the queue
        waiting.pop_front();
        engine::guarded("a command of a battle", [&] { containers_->dispatch(*this, command); });
    }
}

bool Synchronizer2::isOwn(const NetCommand& command) const { return command.sender == UserName(); }

// A guest's own commands pass too, as they come back from emit on her own device.
bool Synchronizer2::isHostsWord(const NetCommand& command) const {
    return isOwn(command) || isGameHost(command.sender);
}

// PlayerSlot counts from 0 and Id2Slot from 1: an object with slot 2 is spoken for by the player
// in slot 3. A negative slot is no player's, so anybody may speak for it. An unknown sender has
// -1, which can't equal slot + 1.
bool Synchronizer2::speaksFor(const NetCommand& command, const ObjId& uid) const {
    const int slot = uid.PlayerSlot(); // from 0
    return slot < 0 || isOwn(command) || Id2Slot(command.sender) == slot + 1;
}

// Counted per sender and against real time; clear4Game starts the allowance anew.
float Synchronizer2::believedDamage(const NetCommand& command, float damage) {
    return containers_->hitAllowance.take(command.sender, damage, engine::Time::realtime());
}

void Synchronizer2::checkFreeze() {
    if (!isCheckFreeze_g || !isOnlineMode_ || !IsConnected() || !IsInRoom()) return;
    // Asks the server who sits in slot 1 now, not the fixed list. An empty seat isn't taken for
    // silence.
    const std::string host = server_->Slot2Id(1);
    const bool isSilent = !host.empty() && float(containers_->checker.getFreezeSec(host)) >= FREEZE_LIMIT;
    // exchange stores the new state and returns the old, so only the step into silence goes on: at
    // 19 seconds nothing happens, at 20 the connection is dropped, at 21 isFreeze_ is already
    // true.
    if (std::exchange(isFreeze_, isSilent) || !isSilent) return;
    isAppTimeoutError_ = true;
    server_->disconnect().subscribe({}, [](std::exception_ptr) {});
}

// --- who comes and goes

void Synchronizer2::callbackAddMember(const std::string& member) {
    Containers& all = *containers_;
    all.checker.addMember(member);
    all.header.addMember(member);
    all.headerTCP.addMember(member);
    all.syncStatus.addMember(member);
    all.playerSetting.addMember(member);
    all.roomSetting.addMember(*this);
}

void Synchronizer2::callbackRemoveMember(const std::string& member) {
    // Longer than the list for a newcomer: info, updateInfo, battleCondition, battleProgress and
    // result aren't told who comes, but have to drop who leaves.
    if (member.empty()) return;
    Containers& all = *containers_;
    all.info.removeMember(member);
    all.checker.removeMember(member);
    all.header.removeMember(member);
    all.headerTCP.removeMember(member);
    all.syncStatus.removeMember(member);
    all.playerSetting.removeMember(member);
    all.roomSetting.removeMember(member);
    all.updateInfo.removeMember(member);
    all.battleCondition.removeMember(member);
    all.battleProgress.removeMember(member);
    all.result.removeMember(member);
}

void Synchronizer2::callbackDisconnect() {
    // Set before clear, so that those whom clear tells can already see the reason. server_ and
    // isSetup_ stay until reset.
    isDisconnectError_ = true;
    clear();
}
