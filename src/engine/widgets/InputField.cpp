#include "engine/widgets/InputField.h"
#include "base/Text.h"
#include "engine/Time.h"
#include "engine/machine/Input.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Text.h"
#include "engine/widgets/TextEdit.h"
#include <cmath>

namespace engine {

COMPONENT(InputField)

namespace {
int lengthOf(const std::string& text) { return int(base::toUtf16(text).size()); }
}

bool InputField::activateNextIn(const Object& form) {
    std::vector<InputField*> fields = form.getAllInChildren<InputField>();
    std::erase_if(fields,
                  [](InputField* field) { return !field->isInteractable() || field->readOnly_ || field->optional_; });
    auto next = std::ranges::find_if(fields, [](InputField* field) { return field->text_.empty(); });
    if (next == fields.end()) {
        next = std::ranges::find_if(fields, [](InputField* field) { return field->returned_ == Time::frame(); });
        if (next != fields.end()) ++next;
    }
    if (next == fields.end()) return false;
    (*next)->activate();
    (*next)->mark_ = 0; // what it holds is replaced by what is typed
    (*next)->cursor_ = lengthOf((*next)->text_);
    return true;
}

void InputField::setText(const std::string& text) {
    if (text == text_) return;
    text_ = text;
    cursor_ = std::min(cursor_, lengthOf(text));
    mark_ = std::min(mark_, lengthOf(text));
    show();
}

void InputField::setTextComponent(Text* text) {
    textComponent_ = text;
    show();
}

std::u16string InputField::seen(const std::string& text) const {
    const std::u16string plain = base::toUtf16(text);
    return hidden_ ? std::u16string(plain.size(), u'●') : plain;
}

// The text, with what an input method still holds at the cursor; the caret, or what is selected, lies behind it.
void InputField::show() {
    if (!textComponent_) return;
    std::u16string shown = seen(text_);
    int cursor = std::clamp(cursor_, 0, int(shown.size())), mark = std::clamp(mark_, 0, int(shown.size()));
    std::u16string composing = focused_ ? seen(Input::composition()) : u"";
    shown.insert(size_t(cursor), composing);
    textComponent_->setMarkup(false);
    textComponent_->setText(base::toUtf8(shown));
    if (placeholder_) placeholder_->setEnabled(shown.empty());
    if (!focused_) {
        if (caret_) caret_->setEnabled(false);
        return;
    }
    if (!caret_) {
        Object* object = Object::createRect("Caret", textComponent_->transform());
        caret_ = object->add<Graphic>();
        caret_->setTakesHits(false);
    }
    auto edge = [&](int index) {
        return textComponent_->preferredWidthOf(base::toUtf8(shown.substr(0, size_t(index))));
    };
    float from = edge(std::min(cursor, mark)), to = edge(std::max(cursor, mark) + int(composing.size()));
    Rect room = textComponent_->rectTransform()->rect();
    float width = edge(int(shown.size())), slack = room.width - std::min(width, room.width);
    float left = room.x + slack * 0.5f * float(int(textComponent_->alignment()) % 3);
    float height = std::min(room.height, float(textComponent_->fontSize()) * 1.3f);
    bool selects = cursor != mark;
    RectTransform* rect = caret_->rectTransform();
    rect->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    rect->setPivot({0, 0.5f});
    int row = int(textComponent_->alignment()) / 3;
    float middle = row == 0 ? room.y + room.height - height / 2 : row == 1 ? room.centre().y : room.y + height / 2;
    rect->setLocalPosition({left + std::min(from, room.width), middle, 0});
    rect->setSize({selects ? std::min(to, room.width) - from : 2, height});
    caret_->setColour(selects ? selectionColor_ : textComponent_->colour());
    caret_->setEnabled(selects || std::fmod(Time::unscaledTime() - since_, 1.0) < 0.6);
}

int InputField::indexAt(PointerEvent& event) const {
    Vector2 local;
    if (!textComponent_ || !screenToLocal(*textComponent_->rectTransform(), event.position, event.pressCamera(), local))
        return 0;
    const std::u16string text = seen(text_);
    Rect room = textComponent_->rectTransform()->rect();
    float width = textComponent_->preferredWidthOf(base::toUtf8(text));
    float x = local.x - room.x -
              (room.width - std::min(width, room.width)) * 0.5f * float(int(textComponent_->alignment()) % 3);
    float before = 0;
    for (size_t i = 1; i <= text.size(); ++i) {
        float after = textComponent_->preferredWidthOf(base::toUtf8(text.substr(0, i)));
        if (x < (before + after) / 2) return int(i) - 1;
        before = after;
    }
    return int(text.size());
}

void InputField::deactivate() {
    if (!focused_) return;
    focused_ = false;
    show();
    onEnd(text_);
}

void InputField::pointerClick(PointerEvent& event) {
    if (event.button != PointerButton::Left || !isInteractable()) return;
    activate();
    cursor_ = mark_ = indexAt(event);
}
void InputField::beginDrag(PointerEvent& event) {
    activate();
    event.position = event.pressPosition;
    mark_ = cursor_ = indexAt(event);
}
void InputField::drag(PointerEvent& event) {
    cursor_ = indexAt(event);
    show();
}
void InputField::submit(PointerEvent&) {}
void InputField::deselect(PointerEvent& event) {
    Selectable::deselect(event);
    if (!wantsFocus_) deactivate(); // a click that renews the focus ends nothing
}

void InputField::updateSelected(PointerEvent& event) {
    if (!focused_ || readOnly_) return;
    Ref<InputField> self = this;
    for (const KeyStroke& stroke : std::vector(Input::keyStrokes())) {
        if (!self || !focused_) return;
        if (!stroke.down) continue;
        if (stroke.key == Key::Return || stroke.key == Key::KeypadEnter || stroke.key == Key::Escape) {
            if (!Input::keyDown(stroke.key)) continue; // held, it repeats, and has led here
            if (stroke.key != Key::Escape) returned_ = Time::frame();
            deactivate();
            continue;
        }
        TextEdit edit{base::toUtf16(text_), cursor_, mark_, characterLimit_};
        edit.press(stroke.key, stroke.shift, stroke.control, stroke.text);
        cursor_ = edit.cursor;
        mark_ = edit.mark;
        std::string changed = base::toUtf8(edit.text);
        if (changed == text_) continue;
        text_ = std::move(changed);
        onChanged(text_); // may cut the text again
        if (self) show();
    }
    event.use();
}

void InputField::eachLateUpdate() {
    if (wantsFocus_) {
        wantsFocus_ = false;
        select();
        if (!focused_) {
            focused_ = true;
            since_ = Time::unscaledTime();
        }
    }
    if (!focused_) return;
    show();
    if (readOnly_ || !textComponent_) return;
    Vector3 corners[4];
    textComponent_->rectTransform()->corners(corners);
    const Camera* camera = textComponent_->canvas() ? textComponent_->canvas()->worldCamera() : nullptr;
    Input::writeAt(Rect::between(worldToScreen(corners[0], camera), worldToScreen(corners[2], camera)));
}

void InputField::enabled() {
    Selectable::enabled();
    show();
}
void InputField::disabled() {
    wantsFocus_ = false;
    deactivate();
    Selectable::disabled();
}
void InputField::fields(Fields& f) {
    Selectable::fields(f);
    f("textComponent", textComponent_);
    f("placeholder", placeholder_);
    f("text", text_);
    f("characterLimit", characterLimit_);
    f("selectionColor", selectionColor_);
    f("readOnly", readOnly_);
    f("optional", optional_);
    f("hidden", hidden_);
}

}
