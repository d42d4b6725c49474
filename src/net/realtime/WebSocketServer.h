#pragma once
#include "engine/Component.h"
#include "net/realtime/ZrqWebSocket3.h"
#include <vector>

// The room that the player is in.
class WebSocketServer : public engine::Component {
public:
    using Member = Trevok::ZrqWebSocket::ZrqWebSocket3::Member;

    static WebSocketServer* Instance() { return instance_g.get(); } // null without a room
    Trevok::ZrqWebSocket::ZrqWebSocket3* Socket() const { return nullptr; }
    const std::vector<Member>& MemberList() const { return memberList_; }

private:
    static inline engine::Ref<WebSocketServer> instance_g;
    std::vector<Member> memberList_;
};
