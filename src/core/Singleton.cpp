#include "core/Singleton.h"
#include "base/NullReference.h"
#include "engine/Stream.h"
#include "engine/World.h"

void detail::throwNullSingleton() { throw base::NullReference("there is no instance"); }

void detail::releaseAtEndOfFrame(std::shared_ptr<void> instance) {
    if (engine::World::InstanceOrNull()) engine::frameEnd().subscribe([instance](engine::Unit) {});
}

// Before the program's own end, which would take them in any order.
static const engine::World::AtEnd singletons_g{SingletonClassCollection::release};
