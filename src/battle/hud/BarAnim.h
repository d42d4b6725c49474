#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"

namespace UI {
class UIImageEx;
}

namespace BattleUI {

// A share as a filled image, whose colour goes from one to another with it.
class BarAnimBase : public ComponentEx {
public:
    engine::Colour Col0() const { return col0_; }
    void Col0(engine::Colour colour) { col0_ = colour; }
    engine::Colour Col1() const { return col1_; }
    void Col1(engine::Colour colour) { col1_ = colour; }
    float Ratio() const { return ratio_; }
    void setRatio(float ratio);
    void setColor(engine::Colour colour); // until the share changes

    virtual void setup();
    virtual engine::Colour getColor(float ratio) const;
    virtual void reflesh();

    void created() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Colour col0_ = engine::Colour::white(), col1_ = engine::Colour::white();
    engine::Ref<UI::UIImageEx> img_;
    float ratio_ = 0;
    bool isInitialized_ = false;
};

// A curve tells how the colours mix.
class BarAnim : public BarAnimBase {
public:
    const engine::Curve& Curve() const { return curve_; }
    engine::Colour getColor(float ratio) const override;
    void fields(engine::Fields& f) override;

private:
    engine::Curve curve_;
};

// One colour below a share, another one from there on.
class BarAnimStage : public BarAnimBase {
public:
    float SepRatio() const { return sepRatio_; }
    void setSepRatio(float ratio) { sepRatio_ = ratio; } // shows with the next change
    engine::Colour getColor(float ratio) const override;
    void fields(engine::Fields& f) override;

private:
    float sepRatio_ = 0.3f;
};

// It also becomes shorter.
class BarAnimSize : public BarAnimStage {
public:
    float Width() const { return width_; }
    void Width(float width) { width_ = width; }
    void reflesh() override;
    void fields(engine::Fields& f) override;

private:
    float width_ = 0;
};

}
