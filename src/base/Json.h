#pragma once
#include "base/Value.h"
#include <optional>

namespace base {

// Members keep their order; of two with one name the later one's value counts. A number with neither point nor exponent
// is an int64, any other a double. A closing NUL is ignored. Throws FormatError with the place.
Value readJson(std::string text);

// For files that people write, where two members of one name are a mistake: the first such name, and its byte.
std::optional<std::pair<std::string, size_t>> keyGivenTwice(const std::string& text);

// Without blanks. WrongKind for bytes, objects and extension pairs, which JSON can't tell.
std::string writeJson(const Value& value);

}
