/*
 * Turns bytes into other bytes or text through OpenSSL and zlib, with Base64 and hex written out
 * by hand. Both AES directions share runAes, which keeps one context for each thread. Packing
 * borrows a Packer from a pool under a mutex, one pool for gzip and one for zlib, while both
 * unpackers share one loop with a size limit. ZlibStream carries its deflate state from call to
 * call until its end.
 */
#include "base/Codec.h"
#include <mutex>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <zlib.h>

namespace base {
namespace {

struct FreeCipher {
    void operator()(EVP_CIPHER_CTX* c) const { EVP_CIPHER_CTX_free(c); }
};

Bytes runAes(bool encrypt, ByteView key, ByteView vector, ByteView in) {
    const EVP_CIPHER* kind = key.size() == 32   ? EVP_aes_256_cbc()
                             : key.size() == 24 ? EVP_aes_192_cbc()
                             : key.size() == 16 ? EVP_aes_128_cbc()
                                                : nullptr;
    if (!kind || vector.size() != 16) throw CodecError("The key or the vector of a cipher has a wrong length.");
    // OpenSSL counts in int here, and the output can be 16 bytes longer than the input.
    if (in.size() > INT32_MAX - 16) throw CodecError("The bytes are too many for one cipher text.");
    thread_local std::unique_ptr<EVP_CIPHER_CTX, FreeCipher> context(EVP_CIPHER_CTX_new());
    // The padding adds 1 to 16 bytes: 5 bytes become 16, and 16 become 32.
    Bytes out(in.size() + 16);
    int size = 0, rest = 0;
    // The last step writes behind the `size` bytes of the update. When decrypting, it also checks
    // the padding, which is where a wrong key usually shows.
    bool good = EVP_CipherInit_ex(context.get(), kind, nullptr, key.data(), vector.data(), encrypt) &&
                EVP_CipherUpdate(context.get(), out.data(), &size, in.data(), static_cast<int>(in.size())) &&
                EVP_CipherFinal_ex(context.get(), out.data() + size, &rest);
    // This comes before the throw, so that a failed run resets the thread's context too.
    EVP_CIPHER_CTX_reset(context.get()); // no key stays behind
    if (!good) throw CodecError("The bytes are no cipher text under this key.");
    out.resize(size + rest);
    return out;
}

// For zlib, 15 means a window of 32 KB, and 16 on top asks for the gzip wrapping.
constexpr int gzipWindow = 15 + 16, zlibWindow = 15;

struct Packer {
    z_stream z{};
    explicit Packer(int window) {
        if (deflateInit2(&z, Z_DEFAULT_COMPRESSION, Z_DEFLATED, window, 8, Z_DEFAULT_STRATEGY) != Z_OK)
            throw std::bad_alloc();
    }
    ~Packer() { deflateEnd(&z); }
};

Bytes pack(ByteView in, Packer& packer) {
    z_stream& z = packer.z;
    // A pooled packer still holds its last stream; the reset keeps its memory and settings.
    deflateReset(&z);
    // The bound is large enough for a single deflate call with Z_FINISH to end the stream.
    Bytes out(deflateBound(&z, in.size()));
    z.next_in = const_cast<uint8_t*>(in.data());
    z.avail_in = static_cast<uInt>(in.size());
    z.next_out = out.data();
    z.avail_out = static_cast<uInt>(out.size());
    // zlib's counters have 32 bits; half of that leaves room for the bound. Beyond it deflate is
    // skipped, and the state leads to the throw below.
    int state = in.size() > UINT32_MAX / 2 ? Z_BUF_ERROR : deflate(&z, Z_FINISH);
    out.resize(z.total_out);
    if (state != Z_STREAM_END) throw CodecError("The bytes are too many to pack.");
    return out;
}

// A packer has a quarter of a megabyte, which takes longer to make than most assets to pack: so it is kept for the next
// one, of whatever thread. There are as many as were ever needed at once.
class Packers {
public:
    explicit Packers(int window) : window_(window) {}

    Bytes pack(ByteView in) {
        // The packer belongs to this call alone, so packing needs no lock. If it throws, the
        // packer is destroyed instead of going back to the pool.
        std::unique_ptr<Packer> packer = take();
        Bytes out = base::pack(in, *packer);
        std::lock_guard lock(mutex_);
        idle_.push_back(std::move(packer));
        return out;
    }

private:
    std::unique_ptr<Packer> take() {
        std::unique_lock lock(mutex_);
        if (idle_.empty()) {
            // Others needn't wait at the mutex while a new packer allocates its memory.
            lock.unlock();
            return std::make_unique<Packer>(window_);
        }
        std::unique_ptr<Packer> packer = std::move(idle_.back());
        idle_.pop_back();
        return packer;
    }

    const int window_;
    std::mutex mutex_;
    std::vector<std::unique_ptr<Packer>> idle_;
};

Bytes unpack(ByteView in, int window, size_t limit) {
    if (in.size() > UINT32_MAX) throw CodecError("The packed bytes are too many.");
    z_stream z{};
    if (inflateInit2(&z, window) != Z_OK) throw std::bad_alloc();
    z.next_in = const_cast<uint8_t*>(in.data());
    z.avail_in = static_cast<uInt>(in.size());
    size_t told = 0; // gzip closes with the length of what it holds
    // A gzip header has 10 bytes and the trailer 8, so anything shorter has no length to read.
    if (window == gzipWindow && in.size() >= 18) {
        for (size_t i = 0; i < 4; ++i) told |= static_cast<size_t>(in[in.size() - 4 + i]) << 8 * i;
        // Deflate reaches about 1032 to 1 at best: 100 bytes that claim 200000 give 193, more than
        // 100, so the claim is dropped.
        if (told / 1032 > in.size()) told = 0; // nothing packs so well
    }
    Bytes out;
    const char* fault = nullptr;
    for (int state = Z_OK; state != Z_STREAM_END && !fault;) {
        // The output about doubles each round, by steps of 1 KB to 64 MB: 1000 packed bytes get
        // 3000, then 6000, then 12000 in all.
        size_t have = out.size(), room = std::clamp<size_t>(std::max(have, in.size() * 3), 1024, 64 << 20);
        // The length is only a first guess. With several gzip files in a row it is that of the
        // last one, and the loop grows the output as usual.
        if (have == 0 && told) room = told + 1;
        out.resize(std::min(have + room, limit + 1)); // one more than allowed tells that there is more
        z.next_out = out.data() + have;
        z.avail_out = static_cast<uInt>(out.size() - have);
        state = inflate(&z, Z_NO_FLUSH);
        out.resize(out.size() - z.avail_out);
        // With input that ends too early, inflate at last makes no progress and returns
        // Z_BUF_ERROR, which ends the loop here.
        if (state != Z_OK && state != Z_STREAM_END) fault = "The packed bytes are damaged or cut off.";
        if (out.size() > limit) fault = "The packed bytes unfold to more than is allowed.";
        // Bytes after the end that don't start another gzip file are ignored. The limit holds for
        // all the strung files together.
        bool another = state == Z_STREAM_END && !fault && window == gzipWindow && isGzip({z.next_in, z.avail_in});
        if (another) state = inflateReset(&z); // gzip files may be strung together
    }
    inflateEnd(&z);
    if (fault) throw CodecError(fault);
    return out;
}

}

Bytes encryptAes(ByteView key, ByteView vector, ByteView plain) { return runAes(true, key, vector, plain); }
Bytes decryptAes(ByteView key, ByteView vector, ByteView cipher) { return runAes(false, key, vector, cipher); }

Sha256 sha256(ByteView bytes) {
    Sha256 out;
    EVP_Digest(bytes.data(), bytes.size(), out.data(), nullptr, EVP_sha256(), nullptr);
    return out;
}

Sha256 hmacSha256(ByteView key, ByteView bytes) {
    Sha256 out;
    HMAC(EVP_sha256(), key.data() ? key.data() : reinterpret_cast<const uint8_t*>(""), static_cast<int>(key.size()),
         bytes.data(), bytes.size(), out.data(), nullptr);
    return out;
}

Md5 md5(ByteView bytes) {
    Md5Stream md5;
    for (uint8_t byte : bytes) md5.add(byte);
    return md5.end();
}

std::string toHex(ByteView bytes) {
    std::string out;
    out.reserve(bytes.size() * 2);
    for (uint8_t byte : bytes) {
        out += "0123456789abcdef"[byte >> 4];
        out += "0123456789abcdef"[byte & 15];
    }
    return out;
}

uint32_t crc32(ByteView bytes, uint32_t before) {
    // zlib answers a null pointer with its start value, which would lose `before` on an empty
    // view; so a real pointer goes in with length 0.
    return static_cast<uint32_t>(
        crc32_z(before, bytes.data() ? bytes.data() : reinterpret_cast<const uint8_t*>(""), bytes.size()));
}

std::string toBase64(ByteView bytes) {
    static constexpr char letters[] = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";
    // Filled with '=' beforehand: the loop overwrites one letter more than the group has bytes,
    // and what remains is the padding. The byte 0x4D alone gives "TQ==".
    std::string out((bytes.size() + 2) / 3 * 4, '=');
    size_t to = 0;
    for (size_t at = 0; at < bytes.size(); at += 3) {
        size_t count = std::min<size_t>(bytes.size() - at, 3);
        uint32_t three = bytes[at] << 16 | (count > 1 ? bytes[at + 1] << 8 : 0) | (count > 2 ? bytes[at + 2] : 0);
        for (size_t i = 0; i <= count; ++i) out[to + i] = letters[three >> (18 - 6 * i) & 63];
        to += 4;
    }
    return out;
}

Bytes fromBase64(std::string_view text) {
    // Letters map to 0 to 63; -1 marks a foreign character, -2 a blank and -3 the '='.
    static constexpr auto values = [] {
        std::array<int8_t, 256> out{};
        out.fill(-1);
        for (int i = 0; i < 26; ++i) out['A' + i] = static_cast<int8_t>(i), out['a' + i] = static_cast<int8_t>(26 + i);
        for (int i = 0; i < 10; ++i) out['0' + i] = static_cast<int8_t>(52 + i);
        out['+'] = 62, out['/'] = 63;
        for (char blank : {' ', '\t', '\r', '\n'}) out[blank] = -2;
        out['='] = -3;
        return out;
    }();
    auto valueAt = [&](size_t at) { return static_cast<int>(values[static_cast<uint8_t>(text[at])]); };
    Bytes out(text.size() / 4 * 3 + 3);
    uint8_t* to = out.data();
    uint32_t bits = 0;
    int letters = 0, ends = 0;
    for (size_t at = 0; at < text.size(); ++at) {
        // At least one character must remain after the four, because the code below reads at `at`
        // without checking again.
        while (letters % 4 == 0 && !ends && at + 4 < text.size()) { // four at a time, as long as nothing is between
            // A negative value keeps its sign bit through shift and OR, so one test finds any
            // character among the four that is no letter.
            int four = valueAt(at) << 18 | valueAt(at + 1) << 12 | valueAt(at + 2) << 6 | valueAt(at + 3);
            if (four < 0) break;
            *to++ = static_cast<uint8_t>(four >> 16);
            *to++ = static_cast<uint8_t>(four >> 8);
            *to++ = static_cast<uint8_t>(four);
            at += 4;
        }
        int value = valueAt(at);
        if (value == -2) continue;
        if (value == -3) ++ends;
        if (value == -1 || (value >= 0 && ends)) throw CodecError("The text is not Base64.");
        if (value < 0) continue;
        bits = bits << 6 | value;
        if (++letters % 4 == 0) {
            *to++ = static_cast<uint8_t>(bits >> 16);
            *to++ = static_cast<uint8_t>(bits >> 8);
            *to++ = static_cast<uint8_t>(bits);
        }
    }
    int rest = letters % 4;
    // One letter over holds only 6 bits, too few for a byte. The padding is required: "TQ=="
    // passes, "TQ" doesn't.
    if (rest == 1 || ends > 2 || (letters + ends) % 4 != 0) throw CodecError("The text is not Base64.");
    // Two letters hold 12 bits, of which the low 4 are dropped; three hold 18 and give two bytes.
    // "TQ" is 1232, and 1232 >> 4 is 0x4D.
    if (rest > 1) *to++ = static_cast<uint8_t>(rest == 2 ? bits >> 4 : bits >> 10);
    if (rest > 2) *to++ = static_cast<uint8_t>(bits >> 2);
    out.resize(static_cast<size_t>(to - out.data()));
    return out;
}

bool isGzip(ByteView bytes) { return bytes.size() >= 2 && bytes[0] == 0x1F && bytes[1] == 0x8B; }

Bytes gzip(ByteView bytes) {
    static Packers& packers = *new Packers(gzipWindow); // threads may still pack when the program ends
    return packers.pack(bytes);
}
Bytes gunzip(ByteView packed, size_t limit) { return unpack(packed, gzipWindow, limit); }
Bytes zlib(ByteView bytes) {
    static Packers& packers = *new Packers(zlibWindow);
    return packers.pack(bytes);
}
Bytes unzlib(ByteView packed, size_t limit) { return unpack(packed, zlibWindow, limit); }

// zlib's inner state points back to its z_stream, which therefore must not move: it stays on the
// heap, and moving a ZlibStream passes on only the pointer.
struct ZlibStream::State {
    z_stream z{};
    ~State() { deflateEnd(&z); }

    Bytes run(ByteView in, int flush) {
        Bytes out;
        z.next_in = const_cast<uint8_t*>(in.data());
        z.avail_in = static_cast<uInt>(in.size());
        // A full output buffer may mean that zlib holds more, so this goes on until a call leaves
        // room.
        do {
            size_t have = out.size();
            out.resize(have + in.size() / 2 + 256);
            z.next_out = out.data() + have;
            z.avail_out = static_cast<uInt>(out.size() - have);
            deflate(&z, flush);
            out.resize(out.size() - z.avail_out);
        } while (z.avail_out == 0);
        return out;
    }
};

ZlibStream::ZlibStream(int level) : state_(std::make_unique<State>()) {
    if (deflateInit(&state_->z, level) != Z_OK) throw std::bad_alloc();
}
ZlibStream::ZlibStream(ZlibStream&&) noexcept = default;
ZlibStream& ZlibStream::operator=(ZlibStream&&) noexcept = default;
ZlibStream::~ZlibStream() = default;
// The sync flush brings out everything so far, up to a byte boundary, so the reader needn't wait
// for later bytes.
Bytes ZlibStream::add(ByteView bytes) { return state_->run(bytes, Z_SYNC_FLUSH); }
// This writes the closing checksum; nothing can be added afterwards.
Bytes ZlibStream::end() { return state_->run({}, Z_FINISH); }

}
