#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace UI {
class UITextEx;
}

namespace Scenario {

// On a picture behind a text: makes it as large as the text needs.
class TextBgFitter : public ComponentEx {
public:
    void fit();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UITextEx> uiText_;
    engine::Vector2 pivot_;              // how much of the room to spare lies left of the text, and above
    engine::Vector2 margin_, minMargin_; // around the text; the smallest size
    bool fitX_ = true, fitY_ = true;
};

}
