#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include <optional>

class ScrArg;

namespace Scenario {

// How scripts name things, and their texts made ready to be shown.
struct Util {
    static base::Hash convArgtoHash(const ScrArg& arg); // a name, or a number that is its hash already

    static std::string convMessage(const std::optional<std::string>& text);
    // <var>name</var> by the variable's value; one that nobody knows leaves nothing.
    static std::string convVarTag(const std::string& text, const base::OrderedMap<std::string, std::string>& variables);
    static std::string convColorTag(const std::string& text); // without its colours
};

}
