/*
 * Puts one misuse message on stderr; the other hook does nothing.
 */
#include "core/LinkedListWithPool.h"
#include <cstdio>

namespace Container::detail {

void reportPooledListMisuse() { std::fputs("added beside a removed node\n", stderr); }
void warnAlreadyRemoved() {}

}
