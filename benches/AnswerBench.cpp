/*
 * Times two ways of reading a large property answer: the project's own code and the common
 * libraries. The msgpack bench compares the unpacking alone; the webapi bench takes a finished
 * body through gunzip, Base64, AES-256-CBC and unpacking. Both start from largeAnswer, and the
 * input is made once, outside the timed lambdas.
 */
#include "base/Codec.h"
#include "base/MsgPack.h"
#include "benches/Bench.h"
#include "net/webapi/Generator.h"
#include "net/webapi/wire/URL.h"
#include "net/webapi/wire/Wire.h"
#include <msgpack.hpp>
#include <openssl/evp.h>
#include <zlib.h>

using base::Value;

// A property answer of a long-time player: 20,000 armaments, 5 MB.
static base::Bytes largeAnswer() {
    std::vector<Value> armaments;
    for (int i = 0; i < 20000; ++i) {
        // The values change with i, so that rows differ: unit 14 gets equipped_unit_id 14, while
        // 15 is no multiple of 7 and gets null.
        armaments.push_back(Value::map({{"unique_id", int64_t{700000000000} + i},
                                        {"armament_id", "armament_" + std::to_string(i % 900)},
                                        {"level", i % 100},
                                        {"experience", i * 37},
                                        {"limit_break", i % 5},
                                        {"is_locked", i % 3 == 0},
                                        {"is_newer", false},
                                        {"equipped_unit_id", i % 7 ? Value() : Value(i)},
                                        {"skill_levels", Value::list({i % 10, 1, 1})},
                                        {"acquired_at", 1700000000 + i},
                                        {"rate", 0.25 * (i % 8)},
                                        {"favorite", false},
                                        {"slots", Value::list({Value::map({{"id", i}, {"kind", 2}})})}}));
    }
    return MsgPack::JsonTablePacker::Pack(Value::map(
        {{"result_code", 0}, {"server_time", 1700000000}, {"result", Value::map({{"armaments", armaments}})}}));
}

BENCH(msgpack) {
    base::Bytes answer = largeAnswer();
    // Points into answer's own memory, so answer must stay unchanged until compare returns.
    auto bytes = reinterpret_cast<const char*>(answer.data());
    bench::compare("msgpack", [&] { bench::keep(MsgPack::JsonTablePacker::UnpackHashtable(answer)); },
                   {{"msgpack-cxx", [&] { bench::keep(msgpack::unpack(bytes, answer.size())); }}});
}

// The same steps with the libraries that do each of them.
static msgpack::object_handle openWithLibraries(const base::Bytes& body, const WebApi::Wire::Key& key, size_t size) {
    // The size is that of the Base64 text, the longest of the three stages, so the same length is
    // enough for the cipher and the plain bytes too.
    base::Bytes text(size), cipher(size), plain(size);
    z_stream stream{};
    // 15 is the largest window, and 16 more makes zlib expect a gzip header.
    inflateInit2(&stream, 15 + 16);
    stream.next_in = const_cast<uint8_t*>(body.data());
    stream.avail_in = static_cast<unsigned>(body.size());
    stream.next_out = text.data();
    stream.avail_out = static_cast<unsigned>(text.size());
    inflate(&stream, Z_FINISH);
    inflateEnd(&stream);
    auto bytes = [](const std::string& text) { return reinterpret_cast<const uint8_t*>(text.data()); };
    // The result is three bytes for every four characters, padding included: 32 bytes of cipher
    // become 44 characters and come back as 33, which the loop below cuts to 32, whole AES blocks.
    int length = EVP_DecodeBlock(cipher.data(), text.data(), static_cast<int>(stream.total_out));
    while (length % 16) --length; // it counts the padding's zeros too
    int first = 0, last = 0;
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    EVP_DecryptInit_ex(context, EVP_aes_256_cbc(), nullptr, bytes(key.key), bytes(key.iv));
    EVP_DecryptUpdate(context, plain.data(), &first, cipher.data(), length);
    // The last block is held back until here, where its padding is dropped; first + last is thus
    // the true length of the plain bytes.
    EVP_DecryptFinal_ex(context, plain.data() + first, &last);
    EVP_CIPHER_CTX_free(context);
    return msgpack::unpack(reinterpret_cast<const char*>(plain.data()), static_cast<size_t>(first + last));
}

BENCH(webapi) {
    WebApi::Wire::Key key{"0123456789abcdef0123456789abcdef", "0123456789abcdef"};
    std::string text = WebApi::Wire::sealAnswer(largeAnswer(), key);
    base::Bytes body = base::gzip(base::bytesOf(text));
    WebApi::Decoder::Generator generator;
    auto ours = [&] {
        return generator.process(WebApi::URL::API_USER_GET_PROPERTY, WebApi::Wire::openAnswer(body, key, true));
    };
    // Proves once, before any timing, that the libraries get through to the top map with its three
    // entries: result_code, server_time and result.
    if (openWithLibraries(body, key, text.size())->via.map.size != 3)
        throw std::runtime_error("the peers can't read it");
    bench::compare("webapi", [&] { bench::keep(ours()); },
                   {{"zlib+openssl+msgpack-cxx", [&] { bench::keep(openWithLibraries(body, key, text.size())); }}});
}
