#pragma once
#include "core/ComponentEx.h"

namespace Common {

// A row of dots that tells how far something is. After the last one it begins anew.
class ProgressDot : public ComponentEx {
public:
    int Count() const { return activeCount_; }
    void setDotCount(int count);

    void created() override { setDotCount(0); }
    void fields(engine::Fields& f) override { f("dots_", dots_); }

private:
    std::vector<engine::Ref<engine::Object>> dots_;
    int activeCount_ = 0;
};

}
