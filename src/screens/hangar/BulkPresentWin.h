#pragma once
#include "base/Hash.h"
#include "ui/controls/StepCount.h"
#include "ui/windows/SimpleWindow.h"

namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}

// How many presents of a kind a character gets at once, and how much she makes of them.
namespace Pages::Frame::Hanger::BulkPresentWin {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Callback = std::function<void(int count)>;
    static void create(base::Hash uid, int64_t max, base::Hash cbaseId, Callback callback);
    static int effectOf(base::Hash uid, base::Hash cbaseId); // of one piece

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(base::Hash uid, int64_t max, base::Hash cbaseId, const Callback& callback);

    engine::Ref<::UI::UITextEx> desc_;
    Common::UI::StepCount count_;
    engine::Ref<::UI::NumericText::Root> presentNum_, effectNum_, haveNum_;
    engine::Ref<::UI::UIButtonEx> cancelBtn_, submitBtn_;
    int effect_ = 0;
};

}
