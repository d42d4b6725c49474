#pragma once
#include "boot/ResourcesSimpleWindow.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}

// Lets the player choose how much to download.
class InstallSelectDialog : public Title::ResourcesSimpleWindow::BodyBase {
public:
    using Callback = std::function<void(int choice)>; // 0 to 2, from the least to all; -1: closed without a choice
    using Sizes = std::vector<int64_t>;               // bytes of the three

    // Gives what closes it without an answer.
    static std::function<void()> create(engine::RectTransform* parent, const Sizes& sizes, Callback callback);

    using BodyBase::setup;
    void setup(engine::RectTransform* parent, const Callback& callback, const Sizes& sizes);
    static double toRoundUp(double value, int digits); // away from zero, to so many decimals
    static std::string getSizeText(int64_t bytes);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UIButtonEx> minBtn_, middleBtn_, maxBtn_, closeBtn_;
    engine::Ref<UI::UITextEx> minText_, middleText_, maxText_;
};
