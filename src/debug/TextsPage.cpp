#include "debug/TextsPage.h"
#include "core/time/ServerClock.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/CountdownTimer.h"
#include "ui/text/StoryTextPlayer.h"
#include "ui/text/UITextEx.h"

namespace Debug {

COMPONENT(TextsPage)

void TextsPage::fields(engine::Fields& f) {
    f("report_", report_);
    f("number_", number_);
    f("timers_", timers_);
    f("timer_", timer_);
    f("message_", message_);
    f("count_", count_);
    f("goOn_", goOn_);
    f("all_", all_);
}

void TextsPage::started() {
    Timer::ServerClock::update(1'700'000'000);
    timers_->setActive(true);
    for (const auto& timer : timer_) timer->setTotalSeconds(25 * 60 * 60 + 59);
    count_->onClick.add([this] { number_->setTargetValue(1000); });
    goOn_->onClick.add([this] { message_->IsPaused(false); });
    all_->onClick.add([this] { message_->flushUIText(); });
    message_->Text("<ruby><rb>夜明</rb><rt>よあ</rt></ruby>けの<color=#ffc040ff>光</color>が、\n"
                   "<ruby><rb>海</rb><rt>うみ</rt></ruby>と<ruby><rb>街</rb><rt>まち</rt></ruby>を\r"
                   "<color=#60c0ffff>青く</color>そめていく。\n");
}

void TextsPage::eachUpdate() {
    const char* state = message_->IsFlushed() ? "complete" : message_->IsPaused() ? "waits" : "writes";
    report_->setText(std::to_string(number_->CurrentValue().value_or(-1)) + " / " + state);
}

}
