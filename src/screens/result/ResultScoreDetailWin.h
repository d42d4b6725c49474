#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Pages::Frame::StageResult::SubPages {

class Score;

namespace Multi {

// What the player's own points consist of.
class ResultScoreDetailWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Action = std::function<void()>;
    static Sub::UI::SimpleWindow::SimpleWindow* create(Action closeCallback);
    using BodyBase::setup;
    void setup(const Action& closeCallback);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Score> score_;
    engine::Ref<::UI::UIButtonEx> closeBtn_;
};

}

}
