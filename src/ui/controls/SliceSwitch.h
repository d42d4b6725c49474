#pragma once
#include "core/ComponentEx.h"
#include "engine/drawing/Texture.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace UI {
class UIGraphicPointerInsideChecker;
class UIImageEx;
class UITextEx;
}
namespace engine {
class CanvasGroup;
}

// A small switch for one of several options. While it is pressed all of them fan out over it, and the one on which the
// finger is lifted counts.
namespace Sub::UI::SliceSwitch {

class Base;

struct ElemInfo { // the parts of a slot
    engine::Ref<engine::CanvasGroup> canvasGroup;
    engine::Ref<::UI::UIGraphicPointerInsideChecker> singlePIC;
    engine::Ref<::UI::UITextEx> label;
    engine::Ref<::UI::UIImageEx> bg;
    void fields(engine::Fields& f);
};

class Elem : public ComponentEx {
public:
    // How the slots stand now: one of them is larger, and pushes the others aside.
    struct Look {
        int special = -1; // none
        float scale = 1, alpha = 1;
        float halfLife = 0; // 0: at once
    };
    void setup(Base* parent, int index, const std::string& label);
    void refreshTrans(const Look& look, float dt);
    void copyPos(const Elem& from); // with its text
    void fields(engine::Fields& f) override;
    ElemInfo info;

private:
    engine::Ref<Base> parent_;
    int index_ = 0;
    engine::Vector2 pos_{0.5f, 0.5f}, sd_; // its anchor in the switch, and its size
    float alpha_ = 0;
};

class Base : public ComponentEx {
public:
    static constexpr float HL_IN = 0.02f, HL_OUT = 0.04f, CENTER_SCALE_RATE = 1.2f, SELECT_SCALE_RATE = 1.5f;
    std::function<void()> onChanged; // by the player

    int CurrentIndex() const { return curRawIndex_ >= middle() ? curRawIndex_ - 1 : curRawIndex_; }
    void setCurrentIndex(int index);
    engine::Rect ThisRect() const { return thisRect_; }
    int Parts() const { return 2 * middle() + 1; } // into which the width is divided

    void eachUpdate() override;
    void parentChanged() override;
    void fields(engine::Fields& f) override;

protected:
    void setupCore(const std::vector<std::string>& labels, int currentIndex); // once

private:
    // One slot more than there are options: the middle one shows the chosen option.
    int middle() const { return int(elems_.size()) / 2; }
    int rawOf(int index) const { return index >= middle() ? index + 1 : index; }
    void mark(int rawIndex, bool isSelected);
    int touchedSlot(engine::Vector2 screen) const;
    void place(bool isImmediate, float dt);
    void open();
    void close(int rawIndex, engine::Vector2 screen);

    ElemInfo elemInfo_; // of the template
    engine::Ref<engine::Sprite> selSprite_, unselSprite_;
    std::vector<engine::Ref<Elem>> elems_;
    int curRawIndex_ = 0, lastSelIndex_ = 0;
    InputSystem::FingerInput fingerInput_{false};
    engine::Ref<::UI::UIGraphicPointerInsideChecker> mainPIC_;
    bool isSelecting_ = false;
    ::UI::RectTransTransformer rtt_{nullptr};
    engine::Rect thisRect_;
    engine::Ref<engine::Transform> defaultParent_;
};

class Simple : public Base {
public:
    void setup(const std::vector<std::string>& labels, int value) { setupCore(labels, value); }
    int Current() const { return CurrentIndex(); }
    void setValue(int value) { setCurrentIndex(value); }
};

}
