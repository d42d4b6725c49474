#pragma once
#include "boot/ResourcesSimpleDialog.h"

namespace Sub::UI::SimpleWindow {

// The message box of the game. Until it has one of its own, it shows the title's.
class SimpleDialog {
public:
    using Callback = Title::ResourcesSimpleDialog::Callback; // true closes the dialog

    static void createOk(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                         Callback okBtnCallback, Callback backButtonCallback) {
        Title::ResourcesSimpleDialog::createOk(parent, title.empty() ? std::nullopt : std::optional(title), desc, true,
                                               std::move(okBtnCallback), std::move(backButtonCallback));
    }
    static void createYesNo(engine::RectTransform* parent, const std::string& title, const std::string& desc,
                            Callback yesBtnCallback, Callback noBtnCallback, Callback backButtonCallback) {
        Title::ResourcesSimpleDialog::createYesNo(parent, title.empty() ? std::nullopt : std::optional(title), desc,
                                                  true, std::move(yesBtnCallback), std::move(noBtnCallback),
                                                  std::move(backButtonCallback));
    }
};

}
