#pragma once
#include "core/ComponentEx.h"

namespace Pages {

// Shows what has room only where the screen is much wider than a page's column.
class OnWideScreens : public ComponentEx {
public:
    void enabled() override { eachUpdate(); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> shown_;
};

}
