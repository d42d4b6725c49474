#include "screens/home/FestaAnnounce.h"

namespace Pages::Frame::HomeTop::FestaAnnounce {

COMPONENT(Body)
COMPONENT(Root)

void Root::fields(engine::Fields& f) {
    Common::EventAnnounce::Root::fields(f);
    f("bodyTemplate_", bodyTemplate_);
    f("pos_", pos_, 2);
}

void Root::setupBody(int messageId) {
    const bool isStart = messageId == EVENT_START && bodyTemplate_;
    if (isStart) {
        body_ = engine::instantiate(bodyTemplate_, transform());
        body_->setup(messageId);
    } else {
        Common::EventAnnounce::Root::setupBody(messageId);
    }
    const size_t at = isStart ? 0 : 1;
    if (at < pos_.size()) movePosition(pos_[at]);
}

}
