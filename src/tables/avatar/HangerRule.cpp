/*
 * Turns the text of a condition into a tree once, so that it can be evaluated many times. The
 * constructor cuts the text into operands and operators by turns, and parse splits that list at
 * the loosest operator and goes on with both halves. Variables are not copied into the tree: a
 * leaf points into the caller's map, which must outlive the rule and hold the wanted values before
 * eval is called.
 */
#include "tables/avatar/HangerRule.h"
#include "base/Convert.h"
#include "base/Text.h"
#include "math/NumericalConvert.h"
#include <cstring>
#include <stdexcept>

struct HangerRule::Token {
    std::string kind; // the operator, or "" for an operand
    std::string text;
};

// A leaf if kind is empty, holding a constant or pointing to a variable; otherwise left and right
// are both set.
struct HangerRule::Node {
    std::string kind;
    base::Value constant;
    const base::Value* variable = nullptr;
    std::shared_ptr<const Node> left, right;

    base::Value eval() const {
        if (kind.empty()) return variable ? *variable : constant;
        // The right side is not evaluated once the left one decides, so a type error in it doesn't
        // show then.
        if (kind == "||") return left->eval().asBool() || right->eval().asBool();
        if (kind == "&&") return left->eval().asBool() && right->eval().asBool();
        double a = PMath::NumericalConvert::ToDouble(left->eval());
        double b = PMath::NumericalConvert::ToDouble(right->eval());
        if (kind == "<") return a < b;
        if (kind == ">") return a > b;
        if (kind == "<=") return a <= b;
        if (kind == ">=") return a >= b;
        return a == b;
    }
};

HangerRule::HangerRule(const std::string& text, Variables& variables) {
    std::vector<Token> tokens;
    size_t start = 0;
    for (size_t i = 0; i < text.size();) {
        char c = text[i];
        if (!strchr("&|<>=", c)) {
            ++i;
            continue;
        }
        tokens.push_back({"", std::string(base::trimmed(text.substr(start, i - start)))});
        // `&`, `|` and `=` stand twice, `<` and `>` alone or before `=`.
        char next = i + 1 < text.size() ? text[i + 1] : 0;
        bool isPair = (c == '<' || c == '>') ? next == '=' : next == c;
        // strchr also finds the closing 0, so `<` at the very end is neither pair nor single and
        // reaches the first throw. In `a<=4` it is a pair, in `a<4` a single.
        bool isSingle = (c == '<' || c == '>') && !strchr("&|<>", next);
        if (!isPair && !next) throw std::runtime_error("invalid node list : operator is not found. src=" + text);
        if (!isPair && !isSingle) {
            throw std::runtime_error("invalid expression. index=" + std::to_string(i + 1) + ", src=" + text);
        }
        tokens.push_back({text.substr(i, isPair ? 2 : 1), ""});
        start = i += isPair ? 2 : 1;
    }
    // What follows the last operator, even if empty. Operands and operators thus alternate, and
    // the list has an odd length.
    tokens.push_back({"", std::string(base::trimmed(text.substr(start)))});
    root_ = parse(text, std::move(tokens), variables);
}

std::shared_ptr<const HangerRule::Node> HangerRule::parse(const std::string& text, std::vector<Token> tokens,
                                                          Variables& variables) {
    auto node = std::make_shared<Node>();
    if (tokens.size() == 1) {
        const std::string& operand = tokens[0].text;
        if (operand.empty()) {
            node->constant = true;
        } else if (operand[0] >= '0' && operand[0] <= '9') {
            node->constant = base::parse<double>(operand);
        } else if (operand[0] == '"') {
            if (operand.size() < 2) throw std::runtime_error("a quote without its end, src=" + text);
            // Kept as the number of the hash, so a comparison with a name is one of numbers too.
            node->constant = base::hashName(operand.substr(1, operand.size() - 2)).value;
        } else {
            // Adds a null entry for a new name. std::map leaves its entries in place, so the
            // pointer holds while further rules add theirs.
            node->variable = &variables[base::hashName(operand)];
        }
        return node;
    }
    // Loosest first: `rarity >= 4 && isPrivate` is split at `&&`, and only then its left half at
    // `>=`.
    for (const char* kind : {"||", "&&", "<", ">", "<=", ">=", "=="}) {
        auto at = std::find_if(tokens.begin(), tokens.end(), [&](const Token& token) { return token.kind == kind; });
        if (at == tokens.end()) continue;
        node->kind = kind;
        node->left = parse(text, {tokens.begin(), at}, variables);
        node->right = parse(text, {at + 1, tokens.end()}, variables);
        break;
    }
    return node;
}

bool HangerRule::eval() const { return root_->eval().asBool(); }
