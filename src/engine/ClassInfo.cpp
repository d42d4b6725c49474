/*
 * Keeps the program's one table of classes and answers questions by name, type and ancestry.
 * `of<T>()` fills a ClassInfo and passes it to enter(), which names, numbers and indexes it;
 * find() and all() then hand out pointers to that single entry. Ancestry is read from the type
 * information of the Itanium C++ ABI, so bases that were never entered are found too.
 */
#include "engine/ClassInfo.h"
#include "base/Log.h"
#include <cxxabi.h>
#include <memory>
#include <typeindex>
#include <unordered_map>

namespace engine {
namespace {

struct Registry {
    std::vector<const ClassInfo*> all;
    std::vector<std::unique_ptr<ClassInfo>> owned;
    std::unordered_map<std::string, const ClassInfo*> byName, bySimpleName;
    std::unordered_map<std::type_index, const ClassInfo*> byType;
};

// Built on first use: COMPONENT enters classes from static initialisers of many .cpp files, whose
// order among each other is not defined.
Registry& registry() {
    static Registry registry;
    return registry;
}

// Depth first: a base is followed by its own ancestors before its next sibling, and one reached
// along two paths is listed twice. A class without bases matches neither cast and adds nothing.
void addBases(const std::type_info& type, std::vector<const std::type_info*>& out) {
    if (auto* one = dynamic_cast<const abi::__si_class_type_info*>(&type)) {
        out.push_back(one->__base_type);
        addBases(*one->__base_type, out);
    } else if (auto* many = dynamic_cast<const abi::__vmi_class_type_info*>(&type)) {
        for (unsigned i = 0; i < many->__base_count; ++i) {
            const std::type_info* base = many->__base_info[i].__base_type;
            out.push_back(base);
            addBases(*base, out);
        }
    }
}

}

std::string ClassInfo::nameOf(std::type_index type) {
    int status = 0;
    char* plain = abi::__cxa_demangle(type.name(), nullptr, nullptr, &status);
    std::string text = status == 0 ? plain : type.name();
    free(plain);
    std::string name;
    for (size_t i = 0; i < text.size(); ++i) {
        // An underscore at the end of a name part is dropped: "Pages::Frame_::HomeTop" becomes
        // "Pages.Frame.HomeTop".
        bool wordEnds = i + 1 == text.size() || text[i + 1] == ':' || text[i + 1] == '<' || text[i + 1] == '>' ||
                        text[i + 1] == ',';
        if (text.compare(i, 2, "::") == 0) {
            name += '.';
            ++i;
        } else if (text[i] != '_' || !wordEnds) {
            name += text[i];
        }
    }
    constexpr std::string_view own = "engine.";
    // Erases from the left and ends at the first match that is the tail of a longer word, such as
    // "myengine.".
    for (size_t at; (at = name.find(own)) != std::string::npos && (at == 0 || !isalnum(name[at - 1]));)
        name.erase(at, own.size());
    return name;
}

const ClassInfo& ClassInfo::enter(ClassInfo info) {
    Registry& r = registry();
    info.name = nameOf(*info.type);
    info.number = int(r.all.size());
    // The last dot is sought before any '<', so dots in template arguments don't count:
    // "Pages.Box<Other.Item>" gives "Box<Other.Item>".
    size_t end = info.name.find('<');
    size_t dot = info.name.rfind('.', end);
    info.simpleName = dot == std::string::npos ? info.name : info.name.substr(dot + 1);
    // Allocated singly, so the address stays good while the vectors grow; `of<T>()` keeps a
    // reference to it.
    auto owned = std::make_unique<ClassInfo>(std::move(info));
    const ClassInfo* entry = owned.get();
    r.owned.push_back(std::move(owned));
    r.all.push_back(entry);
    r.byName.emplace(entry->name, entry);
    // emplace keeps the first entry: a later class with the same simple name is found by its full
    // name only.
    r.bySimpleName.emplace(entry->simpleName, entry);
    r.byType.emplace(*entry->type, entry);
    return *entry;
}

const ClassInfo* ClassInfo::find(std::string_view name) {
    Registry& r = registry();
    std::string key(name);
    if (auto it = r.byName.find(key); it != r.byName.end()) return it->second;
    if (auto it = r.bySimpleName.find(key); it != r.bySimpleName.end()) return it->second;
    return nullptr;
}

const ClassInfo* ClassInfo::find(const std::type_info& type) {
    Registry& r = registry();
    auto it = r.byType.find(type);
    return it == r.byType.end() ? nullptr : it->second;
}

const std::vector<const ClassInfo*>& ClassInfo::all() { return registry().all; }

std::vector<const std::type_info*> ClassInfo::bases() const {
    std::vector<const std::type_info*> out;
    addBases(*type, out);
    return out;
}

bool ClassInfo::isA(const std::type_info& other) const {
    if (*type == other) return true;
    static std::unordered_map<const ClassInfo*, std::unordered_map<std::type_index, bool>> known;
    // The bases are walked once per pair of class and type. bases() doesn't touch this cache, so
    // `it` stays valid during the loop.
    auto [it, fresh] = known[this].try_emplace(other, false);
    if (fresh) {
        for (const std::type_info* base : bases()) it->second |= *base == other;
    }
    return it->second;
}

}
