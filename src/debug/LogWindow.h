#pragma once
#include "engine/Component.h"
#include "engine/Subscription.h"
#include "engine/widgets/Gui.h"
#include <deque>

namespace base {
struct LogLine;
}

namespace Diagnostics {

// A window over the game with the last errors of the log. It can be dragged, and the next one opens where it was left.
class LogWindow : public engine::Component {
public:
    void print(const std::string& text);
    const std::string& Message() const { return logMessage_; } // the lines that it keeps

    bool showWindow = false;
    engine::Rect windowRect{16, 16, 400, 400};
    std::shared_ptr<engine::GuiSkin> skin; // none: the usual one
    float fontSize = 10;
    engine::Vector2 scrollPosition;
    std::string titleName = "Log", skinName = "scrollview";

    void created() override;
    void started() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    void handleLog(const base::LogLine& line);
    void onDraw(int id);

    static engine::Vector2 lastPosition_g;
    std::deque<std::string> messageQueue_;
    size_t logRotateSize_ = 16;
    std::string logMessage_;
    engine::Serial lines_;
};

}
