/*
 * Fills the widgets of the option rows from their records and sends taps and drags back through
 * the callbacks in the record. Elem calls setup() first, then reset() on a fresh widget, where
 * click handlers are added and the row is laid out relative to its prefab. Switches and choices
 * change their look only when the reply arrives; sliders, numbers and the switch beside a slider
 * change at once and write the record themselves. A hold that moves far or lasts cancels the press
 * through onResetDrag().
 */
#include "screens/options/OptionWidgets.h"
#include "app/OptionParameters.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "engine/widgets/Image.h"
#include "sound/Player.h"
#include "ui/controls/SliderEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/text/CountUpFx.h"
#include "ui/text/OutlineEx.h"
#include "ui/text/UITextEx.h"

namespace Common::OptionWin {

COMPONENT(DetailCompenent)
COMPONENT(Blank)
COMPONENT(Label)
COMPONENT(Button)
COMPONENT(PushButton)
COMPONENT(Folder)
COMPONENT(Toggle)
COMPONENT(Switch)
COMPONENT(Slider)
COMPONENT(SliderAndSwitch)
COMPONENT(Choice)
COMPONENT(SelectButton)
COMPONENT(SelectNumber)
COMPONENT(BattleUICustom)

using engine::Ref;
using engine::Vector2;
using ::UI::UIButtonEx;

Vector2 DetailCompenent::elemSize() const { return rectTransform()->size(); }

void DetailCompenent::forgetDrag() {
    isDragReset_ = false;
    dragSrcPos_.reset();
}

// The first call of a hold only stores where the finger started. After that a far finger cancels
// the press at each call, a long hold just once and only if nothing was cancelled before.
void DetailCompenent::onHolding(const DraggedParam& param) {
    if (!dragSrcPos_) {
        dragSrcPos_ = param.srcPos;
        return;
    }
    const Vector2 way = param.dstPos - *dragSrcPos_;
    const bool isFar = way.x * way.x + way.y * way.y >= InputSystem::FingerInput::ShortTapMaxDragLengthScreen();
    const bool isLong = !isDragReset_ && param.isCompHoldFirst;
    if (!isFar && !isLong) return;
    isDragReset_ = true;
    onResetDrag();
}

// --- a caption

void Label::fields(engine::Fields& f) {
    f("lable_", lable_);
    f("detail_", detail_, 0);
}

void Label::reset(Elem&, const Row& row) {
    if (!lable_) return;
    lable_->setText(row->label);
    engine::RectTransform& caption = *lable_->rectTransform();
    const float top = caption.anchoredPosition().y;
    float height = lable_->preferredHeight();
    if (detail_) {
        detail_->setText(row->detail);
        engine::RectTransform& detail = *detail_->rectTransform();
        // An empty explanation adds no height, and its text stays where the prefab has it.
        if (!row->detail.empty()) {
            detail.setAnchoredPosition({detail.anchoredPosition().x, top - height});
            height += detail_->preferredHeight();
        }
    }
    engine::RectTransform& rect = *rectTransform();
    // The caption's offset from the top is kept as a margin at the bottom too. With top at -10, a
    // caption of 30 and a detail of 20, the detail goes to -40 and the row needs 50 + 20 = 70. A
    // row that is already taller is not shrunk.
    if (height - 2 * top > rect.size().y) rect.setHeight(height - 2 * top);
    if (!row->inFolderId) return;
    // This is relative to the present size, so a second reset() would indent twice. With an indent
    // of 20 the row gets 20 narrower and moves 10 to the right: with a centred pivot the left edge
    // goes in by 20 and the right edge stays.
    rect.setWidth(rect.size().x - indent_);
    rect.setAnchoredPosition(rect.anchoredPosition() + Vector2(indent_ / 2, 0));
}

// --- buttons

void Button::fields(engine::Fields& f) {
    Label::fields(f);
    f("button_", button_);
}

void Button::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    // The handler shares ownership of the record, so the record lives at least as long as the
    // handler.
    button_->onClick.add([row] {
        if (row->onAction) row->onAction();
    });
}

void Button::onResetDrag() { button_->pressReset(); }

void PushButton::reset(Elem& elem, const Row& row) {
    Button::reset(elem, row);
    if (!row->setting.empty()) button_->setLabel(row->setting[0].label);
}

void Folder::VisObj::fields(engine::Fields& f) {
    f("obj", obj);
    f("color", color);
    f("outline", outline);
    f("isOpen", isOpen);
}

void Folder::fields(engine::Fields& f) {
    Label::fields(f);
    f("button_", button_);
    f("vis_", vis_);
}

void Folder::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    button_->onClick.add([row] {
        if (row->onId) row->onId(row->id);
    });
    // The id is the folder's bit and limit[0] the mask of the open ones: with a mask of 6, id 4 is
    // open and id 8 is closed. Without a mask the folder is shown closed.
    const bool isOpen = !row->limit.empty() && (row->limit[0] & row->id);
    for (const VisObj& each : vis_) {
        if (each.obj) each.obj->setActive(each.isOpen == isOpen);
        if (!isOpen) continue;
        for (const auto& outline : each.outline)
            if (outline) outline->setOutlineColor(each.color);
    }
}

void Folder::onResetDrag() { button_->pressReset(); }

// --- on or off

void Toggle::BtnSprite::fields(engine::Fields& f) {
    f("on", on);
    f("off", off);
}

void Toggle::fields(engine::Fields& f) {
    f("button_", button_);
    f("targetImage_", targetImage_);
    f("sprites_", sprites_);
}

void Toggle::setup(const ElemInfo& row, std::function<void(bool)> onChange) {
    onSwitch(row.id != 0);
    button_->onClick.removeAll();
    // A tap only asks for the opposite state. isOn_ changes when the owner calls onSwitch(), so an
    // unanswered tap leaves the picture as it was.
    button_->onClick.add([this, onChange = std::move(onChange)] { onChange(!isOn_); });
}

void Toggle::onSwitch(bool isOn) {
    isOn_ = isOn;
    targetImage_->setSprite(isOn ? sprites_.on : sprites_.off);
}

void Toggle::reset() { button_->pressReset(); }

void Switch::fields(engine::Fields& f) {
    Label::fields(f);
    f("toggle_", toggle_);
}

void Switch::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    toggle_->setup(*row, [row, toggle = toggle_](bool isOn) {
        if (!row->onChange) return;
        // The answer may come when the toggle is already destroyed; then the record isn't updated
        // either. The value in the answer counts, not the one asked for, so a refusal can send
        // back the old one.
        row->onChange(isOn, [row, toggle](int value) {
            if (!toggle) return;
            toggle->onSwitch(value != 0);
            row->id = value;
        });
    });
}

// --- a value

void Slider::fields(engine::Fields& f) {
    Label::fields(f);
    f("slider_", slider_);
    f("insideChecker_", insideChecker_);
}

void Slider::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    elem_ = &elem;
    // The value is set while no handler is attached, so showing the stored value isn't reported as
    // a change. onSlider is called without a check, so the record must have one.
    slider_->onValueChanged().removeAll();
    slider_->value(row->slider);
    slider_->onValueChanged().add([row](float value) {
        row->slider = value;
        row->onSlider(value);
    });
}

void Slider::update(float) {
    // Repeated each frame while the pointer is on the slider, so that dragging its handle doesn't
    // compete with scrolling the list.
    if (insideChecker_->IsPointerInside()) elem_->Parent()->haltControl();
}

void SliderAndSwitch::ToggleEnabledObj::fields(engine::Fields& f) {
    f("obj", obj);
    f("normal", normal);
    f("disabled", disabled);
}

void SliderAndSwitch::fields(engine::Fields& f) {
    Slider::fields(f);
    f("toggle_", toggle_);
    f("linkageObj_", linkageObj_);
}

void SliderAndSwitch::reset(Elem& elem, const Row& row) {
    Slider::reset(elem, row);
    // No answer is awaited here: record and look change first, then onChange gets an empty reply,
    // which it must not call unchecked.
    toggle_->setup(*row, [this, row](bool isOn) {
        row->id = isOn;
        onSwitch(isOn);
        row->onChange(isOn, nullptr);
    });
    // Toggle::setup() has set only the toggle's own picture; this also brings the slider and the
    // linked pictures into line.
    onSwitch(row->id != 0);
}

void SliderAndSwitch::onSwitch(bool isOn) {
    slider_->interactable(isOn);
    for (const auto& image : linkageObj_.obj)
        if (image) image->setColour(isOn ? linkageObj_.normal : linkageObj_.disabled);
    toggle_->onSwitch(isOn);
}

// --- one of some

void Choice::fields(engine::Fields& f) { f("button_", button_); }

void Choice::initialize() {
    for (const auto& button : button_) {
        button->object()->setActive(true);
        button->setInteractable(false);
    }
}

// The buttons that there are fill the strip.
static void share(engine::RectTransform& button, int place, int count) {
    constexpr float gap = 8;
    // Each button gets an equal part of the width, and neighbours give up half the gap each. For
    // place 1 of 4 the anchors run from 0.25 to 0.5, with 4 taken off on both sides; the outer
    // edges of the strip lose nothing.
    const float step = 1 / float(count), left = float(place) * step;
    button.setAnchors({left, 0}, {left + step, 1});
    button.setOffsetMin({place ? gap / 2 : 0, 0});
    button.setOffsetMax({place + 1 < count ? -gap / 2 : 0, 0});
}

void Choice::setup(const Row& row) {
    const auto& setting = row->setting;
    // What was stored by another version, or damaged, may lie beyond the buttons.
    const bool isKnown = row->id >= 0 && row->id < int(setting.size());
    for (int i = 0; i < int(button_.size()); ++i) {
        UIButtonEx& button = *button_[size_t(i)];
        button.object()->setActive(i < int(setting.size()));
        if (i >= int(setting.size())) continue;
        share(*button.rectTransform(), i, int(setting.size()));
        button.setLabel(setting[size_t(i)].label);
        button.onClick.removeAll();
        button.onClick.add([this, row, i] {
            // The button is marked only when the reply comes, and the reply is dropped if this
            // widget is gone by then.
            row->onChange(row->setting[size_t(i)].id, whileAlive(*this, [row, i, this](int value) {
                              onSelect(i);
                              row->id = value;
                          }));
        });
    }
    // onSelect() takes a place, not a value. With the order 2 1 0 and a present value of 0,
    // setting[0].id is 2, and place 2 is indeed the button for 0. An unknown value also reads
    // setting[0], so the button for 0 is marked, while the record keeps what it had.
    if (!setting.empty()) onSelect(setting[isKnown ? size_t(row->id) : 0].id);
}

void Choice::onSelect(int index) {
    ChoiceId = index;
    for (int i = 0; i < int(button_.size()); ++i) button_[size_t(i)]->setInteractable(i != index);
}

void Choice::reset() {
    for (const auto& button : button_) button->pressReset();
}

void SelectButton::fields(engine::Fields& f) {
    Label::fields(f);
    f("choice_", choice_);
}

void SelectButton::setup(float indent) {
    Label::setup(indent);
    choice_->initialize();
}

void SelectButton::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    choice_->setup(row);
}

void BattleUICustom::reset(Elem& elem, const Row& row) {
    SelectButton::reset(elem, row);
    UIButtonEx& own = *choice_->button(UNIQUE_IDX);
    // The label is a format text for the layout's number, counted from 1: index 0 shows as 1. It
    // replaces what Choice::setup() has put on the button, so it has to come after it.
    const int layout = Singleton<Config::OptionParameters>::Instance()->BattleUIArrangeIdx.value() + 1;
    own.setLabel(base::format(row->setting.at(UNIQUE_IDX).label, layout));
    // The chosen button is disabled, so a further tap arrives here. It is passed on to the normal
    // click, which lets the editor open again, and the tap sound is played by hand.
    own.OnClickDisabled.add([&own] {
        if (!own.TappedSE().empty()) ::Sound::Player::playSE(own.TappedSE());
        own.onClick();
    });
}

// --- a number

void SelectNumber::fields(engine::Fields& f) {
    Label::fields(f);
    f("number_", number_);
    f("upBtn_", upBtn_);
    f("downBtn_", downBtn_);
}

void SelectNumber::reset(Elem& elem, const Row& row) {
    Label::reset(elem, row);
    current_ = row->id;
    number_->setTargetValue(current_, true);
    if (row->limit.size() >= 2) {
        min_ = row->limit[0];
        max_ = row->limit[1];
    }
    limitCheck();
    const auto add = [this, row](int step) {
        return [this, row, step] {
            // The limits aren't checked here. They hold because limitCheck() disables a button as
            // soon as its limit is reached: with a most of 5, the step from 4 to 5 turns the up
            // button off.
            current_ += step;
            number_->setTargetValue(current_);
            limitCheck();
            row->id = current_;
            row->onChange(current_, nullptr);
        };
    };
    upBtn_->onClick.add(add(1));
    downBtn_->onClick.add(add(-1));
}

void SelectNumber::limitCheck() {
    upBtn_->setInteractable(current_ < max_);
    downBtn_->setInteractable(min_ < current_);
}

void SelectNumber::onResetDrag() {
    upBtn_->pressReset();
    downBtn_->pressReset();
}

}
