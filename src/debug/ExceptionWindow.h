#pragma once
#include "engine/Component.h"
#include "engine/Subscription.h"
#include "engine/widgets/Gui.h"

namespace base {
struct LogLine;
}

namespace Sub {

// Shows the first exception that reaches the log, over the game, for good.
class ExceptionWindow : public engine::Component {
public:
    void handleLog(const base::LogLine& line);

    void enabled() override;
    void disabled() override { lines_ = nullptr; }
    void immediateGui() override;

private:
    std::string text_; // empty: none yet
    engine::Vector2 scrollViewVector_;
    float scrollViewHeight_ = 0;
    engine::Serial lines_;
};

}
