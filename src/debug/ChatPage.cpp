#include "core/Singleton.h"
#include "screens/room/RoomChat.h"

namespace Debug {

// Keeps a chat going in a room that no page shows.
class ChatPage : public ComponentEx {
public:
    void started() override { chat_->setup(*Singleton<Pages::Frame::BattleRoom::BattleRoomController>::Instance()); }
    void eachUpdate() override { chat_->update(); }
    void fields(engine::Fields& f) override { f("chat_", chat_); }

private:
    engine::Ref<Pages::Frame::BattleRoom::Chat::RootBase> chat_;
};
COMPONENT(ChatPage)

}
