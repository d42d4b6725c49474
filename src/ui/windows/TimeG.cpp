/*
 * Compares the start and end times of offers with the server's clock and words what is left.
 * ExpireLabelUpdater puts the text of getRemDuraStr on a label and renews it as frame times add
 * up; an empty text hides the root.
 */
#include "ui/windows/TimeG.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/time/ServerClock.h"
#include "core/time/TimerStatics.h"
#include "engine/Object.h"
#include "engine/widgets/Text.h"
#include "ui/text/DayCounter.h"
#include "ui/windows/SimpleDialog.h"

namespace Common::TimeG {

bool ExpireChecker::isExpire(std::optional<int64_t> expireAt) {
    // An end of 0 or none stops the test before *expireAt is read.
    return expireAt.value_or(0) != 0 && Timer::ServerClock::CurrentUTS() > *expireAt;
}

std::string ExpireChecker::getRemDuraStr(int64_t expireAt) {
    constexpr int64_t Year = 365 * 24 * 60 * 60;
    if (expireAt == 0) return "";
    const int64_t remaining = expireAt - Timer::ServerClock::CurrentUTS();
    // Exactly 31,536,000 seconds still gets a text; one more gives none.
    if (remaining > Year) return "";
    // At 0 this already says ended, while isExpire turns true one second later.
    if (remaining <= 0) return Configs::getMessageStr("SYSTEM_MSG_EXPIRE_ENDED");
    if (remaining < 60) return Configs::getMessageStr("SYSTEM_MSG_EXPIRE_LITTLE");
    using Sub::DayCounter;
    return base::format(Configs::getMessageStr("SYSTEM_MSG_EXPIRE_FORMAT"),
                        DayCounter::convert(remaining, DayCounter::Digit::Minute, DayCounter::WordsMode::Always1Word));
}

void ExpireChecker::openEndedDiag(std::function<void()> action, engine::RectTransform* parent) {
    Sub::UI::SimpleWindow::SimpleDialog::tell({Configs::getMessageStr("SYSTEM_MSG_EXPIRE_ENDED_DIAG"), "", parent},
                                              std::move(action));
}

void ExpireLabelUpdater::setup(engine::Object* root, engine::Text* label, int64_t expireAt) {
    Root = root;
    Label = label;
    ExpireAt = expireAt;
    refresh();
}

void ExpireLabelUpdater::refresh() {
    if (!Label) return;
    // Counts down by dt, so with dt in seconds the text is renewed about every ten.
    tCnt_ = 10;
    const std::string text = ExpireChecker::getRemDuraStr(ExpireAt);
    Root->setActive(!text.empty());
    Label->setText(text);
}

void ExpireLabelUpdater::update(float dt) {
    tCnt_ -= dt;
    if (tCnt_ < 0) refresh();
}

bool StartChecker::isStart(const std::string& startAt) {
    // The moment of the start itself counts as started.
    return startAt.empty() || Timer::Statics::jpTimeStr2JPTime(startAt) <= Timer::ServerClock::CurrentLocal();
}

}
