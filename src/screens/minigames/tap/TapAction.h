#pragma once
#include "screens/minigames/MiniGame.h"

class ScrArg;
namespace UI {
class GaugeBar;
class UIButtonEx;
class UIGraphicHiddenCollider;
}
namespace UI::NumericText {
class Root;
}
namespace engine {
class CanvasGroup;
class Routine;
}

// Games that are played with single taps.
namespace Scenario::MiniGame::TapAction {

class BodyBase : public Base {
public:
    virtual std::string BinderPrefix() const = 0; // of the names of its functions
    virtual void setEnableInput(bool enabled);
    void started() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Ref<::UI::UIButtonEx> btn_;
    engine::Ref<::UI::UIGraphicHiddenCollider> collider_;
    bool isTapped_ = false; // since a play began
};

// A gauge fills and begins anew until it is stopped.
namespace KineticVision {

class Body : public BodyBase {
public:
    void setup(ScenarioPlayer* player) override;
    std::string BindName() const override { return "MiniGame_TapAction_KineticVision"; }
    std::string BinderPrefix() const override { return "kineticVision_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void fields(engine::Fields& f) override;

private:
    void reset();
    engine::Routine play(float period); // seconds from empty to full
    engine::Ref<engine::CanvasGroup> uiCG_;
    engine::Ref<::UI::GaugeBar> gauge_;
};

}

// A flag goes up, and whoever taps then wins. Anything else is no reason to tap.
namespace Momentary {

class Body : public BodyBase {
public:
    enum class Result { Play, Win, Lose, Draw };

    void setup(ScenarioPlayer* player) override;
    std::string BindName() const override { return "MiniGame_TapAction_Momentary"; }
    std::string BinderPrefix() const override { return "momentary_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void fields(engine::Fields& f) override;

private:
    void reset();
    engine::Routine play(int wholeMs, int flagMs, bool isFlag);
    void flagup(bool isFlag);
    const ScrArg* result(const std::string& target) const;

    engine::Ref<engine::Object> flag_;
    std::vector<engine::Ref<engine::Object>> fakeList_;
    engine::Ref<::UI::NumericText::Root> timer_;
    Result result_ = Result::Play;
    int64_t lasted_ = 0; // ms, of the last attempt
};

}

// Its functions do nothing.
namespace BiologicalClock {

class Body : public BodyBase {
public:
    std::string BindName() const override { return "MiniGame_TapAction_BiologicalClock"; }
    std::string BinderPrefix() const override { return "biologicalClock_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
};

}

}
