/*
 * Applies keys and typed text to an editable string. press first brings cursor and mark inside the
 * text, then either moves them or hands the change to replaceSelection, which alone alters the
 * text. Deleting takes the same path: one character is selected and replaced with nothing.
 */
#include "engine/widgets/TextEdit.h"
#include "base/Text.h"
#include "engine/machine/Device.h"

namespace engine {

void TextEdit::replaceSelection(std::u16string_view by) {
    std::u16string added;
    for (char16_t c : by) {
        if ((c >= 0x20 && c != 0x7f) || (severalLines && c == '\n')) added += c;
    }
    const int from = std::min(cursor, mark), to = std::max(cursor, mark);
    // The selected units make room again: with limit 10, 9 units and 3 selected, 10 - 9 + 3 = 4
    // may come in. If the cut falls inside a surrogate pair, the lone first half goes too.
    if (limit > 0) {
        size_t room = size_t(std::max(0, limit - int(text.size()) + to - from));
        added.resize(std::min(added.size(), room));
        if (!added.empty() && added.back() >= 0xd800 && added.back() < 0xdc00) added.pop_back();
    }
    text.replace(size_t(from), size_t(to - from), added);
    cursor = mark = from + int(added.size());
}

void TextEdit::press(Key key, bool shift, bool control, const std::string& typed) {
    const int length = int(text.size());
    // The fields are public, so the text may have become shorter since the last key.
    cursor = std::clamp(cursor, 0, length);
    mark = std::clamp(mark, 0, length);
    auto isSecondHalf = [&](int at) {
        return at > 0 && at < length && text[size_t(at)] >= 0xdc00 && text[size_t(at)] < 0xe000;
    };
    // With a pair in units 1 and 2, before(3) finds a second half at 2 and returns 1.
    auto before = [&](int at) { return std::max(0, isSecondHalf(at - 1) ? at - 2 : at - 1); };
    auto after = [&](int at) { return std::min(length, isSecondHalf(at + 1) ? at + 2 : at + 1); };
    auto go = [&](int to) {
        cursor = to;
        if (!shift) mark = to;
    };
    switch (key) {
    case Key::Backspace:
        if (cursor == mark) mark = before(cursor);
        replaceSelection({});
        break;
    case Key::Delete:
        if (cursor == mark) mark = after(cursor);
        replaceSelection({});
        break;
    case Key::LeftArrow: go(before(cursor)); break;
    case Key::RightArrow: go(after(cursor)); break;
    case Key::Home: go(0); break;
    case Key::End: go(length); break;
    case Key::Return:
    case Key::KeypadEnter:
        if (severalLines) replaceSelection(u"\n");
        break;
    case Key::A:
        if (control) mark = 0, cursor = length;
        break;
    case Key::C:
    case Key::X:
        if (!control || cursor == mark) break;
        device().setClipboard(
            base::toUtf8(text.substr(size_t(std::min(cursor, mark)), size_t(std::abs(cursor - mark)))));
        if (key == Key::X) replaceSelection({});
        break;
    case Key::V:
        if (control) replaceSelection(base::toUtf16(device().clipboard()));
        break;
    default: break;
    }
    // With control held, typed text is ignored, so a shortcut doesn't also insert its letter.
    if (!typed.empty() && !control) replaceSelection(base::toUtf16(typed));
}

}
