#include "boot/InstallMessageText.h"
#include "core/time/TimerStatics.h"
#include "ui/text/UITextEx.h"

COMPONENT(InstallMessageText)

void InstallMessageText::fields(engine::Fields& f) {
    f("fadeInShiftLength_", fadeInShiftLength_);
    f("fadeOutShiftLength_", fadeOutShiftLength_);
}

void InstallMessageText::created() {
    text_ = get<UI::UITextEx>();
    defPos_ = rectTransform()->anchoredPosition();
    defCol_ = text_->colour();
    text_->setAlpha(0);
    auto enable = [this](bool isEnable) {
        rectTransform()->setAnchoredPosition(isEnable ? defPos_ : engine::Vector2(10000, 1000000));
    };
    auto fadeOut = [this](float rate, bool) { place(fadeOutShiftLength_ * rate, 1 - rate); };
    auto fadeIn = [this](float rate, bool) { place((rate - 1) * fadeInShiftLength_, rate); };
    auto changed = [this] {
        text_->setText(nextStr_);
        rectTransform()->setAnchoredPosition(defPos_);
    };
    auto startIdle = [this] { place(0, 1); };
    fader_ = std::make_unique<Sub::UI::FaderBase>(enable, fadeOut, fadeIn, changed, startIdle);
}

void InstallMessageText::place(float shift, float alpha) {
    rectTransform()->setAnchoredPosition({defPos_.x + shift, defPos_.y});
    text_->setAlpha(defCol_.a * alpha);
}

void InstallMessageText::show(const std::string& text, bool immediate) {
    nextStr_ = text;
    fader_->change(immediate);
}

void InstallMessageText::eachUpdate() { fader_->update(Timer::Statics::fixedDeltaT(2, false)); }
