#pragma once
#include "base/Value.h"
#include <map>
#include <string>

// A condition of a hangar rule: comparisons of numbers, names in quotes and variables, joined by && and ||, of which &&
// binds tighter. There are no parentheses. An empty side is true.
class HangerRule {
public:
    using Variables = std::map<base::Hash, base::Value>; // by name; null until bound

    HangerRule(const std::string& text, Variables& variables); // throws std::runtime_error for what is no condition
    bool eval() const;                                         // throws where a side is of another type than it needs

private:
    struct Node;
    struct Token;
    static std::shared_ptr<const Node> parse(const std::string& text, std::vector<Token> tokens, Variables& variables);

    std::shared_ptr<const Node> root_;
};
