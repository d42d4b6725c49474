#include "ui/lists/ScrollbarDefault.h"
#include "engine/Transform.h"
#include "engine/widgets/Graphic.h"
#include "engine/widgets/Selectable.h"

namespace Sub::UI::FastScrollHolder {

COMPONENT(ScrollbarDefault)

void ScrollbarDefault::fields(engine::Fields& f) { f("scrollbar_", scrollbar_); }

float ScrollbarDefault::Value() const { return scrollbar_->value(); }
float ScrollbarDefault::HandleSize() const { return scrollbar_->size(); }
void ScrollbarDefault::setValue(float value) { scrollbar_->setValue(value); }
void ScrollbarDefault::setHandleSize(float size) {
    constexpr float Least = 0.06f; // so that it can be seen beside thousands of entries
    scrollbar_->setSize(std::max(size, Least));
    if (auto* rail = object()->get<engine::Graphic>())
        rail->setEnabled(size < 1); // a list that needn't scroll has none
    transform()->setLast();         // before rows that are as wide as their list
}
engine::Object* ScrollbarDefault::Handle() const {
    return scrollbar_->handleRect() ? scrollbar_->handleRect()->object() : nullptr;
}

}
