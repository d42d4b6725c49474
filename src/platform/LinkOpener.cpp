#include "platform/LinkOpener.h"
#include "base/Log.h"
#include "engine/Device.h"
#include <initializer_list>

namespace {

// The letters before the first colon, in lower case; empty where the address has no scheme.
std::string schemeOf(const std::string& address) {
    std::string scheme;
    for (char c : address) {
        if (c == ':') return scheme;
        if (c >= 'A' && c <= 'Z') c = char(c + 32);
        bool fits =
            (c >= 'a' && c <= 'z') || (!scheme.empty() && ((c >= '0' && c <= '9') || c == '+' || c == '-' || c == '.'));
        if (!fits) return {};
        scheme += c;
    }
    return {};
}

bool openOneOf(const std::string& address, std::initializer_list<const char*> schemes) {
    std::string scheme = schemeOf(address);
    for (const char* allowed : schemes) {
        if (scheme != allowed) continue;
        engine::device().openLink(address);
        return true;
    }
    base::logWarning("A link of the kind \"" + scheme + "\" isn't opened.");
    return false;
}

}

bool LinkOpener::open(const std::string& address) {
    return openOneOf(address, {"http", "https", "mailto", "market", "line"});
}
bool LinkOpener::openFromPage(const std::string& address) { return openOneOf(address, {"http", "https", "mailto"}); }
