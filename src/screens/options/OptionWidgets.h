#pragma once
#include "screens/options/OptionList.h"

namespace Core::UI {
class OutlineEx;
}
namespace UI {
class SliderEx;
class UIButtonEx;
class UITextEx;
}
namespace UI::NumericText {
class CountUpFx;
}
namespace engine {
class Image;
class Sprite;
}

// What the rows of the option window show and take. A widget doesn't know which option it changes: it asks its record,
// and most show a change only when the answer comes.
namespace Common::OptionWin {

using ScrollHolder::Elem, ScrollHolder::ElemInfo, ScrollHolder::Row;

class DetailCompenent : public ComponentEx {
public:
    using DraggedParam = InputSystem::FingerInput::DraggedParam;

    virtual void setup(float indent) { indent_ = indent; }
    virtual void reset(Elem& elem, const Row& row) = 0; // once
    virtual void update(float) {}
    engine::Vector2 elemSize() const;

    // A finger that moves on or stays doesn't press any more.
    void onHoldingBegin() { forgetDrag(); }
    void onHolding(const DraggedParam& param);
    void onHoldingEnd() { forgetDrag(); }

protected:
    virtual void onResetDrag() {}
    float indent_ = 0;

private:
    void forgetDrag();
    bool isDragReset_ = false;
    std::optional<engine::Vector2> dragSrcPos_;
};

class Blank : public DetailCompenent {
public:
    void reset(Elem&, const Row&) override {}
};

// A caption, and below it what it means. The row grows with them.
class Label : public DetailCompenent {
public:
    void reset(Elem& elem, const Row& row) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> lable_, detail_;
};

class Button : public Label {
public:
    void reset(Elem& elem, const Row& row) override;
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override;
    engine::Ref<::UI::UIButtonEx> button_;
};

// With a text on the button itself.
class PushButton : public Button {
public:
    void reset(Elem& elem, const Row& row) override;
};

class Folder : public Label {
public:
    void reset(Elem& elem, const Row& row) override;
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override;

private:
    struct VisObj {
        engine::Ref<engine::Object> obj;
        engine::Colour color{1, 1, 1, 1};
        std::vector<engine::Ref<Core::UI::OutlineEx>> outline;
        bool isOpen = false; // seen while the folder is open; else while it is closed
        void fields(engine::Fields& f);
    };
    engine::Ref<::UI::UIButtonEx> button_;
    std::vector<VisObj> vis_;
};

// On or off, within a row.
class Toggle : public ComponentEx {
public:
    void setup(const ElemInfo& row, std::function<void(bool isOn)> onChange);
    void onSwitch(bool isOn);
    void reset();
    bool IsOn() const { return isOn_; }
    void fields(engine::Fields& f) override;

private:
    struct BtnSprite {
        engine::Ref<engine::Sprite> on, off;
        void fields(engine::Fields& f);
    };
    engine::Ref<::UI::UIButtonEx> button_;
    engine::Ref<engine::Image> targetImage_;
    BtnSprite sprites_;
    bool isOn_ = false;
};

class Switch : public Label {
public:
    void reset(Elem& elem, const Row& row) override;
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override { toggle_->reset(); }

private:
    engine::Ref<Toggle> toggle_;
};

class Slider : public Label {
public:
    void reset(Elem& elem, const Row& row) override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    engine::Ref<::UI::SliderEx> slider_;

private:
    engine::Ref<::UI::UIGraphicPointerInsideChecker> insideChecker_;
    engine::Ref<Elem> elem_;
};

class SliderAndSwitch : public Slider {
public:
    void reset(Elem& elem, const Row& row) override;
    void onSwitch(bool isOn);
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override { toggle_->reset(); }

private:
    struct ToggleEnabledObj { // pictures that go grey with the slider
        std::vector<engine::Ref<engine::Image>> obj;
        engine::Colour normal{1, 1, 1, 1}, disabled{0.7843137f, 0.7843137f, 0.7843137f, 0.5019608f};
        void fields(engine::Fields& f);
    };
    engine::Ref<Toggle> toggle_;
    ToggleEnabledObj linkageObj_;
};

// One of some buttons. That of the present value can't be pressed.
class Choice : public ComponentEx {
public:
    void initialize();
    void setup(const Row& row);
    void onSelect(int index);
    void reset();
    ::UI::UIButtonEx* button(int index) const { return button_.at(size_t(index)); }
    int ChoiceId = 0;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<::UI::UIButtonEx>> button_;
};

class SelectButton : public Label {
public:
    void setup(float indent) override;
    void reset(Elem& elem, const Row& row) override;
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override { choice_->reset(); }
    engine::Ref<Choice> choice_;
};

class SelectNumber : public Label {
public:
    void reset(Elem& elem, const Row& row) override;
    void limitCheck();
    void fields(engine::Fields& f) override;

protected:
    void onResetDrag() override;

private:
    engine::Ref<::UI::NumericText::CountUpFx> number_;
    engine::Ref<::UI::UIButtonEx> upBtn_, downBtn_;
    int current_ = 0, min_ = 0, max_ = 0;
};

// How the battle's buttons lie. The last choice is the player's own layout, whose editor opens at each tap.
class BattleUICustom : public SelectButton {
public:
    static constexpr int UNIQUE_IDX = 4;
    void reset(Elem& elem, const Row& row) override;
};

}
