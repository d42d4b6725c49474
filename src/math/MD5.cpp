/*
 * Turns each input straight into its hex digest, so nothing builds up between calls.
 */
#include "math/MD5.h"
#include "base/Codec.h"

namespace PMath {

MD5& MD5::inputData(std::string_view values) { return hash_ = base::md5Name(values).hex(), *this; }
// Goes by bytes, as the text overload hashes UTF-16LE.
MD5& MD5::inputDataUTF8(std::string_view values) { return inputData(base::bytesOf(values)); }
MD5& MD5::inputData(base::ByteView values) { return hash_ = base::md5(values).hex(), *this; }
void MD5::makeHashString(base::ByteView bytes) { hash_ = base::toHex(bytes); }

}
