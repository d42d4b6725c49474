#pragma once
#include "engine/Routine.h"
#include "net/realtime/sync/ContainerBase.h"
#include <functional>
#include <unordered_map>

namespace Common::Network {

class RoomMemberInfo;

struct BattleProgressHostPacket {
    bool isExit = false, isRetry = false; // the battle is left or begun anew
    uint8_t retryType = 0;
    bool isSynced = false;    // something was agreed on
    int32_t syncProgress = 0; // how far all have come

    static auto fields(auto& p) { return std::tie(p.isExit, p.isRetry, p.retryType, p.isSynced, p.syncProgress); }
};

// How far each player has come in the battle. Those who wait go on when the host says that all are there.
class BattleProgressContainer {
public:
    static constexpr char clientCode_ = 'g', hostCode_ = 'G';
    static constexpr int BufferSizeHost = 11, BufferSizeClient = 7;
    using Callback = std::function<void()>;

    explicit BattleProgressContainer(const RoomMemberInfo& info) : info_(info) {}

    void requestSyncMainProgress(int progress) { myProgress_ = progress; }
    void waitSameAllProgress(int progress, Callback callback); // in place of an older wait, which is forgotten
    engine::Routine autoWaitSameAllProgress(int progress, Callback callback);
    bool IsSameProgress(const std::string& memberId) const;
    bool IsWaitingSync() const { return isCheck_; }
    bool isAwaited(const std::string& memberId) const; // she plays, and isn't there yet
    int RequestMainProgress() const { return myProgress_; }
    int HostMainProgress() const { return hostProgress_.syncProgress; }
    int DecideMainProgress() const { return decideProgress_.syncProgress; }
    void DecideMainProgress(int value) { decideProgress_.syncProgress = value; }

    void emitClient(RTC::Protocol::Packer& packer);
    void emitHost(RTC::Protocol::Packer& packer);
    void deserializeClient(Synchronizer2& sync, const NetCommand& command);
    void deserializeHost(Synchronizer2& sync, const NetCommand& command);
    void removeMember(const std::string& user) { statusList_.erase(user); }
    void clear() { myProgress_ = 0; }
    void clear4Area();

    bool IsUpdateHost = false, IsUpdateClient = false;

private:
    bool isEverybodyAt(int progress) const;
    void complete(const Synchronizer2& sync);

    const RoomMemberInfo& info_;
    int32_t myProgress_ = 0;
    std::unordered_map<std::string, int32_t> statusList_;
    BattleProgressHostPacket hostProgress_, decideProgress_; // to be sent, and received
    bool isCheck_ = false;
    int checkMainProgress_ = 0;
    Callback callback_;
};

}
