/*
 * Writes the message to the log, whatever the mode or queue flag.
 */
#include "ui/Toast.h"
#include "base/Log.h"

void Common::Toast::Root::show(Mode, std::string_view mes, bool) { base::log("Toast: " + std::string(mes)); }
