/*
 * Keeps what a script knows while it runs: its lines of text, the functions it can call, its
 * variables and labels, and the stack of blocks in progress. Scopes form a chain through their
 * parent, and a lookup walks from the innermost outward until one of them yields something.
 * Message texts are filled in with the variables as seen from the scope that asks. Tables sit
 * behind shared pointers, so several scopes can use the same one and a change made through one
 * shows in the others.
 */
#include "scenario/legacy/Environment.h"
#include "app/Configs.h"
#include "base/Regex.h"
#include "base/Text.h"
#include "core/Singleton.h"

namespace Script {

// --- messages

std::string Messages::add(const std::string& prefix, std::string text) {
    if (text.starts_with('\n')) text.erase(0, 1);
    if (text.ends_with('\n')) text.pop_back();
    // The number counts the whole collection, not this prefix: after "a:0" the next text, added
    // for "b", becomes "b:1".
    const std::string id = prefix + ":" + std::to_string(collection_.size());
    collection_[id] = {{"jp", std::move(text)}};
    order_.push_back(id);
    return id;
}

static bool isNameCharacter(char c) { return std::isalnum(uint8_t(c)) || c == '_'; }

// "[name]" and "[name,n]" become what these variables hold.
std::string Messages::replaseVariable(const std::string& text, const Environment& scope) {
    std::string result;
    for (size_t at = 0; at < text.size(); ++at) {
        const size_t end = text[at] == '[' ? text.find(']', at) : text.npos;
        std::string values;
        bool isGroup = end != text.npos && end > at + 1;
        for (size_t i = at + 1; isGroup && i < end;) {
            size_t nameEnd = i;
            while (isNameCharacter(text[nameEnd])) ++nameEnd;
            // A name can't start with a digit, and a comma needs something after it. In "[a,b]"
            // the first name ends at the comma and the second at the bracket; "[a,]", "[1]" and
            // "[]" are no groups, so their bracket is copied as plain text and the scan goes on
            // behind it.
            isGroup = nameEnd > i && !std::isdigit(uint8_t(text[i])) &&
                      (nameEnd == end || (text[nameEnd] == ',' && nameEnd + 1 < end));
            if (!isGroup) break;
            const std::string name = text.substr(i, nameEnd - i);
            const Value value = scope.getVariable(name);
            if (value.isAbsent()) throw CastError("a message names the variable " + name + ", which holds nothing");
            values += Cast::auto_cast<std::string>(value);
            i = nameEnd + 1;
        }
        result += isGroup ? values : text.substr(at, 1);
        if (isGroup) at = end;
    }
    return result;
}

std::string Messages::getMessage(const std::string& id, const Environment& scope) const {
    const auto found = collection_.find(id);
    return found == collection_.end() ? "" : replaseVariable(found->second.at(language_), scope);
}

base::Value Messages::serialize() const {
    std::vector<base::Value::Entry> messages;
    // The map sorts by id; this list keeps the order in which the messages were added.
    for (const std::string& id : order_) {
        std::vector<base::Value::Entry> texts;
        for (const auto& [language, text] : collection_.at(id))
            texts.push_back({language, base::replaced(text, "\n", "\\n")});
        messages.push_back({id, base::Value::map(texts)});
    }
    return base::Value::map({{"message", base::Value::map(messages)}});
}

void Messages::clear() {
    collection_.clear();
    order_.clear();
}
void Messages::load(const base::Value& file) {
    clear();
    bind(file);
}

void Messages::bind(const base::Value& file) {
    const base::Value* messages = file.isMap() ? file.find("message") : nullptr;
    if (!messages) return;
    for (auto [id, texts] : messages->asMap()) {
        if (isExist(id.string())) return;
        Texts& own = collection_[id.string()];
        order_.push_back(id.string());
        for (auto [language, text] : texts.asMap())
            own[language.string()] = base::replaced(std::string(text.asText()), "\\n", "\n");
    }
}

// --- functions

std::optional<std::string> Functions::regist(const std::string& key, Proxy proxy) {
    return collenction_.emplace(key, std::move(proxy)).second ? std::optional(key) : std::nullopt;
}
const Functions::Proxy* Functions::getProxy(const std::string& key) const {
    const auto found = collenction_.find(key);
    return found == collenction_.end() ? nullptr : &found->second;
}

// --- scopes

Environment::Environment(bool isSharedVariables, bool isSharedFunctions) {
    const std::shared_ptr<Environment> all = Singleton<Environment>::share();
    if (isSharedVariables) variables_ = all->variables_;
    if (isSharedFunctions) functions_ = all->functions_;
}

// The parent's messages are fetched before the pointer is moved from, because messages_ is
// declared ahead of parent_. Swapping the two members would read an emptied pointer.
Environment::Environment(std::shared_ptr<Environment> parent)
    : messages_(parent->Message()), parent_(std::move(parent)) {}

const std::shared_ptr<Messages>& Environment::Message() {
    if (!messages_) messages_ = std::make_shared<Messages>(Configs::Language());
    return messages_;
}

Value Environment::getVariable(const std::string& name) const {
    const auto found = search([&](const Environment& scope) -> const Value* {
        const auto variable = scope.variables_->find(name);
        return variable == scope.variables_->end() || variable->second.isAbsent() ? nullptr : &variable->second;
    });
    return found ? *found : Value();
}

// A name counts as known here even if its value is absent, unlike in getVariable. With an absent x
// inside and x = 5 outside, reading gives 5, but writing fills the inner one.
void Environment::setVariable(const std::string& name, Value value) {
    Value* known = search([&](const Environment& scope) -> Value* {
        const auto variable = scope.variables_->find(name);
        return variable == scope.variables_->end() ? nullptr : &variable->second;
    });
    (known ? *known : (*variables_)[name]) = std::move(value);
}

const Functions::Proxy* Environment::getFuncsiton(const std::string& key) const {
    return search([&](const Environment& scope) { return scope.functions_->getProxy(key); });
}

std::optional<std::string> Environment::getMessages(const std::string& id) const {
    return search([&](const Environment& scope) -> std::optional<std::string> {
        // Reads the member directly, since Message() would create an empty collection. The
        // variables come from the scope that asks, not from the one that holds the text.
        if (!scope.messages_ || !scope.messages_->isExist(id)) return {};
        return scope.messages_->getMessage(id, *this);
    });
}

Node Environment::getLabel(const std::string& name) const {
    return search([&](const Environment& scope) {
        const auto label = scope.labels_.find(name);
        return label == scope.labels_.end() ? nullptr : label->second;
    });
}

// --- where blocks stand

bool State::next() {
    // Steps to the next sibling. Behind the last one Pc becomes null, and further calls keep
    // returning false.
    if (Pc) Pc = Pc->next() ? Node(Pc, Pc->next()) : nullptr;
    return Pc != nullptr;
}

State& StateStack::push(Node pc, std::shared_ptr<Environment> env) {
    auto state = std::make_shared<State>();
    state->Pc = std::move(pc);
    state->Env = std::move(env);
    state->Depth = int(stack_.size());
    // Weak, because the state owns its scope: a strong reference in the scope's variables would
    // close a circle and neither would be freed.
    state->Env->Variable()["this"] = std::weak_ptr(state);
    stack_.push_back(state);
    return *state;
}

}
