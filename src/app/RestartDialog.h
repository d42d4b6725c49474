#pragma once
#include "app/DialogPanel.h"
#include <functional>

namespace Restart {

// The dialog of the restarter that waits for pages. Lives on the packaged template "ErrorDialog/RestartDialog".
class Dialog : public DialogPanel {
public:
    Dialog() : DialogPanel({{0, 0, 512, 256}, {206, 114, 100, 60}, 1.05f, 471}) {}

    static engine::Ref<Dialog> make();
    // Once it is pressed, `callback` is asked in every frame until it answers true.
    void show(std::string msg, std::function<bool()> callback);

    void immediateGui() override;
    void appPause(bool paused) override; // coming back counts as a press; it is asked once

private:
    std::function<bool()> callback_;
};

}
