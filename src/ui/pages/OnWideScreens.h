#pragma once
#include "core/ComponentEx.h"

namespace Pages {

// Shows what fills the sides of a wide screen.
class OnWideScreens : public ComponentEx {
public:
    static bool isWide(); // enough for something beside a page
    void enabled() override { eachUpdate(); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> shown_;
};

}
