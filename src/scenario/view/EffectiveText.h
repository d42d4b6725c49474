#pragma once
#include "core/ComponentEx.h"
#include "engine/Routine.h"

namespace UI {
class StoryTextPlayer;
class UITextEx;
}
namespace engine {
class TextAnimator;
}

namespace Scenario {

// Writes a line into a message window, page by page: "\!" begins a new one, "\@" ends what is shown at once, and only a
// line with one of them is shown at all. A tap shows the whole page.
class EffectiveText : public ComponentEx {
public:
    using KeyWait = std::function<engine::Routine()>; // until the reader has seen a page
    using Test = std::function<bool()>;

    void setup(UI::StoryTextPlayer* text, engine::TextAnimator* animator, KeyWait keyWait, Test isClick);
    engine::Routine playCoroutine(std::string message, bool isWait); // stepped once a frame by who shows the line
    static bool convMsg(std::string& message); // its marks into characters. False: there is nothing to show

    bool IsFlushed() const { return isFinished_; } // the line has ended
    virtual bool IsRendererable() const;
    virtual void clearText();
    void setAutoTextClear(bool flag) { isAutoTextClear_ = flag; }
    const std::string& DecideSeId() const { return seId_; }
    void DecideSeId(std::string id) { seId_ = std::move(id); }
    void playClickSe() const;

protected:
    virtual bool hasText() const;
    virtual void begin();                            // a line: empties the text
    virtual engine::Routine write(std::string page); // until all of it stands there
    virtual void flush();
    void bind(engine::TextAnimator* animator, KeyWait keyWait, Test isClick);

    engine::Ref<engine::TextAnimator> animator_;

private:
    engine::Routine animate();

    engine::Ref<UI::StoryTextPlayer> text_;
    bool isFinished_ = true, isAutoTextClear_ = false;
    KeyWait keyWaitCallback_;
    Test isClickCheck_;
    std::string seId_;
};

// For windows with a plain text, which tells them how large it will be.
class EffectiveTextEx : public EffectiveText {
public:
    using OnWriting = std::function<void(const std::string& text)>;

    void setup(UI::UITextEx* text, engine::TextAnimator* animator, KeyWait keyWait, Test isClick, OnWriting onWriting);
    static std::string removeLastCR(const std::string& text); // one without a break at its end gives nothing

    bool IsRendererable() const override;
    void clearText() override;

protected:
    bool hasText() const override { return bool(textEx_); }
    void begin() override;
    engine::Routine write(std::string page) override;
    void flush() override {}

private:
    engine::Ref<UI::UITextEx> textEx_;
    OnWriting onWriting_;
};

}
