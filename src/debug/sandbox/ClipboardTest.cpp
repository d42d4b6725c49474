// Texts to the system's clipboard and back.
#include "app/AppInfo.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

using engine::Gui, engine::Rect;

class ClipboardTest : public ComponentEx {
public:
    void immediateGui() override {
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        msg_ = Gui::textField(Rect{140, 4, 512, 400}, msg_);
        Gui::beginArea({4, 4, 128, 400});
        const engine::GuiOptions high{Gui::minHeight(48)};
        if (Gui::button("消去", high)) msg_.clear();
        if (Gui::button("コピー", high)) AppInfo::Clipboard(msg_);
        if (Gui::button("ペースト", high)) msg_ = AppInfo::Clipboard();
        Gui::endArea();
    }

private:
    std::string msg_;
};

}

COMPONENT(Sandbox::ClipboardTest)
