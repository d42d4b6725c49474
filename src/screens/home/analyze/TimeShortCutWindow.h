#pragma once
#include "base/Hash.h"
#include "ui/windows/SimpleWindow.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UITextEx;
}

// What it costs to have analyses ready at once.
namespace Pages::Frame::HomeTop::AnalyzeWin::TimeShortCutWindow {

class Body : public Sub::UI::SimpleWindow::BodyBase {
public:
    using Answer = std::function<void(int cost, bool isGem)>;
    using Times = std::vector<int64_t>; // when each dealer is ready; 0: it has nothing to do

    static void create(int64_t remain, int64_t ticketAmount, Answer answer) {
        create(Times{remain}, ticketAmount, std::move(answer));
    }
    static void create(Times remainBulk, int64_t ticketAmount, Answer answer);
    // Each dealer is priced alone. A unit of no minutes can't be paid.
    static int cost(const Times& remainBulk, int64_t now, int minutesPerUnit);
    static int totalMinutes(const Times& remainBulk, int64_t now);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    using BodyBase::setup;
    void setup(Times remainBulk, int64_t ticketAmount, const Answer& answer);
    void payWithGems(const Answer& answer);
    int calcGemCost() const;
    int calcTicketCost() const;

    engine::Ref<::UI::UITextEx> remain_;
    engine::Ref<::UI::UIButtonEx> closeBtn_, submitBtn_, ticketBtn_;
    engine::Ref<Common::ResourceIcon::Handler> ticketIcon_;
    Times remainBulk_;
    int64_t ticketAmount_ = 0;
};

}
