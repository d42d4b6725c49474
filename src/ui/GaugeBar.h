#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Image.h"

namespace UI {

// Shows a share of 0 to 1 by a length.
class GaugeBarBase : public ComponentEx {
public:
    float Value() const { return value_; }
    void setValue(float value);
    virtual void setBarColor(engine::Colour colour) = 0;

protected:
    bool needToRefresh_ = true;
    float value_ = 1;
};

// Its length goes from a least one to the one that the rectangle has at the start; that may be stretched.
class GaugeBar : public GaugeBarBase {
public:
    static GaugeBar* create(engine::RectTransform* parent, engine::Sprite* sprite, float maxWidth, float minWidth,
                            bool dirHori);

    void setBarColor(engine::Colour colour) override;
    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Image* image();

    float minWidth_ = 0;
    bool dirHori_ = true; // else upright
    float maxWidth_ = 0;
    engine::Ref<engine::Image> image_;
    engine::Ref<engine::RectTransform> parent_; // of a stretched one
};

}
