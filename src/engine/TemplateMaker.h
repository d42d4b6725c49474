#pragma once
#include "base/Value.h"
#include "engine/TextForm.h"

namespace engine {

// Makes an object template for a component that nobody has written one for: a child for every reference, named after
// the field and carrying what that wants, one below the other so that all of it can be seen and pressed. Animators get
// the states that the component's code waits for.
class TemplateMaker {
public:
    explicit TemplateMaker(const TextForm::Theme& theme) : theme_(theme) {}

    // The same tree as a written template gives. Needs a world. Throws where there is no such component.
    base::Value make(const std::string& name, const std::string& className) const;

private:
    const TextForm::Theme& theme_;
};

}
