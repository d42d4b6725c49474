/*
 * Passes misuse of the pooled list on to Diagnostics, as stop or warning.
 */
#include "core/containers/LinkedListWithPool.h"
#include "core/Diagnostics.h"

namespace Container::detail {

void reportPooledListMisuse() { Diagnostics::Error::stop(""); }
void warnAlreadyRemoved() { Diagnostics::Error::warn("the node is already removed!!"); }

}
