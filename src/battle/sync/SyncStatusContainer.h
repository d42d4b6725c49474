#pragma once
#include "base/OrderedMap.h"
#include "engine/Routine.h"
#include "net/realtime/sync/ContainerBase.h"
#include <functional>
#include <unordered_map>

namespace Common::Network {

struct SyncStatusPacket {
    int32_t flag = 0; // the sender wants this status, and sees that all others want it
    int32_t mainStatus = 0, chatStatus = 0;
    // The host's alone: what was agreed on last, and who was there, a bit for each slot.
    uint32_t hostFlag = 0;
    int32_t hostMainStatus = 0;

    static auto fields(auto& p) { return std::tie(p.flag, p.mainStatus, p.chatStatus, p.hostFlag, p.hostMainStatus); }
};

// Everybody says what he wants. When all want the same the host says so, and then they go on together.
class SyncStatusContainer : public ContainerBase {
public:
    using Callback = std::function<void(bool)>; // false: it came to nothing
    using ContainerBase::ContainerBase;
    ~SyncStatusContainer() override;

    void requestSyncMainStatus(int status) { requestMainStatus_ = status; }
    void requestSyncChatStatus(int status) { requestChatStatus_ = status; }
    int RequestMainStatus() const { return requestMainStatus_; }
    int RequestChatStatus() const { return requestChatStatus_; }
    // False where somebody waits for this status already; he stays.
    bool setSyncMainStatusCallback(int status, Callback callback);
    void clearSyncMainStatusCallback();
    engine::Routine waitSyncFunction(int status, Callback callback);

    const SyncStatusPacket& MyStatus() const { return myStatus_; } // as it was sent last
    const SyncStatusPacket* getMainStatus(const std::string& user) const;
    int DecideMainStatus() const { return syncHostStatus_; }
    uint32_t DecideHostFlag() const { return syncHostFlag_; }
    const std::vector<int64_t>& StockMemberList() const { return stockMemberList_; } // who was there when all agreed

    int BufferSize() const override { return HEADER_SIZE + 20; }
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;
    void addMember(const std::string& user) override { statusList_.try_emplace(user); }
    void removeMember(const std::string& user) override { statusList_.erase(user); }

    bool IsUpdate = false;

private:
    void decide(Synchronizer2& sync);
    bool isEverybody(const Synchronizer2& sync, const std::function<bool(const SyncStatusPacket&)>& test) const;

    int requestMainStatus_ = 0, requestChatStatus_ = 0;
    SyncStatusPacket myStatus_;
    std::unordered_map<std::string, SyncStatusPacket> statusList_;
    base::OrderedMap<int, Callback> syncCallbackList_;
    int syncHostStatus_ = 0;
    uint32_t syncHostFlag_ = 0;
    // The host's alone.
    std::vector<int64_t> stockMemberList_;
    int lastHostMainStatus_ = 0;
    uint32_t lastHostFlag_ = 0;
};

}
