#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "ui/covers/FaderBase.h"

namespace UI {
class UITextEx;
}

// The line below the pages. Texts slide in from the left and out to the left.
class InstallMessageText : public ComponentEx {
public:
    void show(const std::string& text, bool immediate);
    void setVisible(bool visible, bool immediate) { fader_->setVisible(visible, immediate); }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void place(float shift, float alpha);

    float fadeInShiftLength_ = 10, fadeOutShiftLength_ = -10;
    engine::Ref<UI::UITextEx> text_;
    std::unique_ptr<Sub::UI::FaderBase> fader_;
    engine::Vector2 defPos_;
    engine::Colour defCol_{1, 1, 1, 1};
    std::string nextStr_;
};
