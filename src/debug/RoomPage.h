#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"
#include "engine/Subscription.h"

class Synchronizer2;
class WebSocketServer;
namespace Common::UI {
class InputBox;
}
namespace RTC {
class Manager;
class Socket;
}
namespace UI {
class UITextEx;
}

namespace Debug {

// A room of up to four players, with a button for whatever can happen there. It says who is in it and what it hears.
class RoomPage : public ComponentEx {
public:
    RoomPage();
    ~RoomPage() override;
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void addButton(const char* name, void (RoomPage::*act)());
    void create();
    void join();
    void ready();
    void barrier();
    void chat();
    void stamp();
    void kick();
    void leave();
    void battle();

    engine::Routine enter(std::string roomId); // "": a new one
    void begin();                              // what a room needs of the game
    engine::Routine passBarrier(int number);
    void hear();
    void say(const std::string& what);
    std::string typed() const;
    void showMembers();

    engine::Ref<UI::UITextEx> number_, report_;
    std::vector<engine::Ref<UI::UITextEx>> members_;
    engine::Ref<Common::UI::InputBox> input_;
    engine::Ref<engine::Object> buttons_;
    engine::Ref<WebSocketServer> room_;
    engine::Ref<Synchronizer2> players_;
    std::vector<std::string> said_;
    std::unique_ptr<RTC::Manager> manager_;
    std::unique_ptr<RTC::Socket> socket_;
    int barriers_ = 0;
    int64_t told_ = 0; // when the last words came that it shows
    bool wasInRoom_ = false, isLeaving_ = false;
};

}
