#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UIImageEx;
}
namespace UI::NumericText {
class Root;
}

// The time that is left on the server's clock. Times are seconds since 1970.
namespace Sub::UI::CountdownTimer {

class Base : public ComponentEx {
public:
    bool Power() const { return power_; } // off: the display stands, and changes only when it is told to
    void setPower(bool power, bool isImmediate = false);
    int64_t TargetUTS();
    int64_t TotalSeconds(); // never below 0
    void setTargetUTS(int64_t uts, bool isImmediate = false);
    void setTotalSeconds(int64_t seconds, bool isImmediate = false);

    void created() override;
    void eachUpdate() override;

protected:
    virtual void refresh(bool isImmediate) = 0;

private:
    void trySetup();
    bool power_ = true, isInitialized_ = false;
    int64_t tgtUTS_ = 0;
};

// Days, hours, minutes and seconds, whichever there are, with marks between them that blink. The largest unit shows all
// that is left.
class Simple : public Base {
public:
    static constexpr float SEP_ANIM_TIME_LENGTH = 2, SEP_ANIM_MID_TIME_RATE = 0.2f, SEP_ANIM_MIN_ALPHA = 0.1f;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    void refresh(bool isImmediate) override;

private:
    engine::Ref<::UI::NumericText::Root> dayNT_, hoursNT_, minNT_, secNT_;
    std::vector<engine::Ref<::UI::UIImageEx>> separators_;
    double timeCount_ = 0;
};

// Beside a timer: lets it run to a new end instead of jumping there.
class CountUpFx : public ComponentEx {
public:
    Base* CountdownTimer();
    int64_t TargetUTS();
    int64_t TargetTotalSeconds();
    void setTargetUTS(int64_t uts);
    void setTargetTotalSeconds(int64_t seconds);
    void reset(bool isImmediate);

    void created() override { trySetup(); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void trySetup();
    float timeLength_ = 0.4f, minSpeed_ = 200;
    engine::Ref<Base> timer_;
    int64_t targetTUTS_ = 0, currentTUTS_ = 0, beginUTS_ = 0;
    float animLeftTime_ = 0;
    bool isInitialized_ = false;
};

}
