/*
 * Puts the game's cipher names in front of the AES and Base64 functions of base. The text forms
 * convert and pass on to the byte forms, so both directions end in one encryptAes or decryptAes
 * call.
 */
#include "platform/Cipher.h"
#include "base/Codec.h"
#include "base/Deployment.h"

using base::bytesOf;

namespace Trevok {

base::Bytes Cipher2::EncryptRJ128Byte(std::string_view key, std::string_view iv, base::ByteView plain) {
    return base::encryptAes(bytesOf(key), bytesOf(iv), plain);
}
std::string Cipher2::EncryptRJ128Base64(std::string_view key, std::string_view iv, base::ByteView plain) {
    return base::toBase64(EncryptRJ128Byte(key, iv, plain));
}
std::string Cipher2::EncryptRJ128(std::string_view key, std::string_view iv, std::string_view plain) {
    return EncryptRJ128Base64(key, iv, bytesOf(plain));
}
base::Bytes Cipher2::DecryptRJ128Byte(std::string_view key, std::string_view iv, std::string_view base64) {
    return base::decryptAes(bytesOf(key), bytesOf(iv), base::fromBase64(base64));
}
std::string Cipher2::DecryptRJ128(std::string_view key, std::string_view iv, std::string_view base64) {
    // The text is copied within this expression, while the decrypted bytes still exist.
    return std::string(base::textOf(DecryptRJ128Byte(key, iv, base64)));
}
base::Bytes Cipher::DecryptRJ128Byte(base::ByteView key, base::ByteView iv, base::ByteView cipher) {
    return base::decryptAes(key, iv, cipher);
}

}

std::string BlowFish::Encrypt_CTR(std::string_view plain) const {
    // The vector comes from the deployment and isn't stored with the text, so a text comes back
    // whole only under the same key and the same deviceFileIv.
    return Trevok::Cipher2::EncryptRJ128(key_, base::Deployment::get().deviceFileIv, plain);
}
std::string BlowFish::Decrypt_CTR(std::string_view cipher) const {
    return Trevok::Cipher2::DecryptRJ128(key_, base::Deployment::get().deviceFileIv, cipher);
}
