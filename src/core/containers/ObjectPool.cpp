/*
 * Reports an item that ObjectPool::free didn't find among those in use.
 */
#include "core/containers/ObjectPool.h"
#include "core/Diagnostics.h"

void Container::detail::reportForeignPoolItem() { Diagnostics::Error::stop("the item isn't in use"); }
