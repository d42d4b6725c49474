// A background that is as large as the text before it wants to be.
#include "core/ComponentEx.h"
#include "engine/widgets/Image.h"
#include "ui/text/UITextEx.h"

namespace Sandbox {

class CalcPreferredTextRectTest : public ComponentEx {
public:
    void eachUpdate() override {
        UI::RectTransTransformer::setRectSize(*bg_->object()->rect(), text_->calcPreferredSize());
    }
    void fields(engine::Fields& f) override {
        f("bg_", bg_);
        f("text_", text_);
    }

private:
    engine::Ref<engine::Image> bg_;
    engine::Ref<UI::UITextEx> text_;
};

}

COMPONENT(Sandbox::CalcPreferredTextRectTest)
