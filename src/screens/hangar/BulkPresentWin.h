#pragma once
#include "base/Hash.h"
#include "ui/SimpleWindow.h"

namespace Common::UI {
class CountUpButton;
}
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

    void stepUp() { step_ = std::min(maxStep_, step_ + accel_); }
    void stepDown() { step_ = std::max(1, step_ - accel_); }
    void submit(int x, const Callback& callback);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Accel {
        float time = 0; // seconds of holding
        int value = 1;
        void fields(engine::Fields& f);
    };
    using BodyBase::setup;
    void setup(base::Hash uid, int64_t max, base::Hash cbaseId, const Callback& callback);

    engine::Ref<::UI::UITextEx> desc_;
    engine::Ref<Common::UI::CountUpButton> dBtn_, uBtn_;
    engine::Ref<::UI::NumericText::Root> presentNum_, effectNum_, haveNum_;
    engine::Ref<::UI::UIButtonEx> cancelBtn_, submitBtn_;
    std::vector<Accel> acceleration_;
    int step_ = 1, maxStep_ = 1, effect_ = 0, accel_ = 1;
    float accelTime_ = 0;
};

}
