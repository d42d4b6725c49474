/*
 * Adapts an engine scrollbar to the interface the lists use, passing values through to the
 * Scrollbar it refers to and deriving the handle object from it.
 */
#pragma once
#include "ui/lists/FastScrollHolder.h"

namespace engine {
class Scrollbar;
}

namespace Sub::UI::FastScrollHolder {

// The widget that everybody knows.
class ScrollbarDefault : public ScrollbarBase {
public:
    float Value() const override;
    engine::Object* Handle() const override;
    float HandleSize() const override;
    void setValue(float value) override;
    void setHandleSize(float size) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Scrollbar> scrollbar_;
};

}
