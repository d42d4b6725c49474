/*
 * The defaults of a localizer: each line exists but is empty, and still goes through
 * renderMessage_, which must be set first.
 */
#include "script/runtime/BCMessageLocalizer.h"

namespace Fennic {

bool BCMessageLocalizer::isExistString(const std::string&, int) const { return true; }

std::string BCMessageLocalizer::getMessage(const std::string&, int) const { return ""; }

engine::Routine BCMessageLocalizer::procedureMessage(const std::string& prefix, int id) {
    return renderMessage_(getMessage(prefix, id));
}

}
