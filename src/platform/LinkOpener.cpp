/*
 * Hands an address to the system only if its scheme is on the caller's list; otherwise it logs the
 * scheme and returns false. Mails are built as a mailto address and take the same way through
 * open.
 */
#include "platform/LinkOpener.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/machine/Device.h"
#include <initializer_list>

namespace {

// What stands before the first colon, in lower case; empty where the address has no scheme.
std::string schemeOf(const std::string& address) {
    std::string scheme = base::toLower(address.substr(0, address.find(':')));
    bool fits = scheme.size() < address.size() &&
                scheme.find_first_not_of("abcdefghijklmnopqrstuvwxyz0123456789+-.") == std::string::npos;
    return fits ? scheme : "";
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
bool LinkOpener::writeMail(const std::string& recipient, const std::string& subject, const std::string& body) {
    // Subject and body are encoded, so that an "&" in one of them doesn't begin a new field.
    return open("mailto:" + recipient + "?subject=" + base::toUrlPart(subject) + "&body=" + base::toUrlPart(body));
}
