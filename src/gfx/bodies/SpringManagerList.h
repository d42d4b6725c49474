#pragma once
#include "core/ComponentEx.h"

namespace PhysBone {
class Body;
}

namespace SimpleSpring {

class Manager;

// All springs of a character: hair and cloth that swing.
class SpringManagerList : public ComponentEx {
public:
    void setupManagers(); // once she is complete
    void SetEmable(bool active);
    bool EnabledManager() const { return enabled_; }
    void reset();

    void fields(engine::Fields& f) override;

private:
    template <class Call>
    void each(const Call& call);

    std::vector<engine::Ref<PhysBone::Body>> managers_;
    std::vector<engine::Ref<Manager>> oldManagers_; // none: those below
    bool enabled_ = true;
};

}
