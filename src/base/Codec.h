#pragma once
#include "base/Bytes.h"
#include "base/Hash.h"
#include <array>
#include <memory>
#include <stdexcept>

// Ciphers, digests and packed forms of bytes. All of it may run on any thread.
namespace base {

// What is wrong with the bytes; it never quotes a key or a text.
struct CodecError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// AES in CBC mode with PKCS#7 padding. The key has 32 bytes (16 and 24 work too), the vector 16.
Bytes encryptAes(ByteView key, ByteView vector, ByteView plain);
Bytes decryptAes(ByteView key, ByteView vector, ByteView cipher);

using Sha256 = std::array<uint8_t, 32>;
Sha256 sha256(ByteView bytes);
Sha256 hmacSha256(ByteView key, ByteView bytes);
Md5 md5(ByteView bytes);
std::string toHex(ByteView bytes); // lower-case

// The usual CRC-32 of bytes; to go on, pass the last result.
uint32_t crc32(ByteView bytes, uint32_t before = 0);

std::string toBase64(ByteView bytes);
Bytes fromBase64(std::string_view text); // blanks and line ends are ignored

constexpr size_t unpackLimit = 256 << 20; // a few bytes can unfold to gigabytes; beyond this that is an error
Bytes gzip(ByteView bytes);
Bytes gunzip(ByteView packed, size_t limit = unpackLimit);
bool isGzip(ByteView bytes);
Bytes zlib(ByteView bytes);
Bytes unzlib(ByteView packed, size_t limit = unpackLimit);

// A zlib stream that is sent while it is written: what `add` returns can be read at once.
class ZlibStream {
public:
    explicit ZlibStream(int level = 9);
    ZlibStream(ZlibStream&&) noexcept;
    ZlibStream& operator=(ZlibStream&&) noexcept;
    ~ZlibStream();
    Bytes add(ByteView bytes);
    Bytes end();

private:
    struct State;
    std::unique_ptr<State> state_;
};

}
