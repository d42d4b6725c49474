/*
 * Looks for a room in repeated steps and hands the outcome to one callback, as a list with at most
 * one entry. `process` starts `attempt`, which tracks a step, reads its last value and either ends
 * or calls itself with the next number. Success, error, cancellation and the last fruitless call
 * all end in `setResult`; only a search refused because another one runs gets a null pointer.
 */
#include "net/realtime/rtc/WebMatchingProcessor.h"

namespace RTC {

using base::Value;
using engine::Stream;

bool WebMatchingProcessor::process(const std::string& groupName, Callback callback) {
    if (IsRunning) {
        if (callback) callback(nullptr);
        return false;
    }
    IsRunning = true;
    IsCancel = false;
    callback_ = std::move(callback);
    attempt(groupName, 0);
    return true;
}

void WebMatchingProcessor::cancel() {
    if (!IsRunning) return;
    IsCancel = true;
    // Dropped first, so that no answer still under way can start another attempt after the result.
    taskHandle_.dispose();
    setResult({});
}

// Two calls make a try; only between those two it waits.
void WebMatchingProcessor::attempt(const std::string& groupName, int call) {
    // With 8 tries the calls run from 0 to 15: even ones go out at once, odd ones after 1.5
    // seconds, so a fruitless search spends 12 seconds waiting.
    if (call >= 2 * TRY_COUNT) return setResult({});
    const auto answer =
        call % 2 == 0 ? step(groupName)
                      : engine::timer(RETRY_WAIT_TIME).flatMap([this, groupName](int64_t) { return step(groupName); });
    const auto last = std::make_shared<Value>();
    engine::track<Value>(
        taskHandle_, answer, [last](const Value& value) { *last = value; },
        [this](std::exception_ptr) { setResult({}); },
        [this, last, groupName, call] {
            SearchRoomList::Parameter room;
            getMatchingRoomName(*last, room) ? setResult(room) : attempt(groupName, call + 1);
        });
}

Stream<Value> WebMatchingProcessor::step(const std::string& groupName) {
    return (groupName.empty() ? searchRoom() : searchRoom(groupName)).delayFrames(1);
}

// No call of the game gives what is read below.
Stream<Value> WebMatchingProcessor::searchRoom() { return Stream<Value>::value(Value::map()); }

Stream<Value> WebMatchingProcessor::searchRoom(const std::string& groupName) {
    matchingDebugSessionParam_ = matchingDebugSessionParam_.with(matchingGroupKey_g, groupName);
    return searchRoom();
}

bool WebMatchingProcessor::getMatchingRoomName(const Value& answer, SearchRoomList::Parameter& room) const {
    const Value* result = answer.isMap() ? answer.find("result") : nullptr;
    const Value* status = result && result->isMap() ? result->find("status") : nullptr;
    const Value* data = result && result->isMap() ? result->find("match_data") : nullptr;
    if (!status || !status->isInteger() || status->asInt64() != 0 || !data || !data->isMap()) return false;
    const auto text = [data](const char* name) {
        const Value* value = data->find(name);
        return value && value->isText() ? std::string(value->asText()) : "";
    };
    const Value* slot = data->find("slot_id");
    // Missing names become empty texts and still count as found; `setResult` then leaves the list
    // empty.
    room = {text("node_server"), text("room_name"), slot && slot->isInteger() ? int(slot->asInt64()) : 0, {}};
    return true;
}

void WebMatchingProcessor::setResult(const SearchRoomList::Parameter& room) {
    searchRoomList_.clear();
    if (!room.Host.empty() && !room.Name.empty()) searchRoomList_.add(room);
    IsRunning = IsCancel = false;
    // Flags and member are reset before the call, so the callback may start the next search at
    // once; that search clears the list in turn.
    if (const auto callback = std::exchange(callback_, nullptr)) callback(&searchRoomList_);
}

}
