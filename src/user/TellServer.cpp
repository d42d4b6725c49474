/*
 * Logs the path of a call and drops its values, which stay unnamed because nothing reads them.
 */
#include "user/TellServer.h"
#include "base/Log.h"

void UserData::tellServer(std::string_view path, const base::Value&) {
    base::log("not sent yet: " + std::string(path));
}
