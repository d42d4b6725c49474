#include "platform/LinkOpener.h"
#include "base/Log.h"
#include "engine/Device.h"
#include <cctype>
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

// As a part of an address.
std::string escaped(const std::string& text) {
    std::string out;
    for (unsigned char c : text) {
        const bool isPlain = std::isalnum(c) || c == '-' || c == '.' || c == '_' || c == '~';
        if (isPlain)
            out += char(c);
        else
            out += {'%', "0123456789ABCDEF"[c >> 4], "0123456789ABCDEF"[c & 15]};
    }
    return out;
}

}

bool LinkOpener::open(const std::string& address) {
    return openOneOf(address, {"http", "https", "mailto", "market", "line"});
}
bool LinkOpener::openFromPage(const std::string& address) { return openOneOf(address, {"http", "https", "mailto"}); }
bool LinkOpener::writeMail(const std::string& recipient, const std::string& subject, const std::string& body) {
    return open("mailto:" + recipient + "?subject=" + escaped(subject) + "&body=" + escaped(body));
}
