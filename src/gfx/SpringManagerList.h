#pragma once
#include "core/ComponentEx.h"

namespace SimpleSpring {

// All springs of a character: hair and cloth that swing. Stand-in: nothing swings yet.
class SpringManagerList : public ComponentEx {
public:
    void setupManagers() {}
    void SetEmable(bool active) { enabled_ = active; }
    bool EnabledManager() const { return enabled_; }
    void reset() {}

private:
    bool enabled_ = true;
};

}
