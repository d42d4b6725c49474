/*
 * Tells stderr of an item that isn't in use, then returns normally.
 */
#include "core/ObjectPool.h"
#include <cstdio>

void Container::detail::reportForeignPoolItem() { std::fputs("the item isn't in use\n", stderr); }
