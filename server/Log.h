#pragma once
#include <string>

namespace server {

// One line each on the standard output, which belongs to the server's folder. Tests read both.
void logRequest(const std::string& text); // "request …"
void logError(const std::string& text);   // "error …": fails a walk

}
