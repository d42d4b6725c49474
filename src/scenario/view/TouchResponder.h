#pragma once
#include "core/ComponentEx.h"

namespace Scenario {

// On what a player can touch at home: the event that her script hears of.
class TouchResponder : public ComponentEx {
public:
    int EventId() const { return eventId_; }
    void fields(engine::Fields& f) override;

private:
    int eventId_ = 0;
};

}
