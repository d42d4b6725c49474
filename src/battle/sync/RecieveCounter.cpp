/*
 * Counts what comes from each member in two sets of counters that change places every second: one
 * fills while the getters read the other. update closes the second and works out how long each has
 * been silent. On the host it then kicks the silent, and those awaited for too long.
 */
#include "battle/sync/RecieveCounter.h"
#include "battle/sync/Synchronizer2.h"
#include "core/time/AppTime.h"
#include "engine/Time.h"
#include "net/realtime/ZrqWebSocket3.h"
#include <cmath>

void RecieveCounter::clear() {
    nowList_.clear();
    timer_ = 0;
}

void RecieveCounter::addMember(const std::string& member) {
    // Somebody who is already listed keeps his counters.
    if (!member.empty()) nowList_.try_emplace(member);
}

void RecieveCounter::addCounter(const std::string& member, int size) {
    const auto found = nowList_.find(member);
    // A late packet doesn't bring back a member who has been removed.
    if (found == nowList_.end()) return;
    FreezeInfo& info = found->second;
    ++info.counter_[size_t(NowIndex_g)];
    info.size_[size_t(NowIndex_g)] = std::max(info.size_[size_t(NowIndex_g)], size);
}

void RecieveCounter::addDisposeCounter(const std::string& member) {
    if (const auto found = nowList_.find(member); found != nowList_.end()) ++found->second.dispose_[size_t(NowIndex_g)];
}

void RecieveCounter::update(bool isCheckFreeze) {
    timer_ += engine::Time::unscaledDelta();
    if (timer_ < 1) return;
    // Only the fraction stays: a frame of 2.3 seconds leaves 0.3 and counts as one second, so a
    // stall on this device doesn't make others look silent for longer.
    timer_ -= std::floor(timer_);
    // The swap must come first. DispIndex() then means the second that has just ended, and the
    // older set is emptied for the new one.
    NowIndex_g = 1 - NowIndex_g;
    std::vector<std::string> silent;
    for (auto& [member, info] : nowList_) {
        info.freezeSec_ = info.counter_[size_t(DispIndex())] == 0 ? info.freezeSec_ + 1 : 0;
        info.dispose_[size_t(NowIndex_g)] = info.counter_[size_t(NowIndex_g)] = info.size_[size_t(NowIndex_g)] = 0;
        // More than 15, so the kick comes with the 16th silent second. Names are only collected
        // here, because kick may add to nowList_, which must not happen during the loop.
        if (info.freezeSec_ > KICK_TIME && !info.isKicking) silent.push_back(member);
    }
    const auto* battle = Synchronizer2::Instance();
    if (!isCheckFreeze || !battle || !battle->IsGameHost()) return;
    for (const std::string& member : silent) kick(member);
    const std::vector<std::string> before = std::exchange(awaited_, battle->AwaitedMembers());
    // Any change in the list, even one name fewer, starts the wait anew.
    lateSec_ = !awaited_.empty() && awaited_ == before ? lateSec_ + 1 : 0;
    if (lateSec_ < LateTime_g) return;
    lateSec_ = 0;
    for (const std::string& member : awaited_) kick(member);
}

void RecieveCounter::kick(const std::string& member) {
    auto* room = WebSocketServer::Instance();
    if (!room || !room->Socket()) return;
    // Set before the request, which may end at once. The brackets add an entry for somebody
    // awaited who isn't listed.
    nowList_[member].isKicking = true;
    // However it ends: a kick that has failed is tried again.
    room->Socket()
        ->kickUser(member)
        .finally([member] {
            // Everything is looked up again, since the battle or the member may be gone by now.
            auto* battle = Synchronizer2::Instance();
            if (!battle) return;
            auto& list = battle->Counter().nowList_;
            if (const auto found = list.find(member); found != list.end()) found->second.isKicking = false;
        })
        .subscribe({}, [](std::exception_ptr) {});
}

// --- what has come

const RecieveCounter::FreezeInfo* RecieveCounter::find(const std::string& member) const {
    const auto found = nowList_.find(member);
    return found == nowList_.end() ? nullptr : &found->second;
}

int RecieveCounter::getReceiveCount(const std::string& member) const {
    const FreezeInfo* info = find(member);
    return info ? info->counter_[size_t(DispIndex())] : 0;
}
int RecieveCounter::getDisposeCount(const std::string& member) const {
    const FreezeInfo* info = find(member);
    return info ? info->dispose_[size_t(DispIndex())] : 0;
}
int RecieveCounter::getReceiveMaxSize(const std::string& member) const {
    const FreezeInfo* info = find(member);
    return info ? info->size_[size_t(DispIndex())] : -1;
}
int RecieveCounter::getFreezeSec(const std::string& member) const {
    const FreezeInfo* info = find(member);
    return info ? info->freezeSec_ : -1;
}

int RecieveCounter::getStability(const std::string& member) const {
    const int received = getReceiveCount(member), most = Common::AppTime::SendCountMax();
    // With 30 as the most, 16 and more give 3, 8 to 15 give 2, 1 to 7 give 1.
    return received > most / 2 ? 3 : received > most / 4 ? 2 : received > 0 ? 1 : 0;
}
