#pragma once
#include "base/OrderedMap.h"
#include "base/Value.h"

namespace engine {

// The form in which people write object templates, scenes, clips and data assets:
//
//     # The window in which the player agrees to the terms.
//     TermsWindow  size=(640, 860)
//         @Title.TermsWindow
//             agreeBtn_ = Panel/Begin
//             date_ = Panel/Date
//         Panel
//             @UI.Image  sprite=panel  color=$panel
//             Date  position=(0, 300)
//                 @UI.UITextEx  text="Revised today"  fontSize=24
//             Begin  active=false
//
// What is deeper by four blanks belongs to the line above. A line is an object (in quotes if its name isn't a plain
// word: "@ver_01"), a component of it (behind "@") or a field "name = value"; fields can also stand behind what they
// belong to. Values are numbers, true, false, null, texts (in quotes unless they are a single word), vectors (1, 2),
// lists [a, b], records {x = 1, y = 2}, colours #rrggbb or #rrggbbaa and names of the theme, $panel. A value goes on
// over lines until its brackets are closed.
struct TextForm {
    struct Field {
        base::Value value; // vectors are lists, colours lists of four numbers from 0 to 1
        int line = 0;
    };
    struct Node {
        std::string name; // of an object, or the component's class
        int line = 0;
        base::OrderedMap<std::string, Field> fields;
        std::vector<Node> components, children;

        // {"name", "fields", "components", "children"}, each only where there is one.
        base::Value toValue() const;
    };
    using Theme = base::OrderedMap<std::string, base::Value>;

    // What is wrong, and in which line.
    struct Error : std::runtime_error {
        Error(int line, const std::string& what) : std::runtime_error(what), line(line) {}
        int line;
    };

    static Node read(std::string_view text, const Theme& theme = {}); // the one node at the left
    static base::Value readValue(std::string_view text, const Theme& theme = {});
    // The other way round, from what `toValue` gives. Lists that the theme has get its names.
    static std::string write(const base::Value& node, const Theme& theme = {});
};

}
