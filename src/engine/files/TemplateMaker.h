#pragma once
#include "base/Value.h"
#include "engine/files/TextForm.h"

namespace engine {

// Makes an object template for a component that nobody has written one for: a child for every reference, named after
// the field and carrying what that wants, one below the other so that all of it can be seen and pressed. Animators get
// the states that the component's code waits for. What code makes copies of, fields with "refab" or "emplate" in their
// name, lies below an inactive "Templates".
class TemplateMaker {
public:
    // What is there already for fields of a class, and what screens are.
    struct Piece {
        enum Use {
            Widget, // of exactly this class: a copy of the template does it all
            List,   // of a class that derives from it: the template is its frame
            Screen, // the root of such a class: a column that scrolls
            Layer   // the same: its children lie over each other, each as large as itself
        };
        std::string className;
        Use use = Widget;
        std::string path = {};                                       // of the template; may be none
        float height = 0, width = 0;                                 // 0: as wide as the column
        std::string labelClass = {};                                 // of the text "Label" on a button
        std::vector<std::pair<std::string, std::string>> parts = {}; // fields whose objects the template has: names
    };

    explicit TemplateMaker(const TextForm::Theme& theme, std::vector<Piece> pieces = {})
        : theme_(theme), pieces_(std::move(pieces)) {}

    // The same tree as a written template gives. Needs a world. Throws where there is no such component.
    base::Value make(const std::string& name, const std::string& className) const;

private:
    const TextForm::Theme& theme_;
    std::vector<Piece> pieces_;
};

}
