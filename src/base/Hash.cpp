#include "base/Hash.h"

namespace base {

std::string Md5::hex() const {
    std::string out;
    for (uint8_t byte : bytes) {
        out += "0123456789abcdef"[byte >> 4];
        out += "0123456789abcdef"[byte & 15];
    }
    return out;
}

}
