#pragma once
#include <string>

namespace base {

// From now on, a crash leaves the functions in which it happened in this file, and on stderr. Programs with sanitizers
// tell more by themselves.
void tellCrashes(const std::string& file);

}
