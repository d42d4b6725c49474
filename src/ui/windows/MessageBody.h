#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
}

namespace Common {

// A message that shows itself near the upper edge and goes again: its animator leads from "Begin" to "Hidden".
class MessageBody : public ComponentEx {
public:
    bool Visible() const { return object()->isActive(); }
    void setup() { object()->setActive(false); }
    void show(const std::string& text);
    void update();                                      // each frame, by its root
    static void setTop(float (*top)()) { top_g = top; } // how high they stand, as whoever is up there tells

    void fields(engine::Fields& f) override;

protected:
    engine::Ref<engine::Animator> mainAnim_;

private:
    engine::Ref<::UI::UITextEx> label_;
    static inline float (*top_g)() = [] { return -100.f; };
};

}
