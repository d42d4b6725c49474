#pragma once
#include "screens/festa/Body.h"

namespace UI::NumericText {
class Root;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

class RewardPop;

namespace Bodies::Normal {

// A festa of points: with enough of them comes the next reward, by itself.
class Root : public Base {
public:
    void begin() override { refreshPtAndRwdView(); }
    void fields(engine::Fields& f) override;

protected:
    engine::Stream<engine::Unit> setup(const Place& place) override;

private:
    void refreshPtAndRwdView();
    void refreshPtDt(std::optional<int64_t> nextPt, std::optional<int64_t> nextDate);
    static engine::Routine receive(engine::Ref<Root> self);

    engine::Ref<::UI::NumericText::Root> totalPtLbl_, nextPtLbl_;
    engine::Ref<engine::Object> nextPtRoot_, nextDtRoot_; // one of them is shown
    engine::Ref<::UI::UITextEx> nextDtLbl_;
    engine::Ref<RewardPop> rwdPop_;
    std::vector<engine::Ref<::UI::UIButtonEx>> gachaBtn_;
};

}

}
