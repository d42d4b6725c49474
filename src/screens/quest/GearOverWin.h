#pragma once
#include "ui/windows/SimpleWindow.h"

namespace Pages::Frame::QuestTop::SubPages::GearOverWin {

// The player owns more weapons and gear than she can store. No battle begins then; the way out is the laboratory.
class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    // `onLab` runs before the laboratory opens. Without a parent it opens over the present page.
    static void create(engine::RectTransform* parent = nullptr, std::function<void()> onLab = nullptr);
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(const std::function<void()>& onLab);

    engine::Ref<::UI::UIButtonEx> toLabBtn_, okBtn_;
};

}
