/*
 * Keeps the game's functions by name, each name with a short list of shapes sorted by form and
 * then by argument count. Binding writes a function's shape into a text key, and `Key` takes such
 * a key apart again to register, look up or remove. Merging shares another binder's functions and
 * notes their keys under a group name, by which they are later taken out. Calls go through `find`,
 * which needs no key and remembers the last name it found, so whatever erases an entry must reset
 * that memory.
 */
#include "script/FunctionBinder.h"
#include "base/Log.h"

namespace FunctionUtil {
namespace {

void refuse(std::string_view name) {
    base::logWarning("!!!!!! " + std::string(name) + " が多重に定義されています!!!!!!");
}

}

const ScrArg FunctionBinder::dummyArg_g;

// The name begins where the shape ends: no name begins with a digit or a capital.
FunctionBinder::Key::Key(std::string_view key) {
    size_t at = key.find_first_not_of("0123456789");
    // In a key of digits alone the search gives `npos`; cut to the length, it makes `substr` below
    // yield an empty name instead of throwing.
    at = std::min(at, key.size());
    bool result = key.starts_with('1');
    // The first digit tells of a result, the rest is the count: "12Tadd" gives 2, "110f" gives 10.
    // Any other count becomes 255.
    shape.argc = at == 2 ? static_cast<uint8_t>(key[1] - '0') : at == 3 && key.substr(1, 2) == "10" ? 10 : 255;
    char mark = at < key.size() ? key[at] : 0;
    if (mark == 'E' || mark == 'T') ++at;
    shape.form = mark == 'T'   ? (result ? Form::TypedResult : Form::Typed)
                 : mark == 'E' ? Form::Waiting
                               : (result ? Form::Result : Form::Nothing);
    // This is a view into the caller's text, so a `Key` must not outlive it.
    name = key.substr(at);
}

std::string FunctionBinder::createKey(std::string_view name, bool needRreturnValue, int argc, bool isEnumerator,
                                      bool isTemplateArg) {
    return (needRreturnValue ? "1" : "0") + std::to_string(argc) +
           (isTemplateArg  ? "T"
            : isEnumerator ? "E"
                           : "") +
           std::string(name);
}

// The key follows the form that `wrap` chose, not the bind method used: `bind` with two arguments
// and a result gives "12Tname", but `bindSA` with neither gives "00Tname".
std::optional<std::string> FunctionBinder::add(std::string_view name, ProxyRef proxy) {
    Form form = proxy->form();
    bool result = form != Form::Nothing && form != Form::Typed;
    bool typed = form == Form::Typed || form == Form::TypedResult;
    std::string key = createKey(name, result, proxy->argc(), form == Form::Waiting, typed);
    return regist(key, std::move(proxy));
}

std::optional<std::string> FunctionBinder::regist(std::string_view key, ProxyRef proxy) {
    Key parts(key);
    auto& shapes = collection_[std::string(parts.name)];
    auto at = std::lower_bound(shapes.begin(), shapes.end(), parts.shape, [](auto& b, Shape s) { return b.shape < s; });
    if (at != shapes.end() && at->shape == parts.shape) {
        refuse(key);
        return std::nullopt;
    }
    shapes.insert(at, {parts.shape, std::move(proxy)});
    change();
    return std::string(key);
}

void FunctionBinder::regist(std::string_view subBinderName, const FunctionBinder& binder) {
    if (subBinderList.contains(subBinderName)) return refuse(subBinderName);
    std::vector<std::string> keys;
    for (auto& [name, shapes] : binder.collection_) {
        for (auto& [shape, proxy] : shapes) {
            bool result = shape.form != Form::Nothing && shape.form != Form::Typed;
            bool typed = shape.form == Form::Typed || shape.form == Form::TypedResult;
            std::string key = createKey(name, result, shape.argc, shape.form == Form::Waiting, typed);
            // A key that is taken here is passed over and not listed, so removing the group leaves
            // the function that had it first. The check also means that `regist` has a key to give
            // back.
            if (!isExist(key)) keys.push_back(*regist(key, proxy));
        }
    }
    subBinderList.emplace(subBinderName, std::move(keys));
}

void FunctionBinder::unregist(std::string_view key) {
    Key parts(key);
    auto found = collection_.find(parts.name);
    if (found == collection_.end()) return;
    change();
    std::erase_if(found->second, [&](auto& bound) { return bound.shape == parts.shape; });
    if (!found->second.empty()) return;
    // `find` may still point to this entry. Inserting needs no such reset, as an unordered_map
    // doesn't move its elements when it grows.
    last_ = nullptr;
    collection_.erase(found);
}

void FunctionBinder::unbindFromSubBinderName(std::string_view subBinderName) {
    auto found = subBinderList.find(subBinderName);
    if (found == subBinderList.end()) return;
    for (auto& key : found->second) unregist(key);
    subBinderList.erase(found);
}

void FunctionBinder::clear() {
    change();
    last_ = nullptr;
    collection_.clear();
}

FunctionBinder::ProxyRef FunctionBinder::getProxy(std::string_view key) const {
    Key parts(key);
    auto found = collection_.find(parts.name);
    if (found == collection_.end()) return {};
    for (auto& [shape, proxy] : found->second) {
        if (shape == parts.shape) return proxy;
    }
    return {};
}

// A call asks whether there is such a function first, so the next look-up is often the same.
const FunctionBinder::Proxy* FunctionBinder::find(std::string_view name, int argc) const {
    if (!last_ || last_->first != name) {
        auto found = collection_.find(name);
        if (found == collection_.end()) return nullptr;
        last_ = &*found;
    }
    for (auto& [shape, proxy] : last_->second) { // few, and those to be preferred first
        // With "11f" and "01f" bound, one argument reaches "11f", since Result sorts before
        // Nothing. The pointer holds no count of its own.
        if (shape.argc == argc) return proxy.operator->();
    }
    return nullptr;
}

std::vector<std::string> FunctionBinder::names() const {
    std::vector<std::string> all;
    for (const auto& [name, shapes] : collection_) all.push_back(name);
    return all;
}

// Follows the order of shapes, so counts can repeat or fall: "12f" and "01f" give 2, 1.
std::vector<int> FunctionBinder::argcs(std::string_view name) const {
    std::vector<int> all;
    if (auto found = collection_.find(name); found != collection_.end())
        for (auto& [shape, proxy] : found->second) all.push_back(shape.argc);
    return all;
}

}
