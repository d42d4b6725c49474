#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include "scenario/view/ProgressIcon.h"

namespace Scenario {

// One style of a message window's balloon, with tails to all sides.
class SelifBalloon : public ComponentEx, public NextIcons {
public:
    static constexpr size_t MostTails = 8;

    base::Hash NameHash() const { return base::hashName(name_); }
    engine::Vector2 Margin() const { return margin_; }       // around the text
    engine::Vector2 MinMargin() const { return minMargin_; } // the smallest balloon

    void setup(int tailMask);
    void setTail(int mask); // a bit for each
    void reset();           // hides all
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> obj_;
    std::string name_;
    engine::Vector2 margin_, minMargin_;
    std::vector<engine::Ref<engine::Object>> tail_;
};

}
