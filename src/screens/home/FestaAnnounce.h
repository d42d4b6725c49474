#pragma once
#include "ui/marks/EventAnnounce.h"

// Says on the button of a festa that it has begun, in a way of its own.
namespace Pages::Frame::HomeTop::FestaAnnounce {

class Body : public Common::EventAnnounce::Body {};

class Root : public Common::EventAnnounce::Root {
public:
    void fields(engine::Fields& f) override;

protected:
    void setupBody(int messageId) override;

private:
    engine::Ref<Body> bodyTemplate_;
    std::vector<engine::Vector2> pos_; // where it stands then, and with any other message
};

}
