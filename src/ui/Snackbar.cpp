/*
 * Writes the message to the log; the queue flag changes nothing.
 */
#include "ui/Snackbar.h"
#include "base/Log.h"

void Common::Snackbar::Root::show(std::string_view mes, bool) { base::log("Snackbar: " + std::string(mes)); }
