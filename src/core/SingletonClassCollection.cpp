/*
 * Keeps the list of registered singleton classes, which `release` empties and `eachType` walks
 * through. Types are told apart by address, so each has to be one lasting object. A type on the
 * ignore list is not added, and so neither is reached.
 */
#include "core/SingletonClassCollection.h"
#include "core/Diagnostics.h"
#include <algorithm>
#include <vector>

// In order of creation, so that every run lets go in the same order.
static std::vector<const SingletonClassCollection::Type*> typeCollection_g;
static std::vector<const SingletonClassCollection::Type*> ignoreType_g;

static bool contains(const auto& types, const SingletonClassCollection::Type& type) {
    return std::find(types.begin(), types.end(), &type) != types.end();
}

void SingletonClassCollection::regist(const Type& type) {
    if (!contains(ignoreType_g, type) && !contains(typeCollection_g, type)) typeCollection_g.push_back(&type);
}

void SingletonClassCollection::unregist(const Type& type) { std::erase(typeCollection_g, &type); }

void SingletonClassCollection::registIgnoreType(const Type& type) {
    if (contains(ignoreType_g, type)) return;
    ignoreType_g.push_back(&type);
    unregist(type);
}

void SingletonClassCollection::release() {
    // Over a copy, because a type's `clear` may call `unregist`, which erases from the list.
    for (auto* type : std::vector(typeCollection_g)) type->clear();
    // Drops those that did not unregister themselves, such as a `Singleton` whose creation failed.
    typeCollection_g.clear();
}

int SingletonClassCollection::Count() { return int(typeCollection_g.size()); }

void SingletonClassCollection::eachType(const std::function<void(const Type&)>& action) {
    for (auto* type : std::vector(typeCollection_g)) {
        // A failed creation is registered too, and its null pointer would otherwise be thrown and
        // dereferenced.
        if (!type->instance()) continue;
        try {
            action(*type);
        } catch (...) {
            // an instance of another class, or an action that failed for this one
        }
    }
}

void detail::reportFailedSingleton(const char* text) { Diagnostics::Error::stop(text); }
