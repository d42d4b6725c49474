/*
 * Keeps the list of classes with a service and clears them all on release. Entries are compared by
 * address, so a class must hand in the same `Type` object each time.
 */
#include "core/ServiceLocatorClassCollection.h"
#include "core/Diagnostics.h"
#include "engine/Report.h"

// In order of creation, so that every run lets go in the same order.
static std::vector<const ServiceLocatorClassCollection::Type*> typeCollection_g;

void ServiceLocatorClassCollection::regist(const Type& type) {
    // A class that registers again keeps its first place in the order.
    if (std::find(typeCollection_g.begin(), typeCollection_g.end(), &type) == typeCollection_g.end())
        typeCollection_g.push_back(&type);
}

void ServiceLocatorClassCollection::unregist(const Type& type) { std::erase(typeCollection_g, &type); }

void ServiceLocatorClassCollection::release() {
    // Walks a copy, because `clear` calls `unregist`, which erases from the list itself.
    for (auto* type : std::vector(typeCollection_g)) {
        try {
            type->clear();
        } catch (...) {
            Diagnostics::Error::warn("error in ServiceLocator=>T.clear() : T=" + type->info().simpleName +
                                     "\ne.Message=" + engine::textOf(std::current_exception()));
        }
    }
    typeCollection_g.clear();
}

int ServiceLocatorClassCollection::Count() { return int(typeCollection_g.size()); }
