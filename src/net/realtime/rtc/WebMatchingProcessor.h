#pragma once
#include "base/Value.h"
#include "engine/Stream.h"
#include "net/realtime/rtc/StateAutomaton.h"

namespace RTC {

// Asks the game server for a room. Nothing gives it one by now: each search ends with an empty list.
class WebMatchingProcessor {
public:
    static constexpr int TRY_COUNT = 8;
    static constexpr float RETRY_WAIT_TIME = 1.5f; // between the two calls of a try
    static constexpr const char *matchingSessionKey_g = "msid", *matchingGroupKey_g = "group";
    using Callback = OpeartironInterface::Found;

    virtual ~WebMatchingProcessor() { cancel(); }
    bool process(Callback callback) { return process("", std::move(callback)); }
    bool process(const std::string& groupName, Callback callback); // "": any
    void cancel();                                                 // it ends with an empty list

    bool IsRunning = false, IsCancel = false;

protected:
    // A search step gives the server's answer.
    virtual engine::Stream<base::Value> searchRoom();
    virtual engine::Stream<base::Value> searchRoom(const std::string& groupName);
    virtual bool getMatchingRoomName(const base::Value& answer, SearchRoomList::Parameter& room) const;

    base::Value matchingDebugSessionParam_ = base::Value::map({{matchingGroupKey_g, base::Value()}});

private:
    engine::Stream<base::Value> step(const std::string& groupName);
    void attempt(const std::string& groupName, int call);
    void setResult(const SearchRoomList::Parameter& room);

    SearchRoomList searchRoomList_;
    Callback callback_;
    engine::Serial taskHandle_;
};

}
