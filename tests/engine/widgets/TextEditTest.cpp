/*
 * Checks the editing of text apart from any widget. Each case starts with a text, sends a string
 * of keys to TextEdit::press() one by one and compares what is left.
 */
#include "engine/widgets/TextEdit.h"
#include "base/Text.h"
#include <gtest/gtest.h>

using namespace engine;

TEST(TextEdit, KeysDoWhatPeopleExpect) {
    // Capitals are keys with Control, "<" and ">" arrows, "(" and ")" the same with Shift, "~" is Backspace, "!"
    // Delete,
    // "^" Home, "/" Return. All else is typed.
    struct Case {
        const char *text, *keys, *after;
        // With 0 there is no limit. Otherwise it counts UTF-16 units: "abc" with limit 4 has room
        // for one, so an emoji of two is left out whole.
        int limit = 0;
        bool severalLines = false;
    };
    for (const Case& c : {
             Case{"ab", "c<~", "ac"},
             {"ab", "^!x", "xb"},
             {"ab", "^)x", "xb"}, // what is selected gives way
             {"ab", "AXVV", "abab"},
             {"ab", "((Cz>V", "zab"},
             {"a😀b", "<~", "ab"}, // one step, though two units
             {"a😀b", "^>!", "ab"},
             {"ab", "cde", "abcd", 4},
             {"abc", "😀", "abc", 4},
             {"ab", "/c", "abc"},
             {"ab", "/c", "ab\nc", 0, true},
         }) {
        // Both positions lie far beyond the end and count as the end, with nothing selected.
        TextEdit edit{base::toUtf16(c.text), 1000, 1000, c.limit, c.severalLines};
        const std::string keys = c.keys;
        for (size_t at = 0; at < keys.size();) {
            const size_t from = at;
            // Moves "at" past the whole character, which is why the loop has no step of its own;
            // an emoji takes four bytes.
            const char32_t key = base::nextCharacter(keys, at);
            const auto press = [&](Key which, bool shift = false) { edit.press(which, shift, false, ""); };
            switch (key) {
            case '<': press(Key::LeftArrow); break;
            case '>': press(Key::RightArrow); break;
            case '(': press(Key::LeftArrow, true); break;
            case ')': press(Key::RightArrow, true); break;
            case '~': press(Key::Backspace); break;
            case '!': press(Key::Delete); break;
            case '^': press(Key::Home); break;
            case '/': press(Key::Return); break;
            default:
                // Letter keys have the codes of small letters, so 'A', 65, becomes 97.
                if (key >= 'A' && key <= 'Z')
                    edit.press(Key(key + 32), false, true, "");
                else
                    edit.press(Key::None, false, false, keys.substr(from, at - from));
            }
        }
        EXPECT_EQ(base::toUtf8(edit.text), c.after) << c.text << " " << c.keys;
    }
}
