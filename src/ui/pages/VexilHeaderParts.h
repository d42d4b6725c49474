#pragma once
#include "core/ComponentEx.h"

namespace engine {
class CanvasGroup;
}
namespace UI {
class GaugeBarBase;
class UITextEx;
}
namespace UI::NumericText {
class Root;
}

// What stands in the line above all pages. The line itself drives them.
namespace Common::VexilHeader {

// The page's title: a new one slides in from the right while the old one goes to the left. Behind a window it is away.
class TitleBar : public ComponentEx {
public:
    void setup();
    void setTitle(const std::string& title); // of several in a row only the last one is shown
    const std::string& Title() const { return preApplyTtl_; }
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void bringIn();

    std::vector<engine::Ref<::UI::UITextEx>> label_; // two, which take turns
    std::vector<engine::Ref<engine::CanvasGroup>> labelCanvas_;
    engine::Ref<engine::CanvasGroup> bgCG_;
    std::string title_, preApplyTtl_;
    size_t curLblIdx_ = 0;
    float visDelayTCnt_ = 0;
    bool visible_ = false;
};

// What the operators have to say runs along here, for as long as they say it.
class OpeMsgBar : public ComponentEx {
public:
    void setup();
    void update(float dt, bool isHeaderShown); // it stands still where nobody sees it
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<::UI::UITextEx>> label_; // copies, side by side
    engine::Ref<engine::CanvasGroup> rootCG_;
    std::string title_;
    int checkOpeMsgCnt_ = 0;
};

class BatteryView : public ComponentEx {
public:
    void refreshCache(); // asks the device
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void show(int percent, bool isCharging);

    engine::Ref<::UI::NumericText::Root> label_;
    engine::Ref<::UI::GaugeBarBase> gauge_;
    engine::Ref<engine::Object> chargingMark_;
    float refreshTCnt_ = 0;
    int state_ = 0, level_ = 0;
};

}
