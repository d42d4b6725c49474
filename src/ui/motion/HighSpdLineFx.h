#pragma once
#include "ui/UIImageEx.h"

namespace Sub::Fx {

// Lines that sweep across their parent from left to right, to show speed.
class HighSpdLineFx : public engine::Component {
public:
    float visRate = 1;   // between 0 and 1 they appear one after another
    float lineSpeed = 9; // ways across in a second

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Line {
        engine::Ref<::UI::UIImageEx> img;
        bool isActive = false;
        float t = 0; // how far it is
    };
    void update(Line& line, float step, float alpha) const;
    void restart(Line& line) const;

    engine::Ref<::UI::UIImageEx> linePoolSeed_; // also the last line
    int lineCount_ = 9, fadeIndexLen_ = 5;
    engine::Vector2 minLineSize_{30, 60};    // thickness, from and to
    engine::Vector2 maxLineSize_{800, 1600}; // length, from and to
    engine::Vector2 lineWidthJitterRange_{0.6f, 1.3f};
    std::vector<Line> lines_;
};

}
