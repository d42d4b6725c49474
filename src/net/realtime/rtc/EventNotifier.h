#pragma once
#include "engine/Subscription.h"
#include "net/realtime/relay/Event.h"
#include <string>
#include <vector>

namespace RTC {

// What happens in the relay's room, as the room layer hears it: each member once, until she leaves.
class EventNotifier {
public:
    enum class NetCommStatus { Ok, Ng };
    template <class... A>
    using Event = Vell::Library::Event<A...>;

    EventNotifier() { setup(); }
    void clear(); // nobody hears anything any more
    void setup(); // listens to the present connection; who listens here stays

    Event<const std::string&> JoinRoom;
    Event<> CloseRoom;
    Event<const std::string&> JoinMember; // the user's id, also the player's own
    Event<const std::string&> AddMember;  // all but the player
    Event<const std::string&> RemoveMember;
    Event<> Disconnect;

    void onOpen();
    void onJoinRoom(NetCommStatus status, const std::string& roomName);
    void onCloseRoom(NetCommStatus status);
    void onJoinMember(NetCommStatus status, const std::string& userId);
    void onAddMember(NetCommStatus status, const std::string& userId);
    void onRemoveMember(const std::string& userId);

private:
    engine::Composite registHandle_;
    std::vector<std::string> joined_, added_; // who was told of already
};

}
