#pragma once
#include "core/ComponentEx.h"

namespace Pages {

// Shows what fills the sides of a wide screen.
class OnWideScreens : public ComponentEx {
public:
    static bool isWide(); // enough for something beside a page
    void enabled() override { eachLateUpdate(); }
    void eachLateUpdate() override; // once places have come and gone
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> shown_, calm_; // the second ones on calm pages, where there are any
    bool givesWay_ = false;                                 // to who is in the picture of the place
};

// On a page beside which nobody cheers.
class CalmPage : public ComponentEx {
public:
    static bool isThere() { return calmPages_g > 0; }
    void enabled() override { ++calmPages_g; }
    void disabled() override { --calmPages_g; }

private:
    static inline int calmPages_g = 0;
};

}
