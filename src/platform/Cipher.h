#pragma once
#include "base/Bytes.h"
#include <string>
#include <string_view>

// AES-256-CBC with PKCS#7 under the names that the game uses. Keys and vectors given as texts count by their UTF-8
// bytes. All of them throw on bytes that were not enciphered this way.
namespace Trevok {

struct Cipher2 {
    static base::Bytes EncryptRJ128Byte(std::string_view key, std::string_view iv, base::ByteView plain);
    static std::string EncryptRJ128Base64(std::string_view key, std::string_view iv, base::ByteView plain);
    static std::string EncryptRJ128(std::string_view key, std::string_view iv, std::string_view plain);
    static base::Bytes DecryptRJ128Byte(std::string_view key, std::string_view iv, std::string_view base64);
    static std::string DecryptRJ128(std::string_view key, std::string_view iv, std::string_view base64);
};

struct Cipher {
    static base::Bytes EncryptRJ128Byte(std::string_view prm_key, std::string_view prm_iv, base::ByteView toEncrypt) {
        return Cipher2::EncryptRJ128Byte(prm_key, prm_iv, toEncrypt);
    }
    static base::Bytes DecryptRJ128Byte(std::string_view prm_key, std::string_view prm_iv, std::string_view base64) {
        return Cipher2::DecryptRJ128Byte(prm_key, prm_iv, base64);
    }
    static base::Bytes DecryptRJ128Byte(base::ByteView prm_key, base::ByteView prm_iv, base::ByteView cipher);
};

}

// Texts under one key, as Base64. Neither Blowfish nor counter mode, whatever the names say: stored texts depend on it.
class BlowFish {
public:
    explicit BlowFish(std::string key) : key_(std::move(key)) {}
    std::string Encrypt_CTR(std::string_view plain) const;
    std::string Decrypt_CTR(std::string_view cipher) const;

private:
    std::string key_;
};
