#pragma once
#include "base/Value.h"
#include "engine/Routine.h"
#include "scenario/legacy/Cast.h"
#include <functional>
#include <map>
#include <optional>

namespace Script {

class Environment;

// The lines of scripts, by id and language.
class Messages {
public:
    explicit Messages(std::string language = "jp") : language_(std::move(language)) {}
    std::string add(const std::string& prefix, std::string text); // its id
    bool isExist(const std::string& id) const { return collection_.contains(id); }
    std::string getMessage(const std::string& id, const Environment& scope) const; // with its variables filled in
    static std::string replaseVariable(const std::string& text, const Environment& scope);

    base::Value serialize() const; // a line feed is "\n" in files
    void load(const base::Value& file);
    void bind(const base::Value& file); // ends at the first id that is known
    void clear();

private:
    using Texts = std::map<std::string, std::string>;
    std::map<std::string, Texts> collection_;
    std::vector<std::string> order_;
    std::string language_;
};

// What a script can call: by name, number of arguments, and whether it gives something. The first binding stays.
class Functions {
public:
    using Arguments = std::vector<Value>;
    using Answer = engine::RoutineOf<Value>; // of one that waits
    struct Proxy {
        std::function<Value(const Arguments&)> call;
        std::function<Answer(Arguments)> wait = {};
    };

    static std::string createKey(const std::string& name, bool needsValue, size_t count) {
        return (needsValue ? "1" : "0") + std::to_string(count) + name;
    }
    std::optional<std::string> regist(const std::string& key, Proxy proxy);
    void unregist(const std::string& key) { collenction_.erase(key); }
    const Proxy* getProxy(const std::string& key) const;
    void clear() { collenction_.clear(); }

    // With arguments that are converted to what the function takes. One that gives an `Answer` makes the script wait.
    template <class R, class... A>
    std::optional<std::string> bind(const std::string& name, std::function<R(A...)> function) {
        const std::string key = createKey(name, !std::is_void_v<R>, sizeof...(A));
        return regist(key, proxyOf(std::move(function), std::index_sequence_for<A...>()));
    }
    template <class F>
    std::optional<std::string> bind(const std::string& name, F function) {
        return bind(name, std::function(std::move(function)));
    }

private:
    template <class R, class... A, size_t... I>
    static Proxy proxyOf(std::function<R(A...)> f, std::index_sequence<I...>) {
        if constexpr (std::is_same_v<R, Answer>) {
            return {{}, [f](Arguments a) { return f(Cast::auto_cast<std::decay_t<A>>(a.at(I))...); }};
        } else {
            return {[f]([[maybe_unused]] const Arguments& a) -> Value {
                if constexpr (std::is_void_v<R>)
                    return f(Cast::auto_cast<std::decay_t<A>>(a.at(I))...), Value();
                else
                    return Value(f(Cast::auto_cast<std::decay_t<A>>(a.at(I))...));
            }};
        }
    }
    std::map<std::string, Proxy> collenction_;
};

// Variables, functions, labels and messages of a scope. What it lacks is looked for in those around it.
class Environment {
public:
    using Variables = std::map<std::string, Value>;
    using Labels = std::map<std::string, Node>;

    Environment() = default;
    Environment(bool isSharedVariables, bool isSharedFunctions); // those of the whole process
    explicit Environment(std::shared_ptr<Environment> parent);

    Script::Functions& Functions() const { return *functions_; }
    Variables& Variable() const { return *variables_; }
    Labels& Label() { return labels_; }
    const std::shared_ptr<Messages>& Message();
    void Message(std::shared_ptr<Messages> messages) { messages_ = std::move(messages); }

    Value getVariable(const std::string& name) const;       // the first that holds something
    void setVariable(const std::string& name, Value value); // where the name is known, else here
    const Functions::Proxy* getFuncsiton(const std::string& key) const;
    std::optional<std::string> getMessages(const std::string& id) const;
    Node getLabel(const std::string& name) const;

private:
    template <class Find>
    auto search(Find&& find) const -> decltype(find(*this)) {
        for (const Environment* scope = this; scope; scope = scope->parent_.get())
            if (auto found = find(*scope)) return found;
        return {};
    }
    std::shared_ptr<Script::Functions> functions_ = std::make_shared<Script::Functions>();
    std::shared_ptr<Variables> variables_ = std::make_shared<Variables>();
    Labels labels_;
    std::shared_ptr<Messages> messages_;
    std::shared_ptr<Environment> parent_;
};

// Where a block stands.
class State {
public:
    Node Pc; // the statement to run next; none at the end
    std::shared_ptr<Environment> Env;
    int Depth = 0;
    bool CompareFlag = false; // of the last "if", for an "else"

    bool next();
};

class StateStack {
public:
    explicit StateStack(Node pc, std::shared_ptr<Environment> env) { push(std::move(pc), std::move(env)); }
    State* peek() const { return stack_.back().get(); }
    State& push(Node pc, std::shared_ptr<Environment> env);
    void pop() { // the first one stays
        if (stack_.size() > 1) stack_.pop_back();
    }

private:
    std::vector<std::shared_ptr<State>> stack_;
};

}
