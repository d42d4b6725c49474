/*
 * Gives an MD5 its text form through the shared hex encoder.
 */
#include "base/Hash.h"
#include "base/Codec.h"

namespace base {

std::string Md5::hex() const { return toHex(bytes); }

}
