// Asks whether the device's game services can be used.
#include "core/ComponentEx.h"
#include "engine/widgets/Gui.h"
#include "platform/GooglePlayServiceChecker.h"

namespace Sandbox {

using engine::Gui, engine::Rect;

class GooglePlayTest : public ComponentEx {
public:
    void started() override {
        // Stands in the label until the first check.
        str_ = "未チェック";
        style_.fontSize = 25;
    }
    void immediateGui() override {
        Gui::label(Rect{10, 10, 200, 50}, str_, &style_);
        if (Gui::button(Rect{100, 100, 200, 200}, "ServiceCheck")) action();
    }
    // Runs from the button and from the operation that fields() registers. The result of the check
    // becomes text, which replaces the one in the label; as the label is drawn before the button,
    // it shows at the next immediateGui().
    void action() {
        using Checker = Hvc::GooglePlayServiceChecker;
        str_ = Checker::getErrorDetail(Checker::checkDetail());
    }
    void fields(engine::Fields& f) override { f.operation<&GooglePlayTest::action>("action", this); }

private:
    std::string str_;
    engine::GuiStyle style_;
};

}

COMPONENT(Sandbox::GooglePlayTest)
