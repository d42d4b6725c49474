#pragma once
#include "base/Bytes.h"

namespace base {
class Value;
}
struct x509_st;

// What client and server put on the line. Whatever can't be opened throws a std::exception.
namespace WebApi::Wire {

// AES-256 in CBC mode with PKCS#7 padding. Both are plain texts, of 32 and 16 bytes.
struct Key {
    std::string key;
    std::string iv;
};

// A request's body: the ciphertext of one MessagePack document. A request without a map sends nil.
base::Bytes sealRequest(const base::Value& map, const Key& key);
base::Value openRequest(base::ByteView body, const Key& key);

// An answer's body: Base64 of MessagePack, ciphered first when the header below says so, and possibly a gzip stream of
// all that.
constexpr const char* cipherHeader = "x-compress-encrypt"; // its value is "cipher"
std::string sealAnswer(base::ByteView messagePack, const Key& key, bool ciphered = true);
base::Value openAnswer(base::ByteView body, const Key& key, bool ciphered);
base::Bytes openAnswerBytes(base::ByteView body, const Key& key, bool ciphered); // but for the unpacking

// What a pin names: the SHA-256 of a certificate's signature value, as 64 uppercase hexadecimal digits.
std::string certificateDigest(const x509_st& certificate);
std::string certificateDigest(std::string_view pem); // of the first certificate in the text

}
