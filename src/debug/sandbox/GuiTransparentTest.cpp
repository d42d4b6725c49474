// The dialog of fatal errors, without a still picture behind it.
#include "app/GameRestarterDialog.h"

namespace Sandbox {

class GuiTransparentTest : public engine::Component {
public:
    void started() override {
        dialog_->show("hoge", nullptr, [] {});
    }
    void fields(engine::Fields& f) override { f("dialog_", dialog_); }

private:
    engine::Ref<GameRestarterDialog> dialog_;
};

}

COMPONENT(Sandbox::GuiTransparentTest)
