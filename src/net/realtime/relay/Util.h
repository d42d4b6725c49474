#pragma once
#include "base/Bytes.h"

namespace Vell::Library {

struct Util {
    // The 16 bytes in the order of the text, "00112233-4455-…". Throws std::invalid_argument for anything else.
    static base::Bytes GuidToUUIDBytes(std::string_view guid);
    static int GetTimestamp(); // seconds since 1970, on a clock that nobody sets
};

}
