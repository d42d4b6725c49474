/*
 * Edits one line of text with pointer, keys, clipboard and input method, and draws it through a
 * text component and a caret object. A focus request waits in wantsFocus_ until eachLateUpdate()
 * turns it into focused_; from then on updateSelected() applies key strokes and show() runs each
 * late update. Edits by key or paste go through replaceSelection(), which replaces what lies
 * between cursor_ and mark_ and reports it through onChanged(). When the two are equal, nothing is
 * selected. Leaving goes through deactivate(), which reports onEnd() once.
 */
#include "engine/InputField.h"
#include "base/Text.h"
#include "engine/Device.h"
#include "engine/EventSystem.h"
#include "engine/Text.h"
#include "engine/Time.h"
#include <cmath>

namespace engine {

COMPONENT(InputField)

namespace {
// Counted in UTF-16 units, as cursor_, mark_ and characterLimit_ are; a character stored as a
// surrogate pair counts as two.
int lengthOf(const std::string& text) { return int(base::toUtf16(text).size()); }
}

// Doesn't call onChanged(), so a handler may cut the text through it without setting off another
// round.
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
void InputField::setPlaceholder(Graphic* shownWhileEmpty) {
    placeholder_ = shownWhileEmpty;
    show();
}

void InputField::setSelectionColour(Colour colour) {
    selectionColor_ = colour;
    show();
}

// The text, with what an input method still holds at the cursor; the caret, or what is selected, lies behind it.
void InputField::show() {
    if (!textComponent_) return;
    std::u16string shown = base::toUtf16(text_);
    // fields() hands out text_ directly, past the clamping in setText(), so the positions are
    // brought into range again for drawing.
    int cursor = std::clamp(cursor_, 0, int(shown.size())), mark = std::clamp(mark_, 0, int(shown.size()));
    std::u16string composing = focused_ ? base::toUtf16(Input::composition()) : u"";
    shown.insert(size_t(cursor), composing);
    // What the user types must appear as it is, even if it looks like a tag.
    textComponent_->setMarkup(false);
    textComponent_->setText(base::toUtf8(shown));
    // Judged by what is shown: an unfinished composition already hides the placeholder, though
    // text_ is still empty.
    if (placeholder_) placeholder_->setEnabled(shown.empty());
    if (!focused_) {
        if (caret_) caret_->setEnabled(false);
        return;
    }
    // Made at the first focus and then kept; later it is only moved, resized and switched on or
    // off.
    if (!caret_) {
        Object* object = Object::createRect("Caret", textComponent_->transform());
        caret_ = object->add<Graphic>();
        caret_->setTakesHits(false);
    }
    auto edge = [&](int index) {
        return textComponent_->preferredWidthOf(base::toUtf8(shown.substr(0, size_t(index))));
    };
    // The composition was inserted at the cursor, so the right edge moves along by its length.
    // Without a selection the caret stands before it.
    float from = edge(std::min(cursor, mark)), to = edge(std::max(cursor, mark) + int(composing.size()));
    Rect room = textComponent_->rectTransform()->rect();
    // The slack is the width the text leaves free, shared out by the alignment's column. In a room
    // of 200 a text of 80 leaves 120, so it starts at 0, 60 or 120. A text wider than the room has
    // no slack.
    float width = edge(int(shown.size())), slack = room.width - std::min(width, room.width);
    float left = room.x + slack * 0.5f * float(int(textComponent_->alignment()) % 3);
    float height = std::min(room.height, float(textComponent_->fontSize()) * 1.3f);
    bool selects = cursor != mark;
    RectTransform* rect = caret_->rectTransform();
    rect->setAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
    // With the pivot at the middle of the left side, the position below is the left edge and the
    // width grows to the right.
    rect->setPivot({0, 0.5f});
    int row = int(textComponent_->alignment()) / 3;
    float middle = row == 0 ? room.y + room.height - height / 2 : row == 1 ? room.centre().y : room.y + height / 2;
    rect->setLocalPosition({left + std::min(from, room.width), middle, 0});
    rect->setSize({selects ? std::min(to, room.width) - from : 2, height});
    caret_->setColour(selects ? selectionColor_ : textComponent_->colour());
    // A selection shows steadily. The caret is on for 0.6 of each second, counted from when the
    // focus came.
    caret_->setEnabled(selects || std::fmod(Time::unscaledTime() - since_, 1.0) < 0.6);
}

int InputField::indexAt(PointerEvent& event) const {
    Vector2 local;
    if (!textComponent_ || !screenToLocal(*textComponent_->rectTransform(), event.position, event.pressCamera(), local))
        return 0;
    std::u16string text = base::toUtf16(text_);
    Rect room = textComponent_->rectTransform()->rect();
    float width = textComponent_->preferredWidthOf(text_);
    // Takes off the same alignment offset that show() adds; change both together, or clicks land
    // beside the letters.
    float x = local.x - room.x -
              (room.width - std::min(width, room.width)) * 0.5f * float(int(textComponent_->alignment()) % 3);
    float before = 0;
    for (size_t i = 1; i <= text.size(); ++i) {
        float after = textComponent_->preferredWidthOf(base::toUtf8(text.substr(0, i)));
        // The border between two positions is the middle of a character: if it reaches from 20 to
        // 30, x = 24 gives the place before it and x = 26 the one after.
        if (x < (before + after) / 2) return int(i) - 1;
        before = after;
    }
    return int(text.size());
}

void InputField::replaceSelection(std::u16string_view by) {
    std::u16string text = base::toUtf16(text_), added;
    for (char16_t c : by) {
        if (c >= 0x20 && c != 0x7f) added += c; // one line
    }
    int from = std::min(cursor_, mark_), to = std::max(cursor_, mark_);
    // What is selected makes room, as it is about to go: with a limit of 10, a text of 9 and 2
    // selected, 3 units fit. A limit of 0 or less means none.
    if (characterLimit_ > 0) {
        size_t room = size_t(std::max(0, characterLimit_ - int(text.size()) + to - from));
        added.resize(std::min(added.size(), room));
        // The cut may have gone through a surrogate pair; its first half alone is no character, so
        // it goes too.
        if (!added.empty() && added.back() >= 0xd800 && added.back() < 0xdc00) added.pop_back();
    }
    text.replace(size_t(from), size_t(to - from), added);
    cursor_ = mark_ = from + int(added.size());
    std::string changed = base::toUtf8(text);
    // Input that changes nothing, such as only control characters with nothing selected, is not
    // reported.
    if (changed == text_) return;
    text_ = std::move(changed);
    // A handler may destroy this field, so nothing of it is touched after the call unless the
    // reference still holds.
    Ref<InputField> self = this;
    onChanged(text_); // may cut the text again
    if (self) show();
}

void InputField::deactivate() {
    // Several ways lead here, and this keeps onEnd() to one call per edit. focused_ is cleared
    // first so that show() drops the caret and the composition.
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
    // The pointer has already moved on when a drag begins, so the selection starts from where it
    // was pressed.
    event.position = event.pressPosition;
    mark_ = cursor_ = indexAt(event);
}
void InputField::drag(PointerEvent& event) {
    cursor_ = indexAt(event);
    show();
}
// Deliberately empty: Return and KeypadEnter end the edit in updateSelected().
void InputField::submit(PointerEvent&) {}
void InputField::deselect(PointerEvent& event) {
    Selectable::deselect(event);
    if (!wantsFocus_) deactivate(); // a click that renews the focus ends nothing
}

void InputField::updateSelected(PointerEvent& event) {
    if (!focused_ || readOnly_) return;
    Ref<InputField> self = this;
    // Goes through a vector of its own, so a handler called from the loop can't change the list
    // under it. Each stroke reads text_ anew, since the one before may have altered it, and stops
    // if the field is gone or has lost the focus.
    for (const KeyStroke& stroke : std::vector(Input::keyStrokes())) {
        if (!self || !focused_) return;
        if (!stroke.down) continue;
        std::u16string text = base::toUtf16(text_);
        int length = int(text.size());
        // A surrogate pair is one step.
        auto before = [&](int at) {
            return at > 1 && text[size_t(at) - 1] >= 0xdc00 && text[size_t(at) - 1] < 0xe000 ? at - 2
                                                                                             : std::max(0, at - 1);
        };
        auto after = [&](int at) {
            return at + 1 < length && text[size_t(at)] >= 0xd800 && text[size_t(at)] < 0xdc00
                       ? at + 2
                       : std::min(length, at + 1);
        };
        auto go = [&](int to) {
            cursor_ = to;
            if (!stroke.shift) mark_ = to;
        };
        auto chosen = [&] {
            return base::toUtf8(text.substr(size_t(std::min(cursor_, mark_)), size_t(std::abs(cursor_ - mark_))));
        };
        switch (stroke.key) {
        case Key::Backspace:
            // With nothing selected, the character before the cursor is selected first, so
            // deleting is one and the same operation.
            if (cursor_ == mark_) mark_ = before(cursor_);
            replaceSelection({});
            break;
        case Key::Delete:
            if (cursor_ == mark_) mark_ = after(cursor_);
            replaceSelection({});
            break;
        case Key::LeftArrow: go(before(cursor_)); break;
        case Key::RightArrow: go(after(cursor_)); break;
        case Key::Home: go(0); break;
        case Key::End: go(length); break;
        case Key::Return:
        case Key::KeypadEnter:
        case Key::Escape: deactivate(); break;
        case Key::A:
            // Without control the letter keys do nothing here, and the stroke's text is typed
            // after the switch.
            if (stroke.control) mark_ = 0, cursor_ = length;
            break;
        case Key::C:
        case Key::X:
            if (!stroke.control || cursor_ == mark_) break;
            // Copied before the cut, because replaceSelection() moves cursor_ and mark_ together.
            device().setClipboard(chosen());
            if (stroke.key == Key::X) replaceSelection({});
            break;
        case Key::V:
            if (stroke.control) replaceSelection(base::toUtf16(device().clipboard()));
            break;
        default: break;
        }
        // Both checks are needed again: the switch may have run a handler that destroyed the
        // field, or ended the edit by Return or Escape.
        if (self && focused_ && !stroke.text.empty() && !stroke.control) replaceSelection(base::toUtf16(stroke.text));
    }
    event.use();
}

void InputField::eachLateUpdate() {
    if (wantsFocus_) {
        wantsFocus_ = false;
        select();
        if (!focused_) {
            focused_ = true;
            // Set only when the focus is new, so another click in a focused field doesn't restart
            // the blinking.
            since_ = Time::unscaledTime();
        }
    }
    if (focused_) show();
}

void InputField::enabled() {
    Selectable::enabled();
    show();
}
void InputField::disabled() {
    // A request still waiting would otherwise take the focus when the field is enabled again.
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
}

}
