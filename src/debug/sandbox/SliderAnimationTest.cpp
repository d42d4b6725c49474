// A jelly under two sliders: one draws it out, the other one loads it, and let go it wobbles. Stands on the first one.
#include "engine/animation/Animator.h"
#include "engine/widgets/Selectable.h"

class SliderAnimationTest : public engine::Component,
                            public engine::PointerDownHandler,
                            public engine::PointerUpHandler {
public:
    void started() override {
        slider->onChanged.add([this](float) { slide(); });
        slider2->onChanged.add([this](float) { slideCharge(); });
    }
    void slide() {
        anim->play("nobi", 1, slider->value());
        anim->setFloat("value", slider->value());
    }
    void slideCharge() {
        anim->play("charge", 2, slider2->value());
        anim->setFloat("chargeValue", slider2->value());
    }
    void pointerUp(engine::PointerEvent&) override {
        slider->setValue(0);
        anim->setFlag("purupuru", true);
    }
    void pointerDown(engine::PointerEvent&) override { anim->setFlag("purupuru", false); }
    void fields(engine::Fields& f) override {
        f("anim", anim);
        f("slider", slider);
        f("slider2", slider2);
    }

private:
    engine::Ref<engine::Animator> anim;
    engine::Ref<engine::Slider> slider, slider2;
};

COMPONENT(SliderAnimationTest)
