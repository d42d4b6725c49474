/*
 * Cuts UTF-8 text into pieces measured in UTF-16 units, going through UTF-16 and back.
 */
#include "core/containers/LinqExtensions.h"
#include "base/Text.h"

namespace System::Linq {

std::vector<std::string> SubstringAtCount(std::string_view text, int count) {
    std::vector<std::string> pieces;
    if (count < 1) return pieces;
    std::u16string units = base::toUtf16(text);
    for (size_t at = 0; at < units.size();) {
        size_t end = std::min(at + count, units.size());
        // The unit at the cut is a low surrogate: with count 1, a surrogate pair gives one piece
        // of two units.
        if (end < units.size() && units[end] >= 0xDC00 && units[end] < 0xE000) ++end;
        pieces.push_back(base::toUtf8(std::u16string_view(units).substr(at, end - at)));
        at = end;
    }
    return pieces;
}

}
