// Leads to the page of an app in the system's store.
#include "app/AppInfo.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

class OpenStoreTest : public ComponentEx {
public:
    void immediateGui() override {
        using engine::Gui, engine::Rect;
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        appId_ = Gui::textField(Rect{140, 4, 512, 400}, appId_);
        Gui::beginArea({4, 4, 128, 400});
        if (Gui::button("ストアへ誘導", {Gui::minHeight(48)})) AppInfo::openStoreApp(appId_);
        Gui::endArea();
    }

private:
    std::string appId_ = "com.example.another";
};

}

COMPONENT(Sandbox::OpenStoreTest)
