#pragma once
#include <string>

// The one way from the game to the system's link handler. The address goes there as it is, as one argument and never
// through a shell; without a display it is only recorded.
class LinkOpener {
public:
    // From our own code: also the store's and messengers' links.
    static bool open(const std::string& address);
    // From a web page: http, https and mailto, nothing else.
    static bool openFromPage(const std::string& address);
    // A new message in the mail program.
    static bool writeMail(const std::string& recipient, const std::string& subject, const std::string& body);
};
