/*
 * Makes random bytes and password digests with OpenSSL, throwing where it fails; a password is
 * checked by digesting it again with the same salt.
 */
#include "server/Secret.h"
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace server {

base::Bytes Secret::random(size_t size) {
    base::Bytes bytes(size);
    if (RAND_bytes(bytes.data(), int(size)) != 1) throw std::runtime_error("no random numbers");
    return bytes;
}

// Changing the size, the rounds or the hash makes digests kept from before match no password.
base::Bytes Secret::digest(std::string_view password, base::ByteView salt) {
    base::Bytes out(32);
    if (PKCS5_PBKDF2_HMAC(password.data(), int(password.size()), salt.data(), int(salt.size()), 100'000, EVP_sha256(),
                          int(out.size()), out.data()) != 1)
        throw std::runtime_error("no digest");
    return out;
}

bool Secret::isSame(base::ByteView expected, std::string_view password, base::ByteView salt) {
    const base::Bytes given = digest(password, salt);
    // The sizes must agree first, as CRYPTO_memcmp reads given.size() bytes from both.
    return expected.size() == given.size() && CRYPTO_memcmp(given.data(), expected.data(), given.size()) == 0;
}

}
