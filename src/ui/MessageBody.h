#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}
namespace UI {
class UITextEx;
}

namespace Common {

// A message that shows itself and goes again: its animator leads from "Begin" to "Hidden".
class MessageBody : public ComponentEx {
public:
    bool Visible() const { return object()->isActive(); }
    void setup() { object()->setActive(false); }
    void show(const std::string& text);
    void update(); // each frame, by its root

    void fields(engine::Fields& f) override;

protected:
    engine::Ref<engine::Animator> mainAnim_;

private:
    engine::Ref<::UI::UITextEx> label_;
};

}
