// Posts a number to the event bus; who hears it writes it to the log.
#include "core/EventBus.h"
#include "base/Log.h"
#include "core/ComponentEx.h"
#include "core/DefaultGUI.h"
#include "engine/Random.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

class EventBusTest : public ComponentEx {
public:
    struct Hoge {
        using Handles = EventBus::Events<int>;
        void on(const int& value) { recv(value); }
        void recv(int value) { base::log("aaaaaaaaaaaaaaaaa:" + std::to_string(value)); }
    };

    void created() override { bus_.register_(&hoge_); }
    void destroyed() override { bus_.unregister(&hoge_); }

    void immediateGui() override {
        using engine::Gui;
        Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
        Gui::beginArea({32, 32, 512, 512});
        if (Gui::button("call", {Gui::minHeight(48)})) {
            const int value = engine::Random::range(0, 65535);
            bus_.post(&value);
        }
        Gui::endArea();
    }

private:
    EventBus bus_;
    Hoge hoge_;
};

}

COMPONENT(Sandbox::EventBusTest)
