/*
 * Checks hashes, checksums, AES, Base64 and the gzip and zlib packers, first against published
 * values, then by going there and back, then with damaged input. Going both ways alone would not
 * notice an encoder and a decoder that share the same mistake, hence the fixed values. Bad input
 * has to end in a CodecError, which refuses() turns into a yes or no.
 */
#include "base/Codec.h"
#include <gtest/gtest.h>
#include <random>

using namespace base;

namespace {

// 32 characters make an AES-256 key and 16 an initialisation vector of one block. The key is
// readable text so that refuses() can look for it in messages.
std::string_view key = "0123456789abcdefghijklmnopqrstuv", vector = "0123456789ABCDEF";

// True only if f throws a CodecError whose message does not contain the key. Any other exception
// passes through and fails the test.
template <typename F>
bool refuses(F&& f) {
    try {
        f();
        return false;
    } catch (const CodecError& e) {
        return std::string_view(e.what()).find(key) == std::string_view::npos;
    }
}

// The size is the seed, so a failing size can be repeated with the same bytes. About six of seven
// bytes are 'a', which leaves the packers something to compress without making it trivial.
Bytes noise(size_t size) {
    std::mt19937 random(static_cast<unsigned>(size));
    Bytes out(size);
    for (auto& byte : out) byte = static_cast<uint8_t>(random() % 7 ? 'a' : random());
    return out;
}

}

TEST(Codec, GivesThePublishedValues) {
    // FIPS 180-2, RFC 4231 (case 2), RFC 1321, NIST SP 800-38A F.2.5
    EXPECT_EQ(toHex(sha256(bytesOf("abc"))), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(toHex(hmacSha256(bytesOf("Jefe"), bytesOf("what do ya want for nothing?"))),
              "5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843");
    // An empty key and an empty message are valid input for HMAC and have a fixed result.
    EXPECT_EQ(toHex(hmacSha256({}, {})), "b613679a0814d9ec772f95d778c35fc5ff1697c493715653c6c712144292c5ad");
    EXPECT_EQ(md5(bytesOf("12345678901234567890123456789012345678901234567890123456789012345678901234567890")).hex(),
              "57edf4a22be3c955ac49da2e2107b67a");
    // Passing the first checksum on continues it: the two parts give the same value as "123456789"
    // in one piece.
    EXPECT_EQ(crc32(bytesOf("56789"), crc32(bytesOf("1234"))), 0xCBF43926u);
    EXPECT_EQ(crc32({}), 0u);
    auto unhex = [](std::string_view hex) {
        Bytes out;
        for (size_t i = 0; i < hex.size(); i += 2)
            out.push_back(static_cast<uint8_t>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16)));
        return out;
    };
    Bytes cipher = encryptAes(unhex("603deb1015ca71be2b73aef0857d77811f352c073b6108d72d9810a30914dff4"),
                              unhex("000102030405060708090a0b0c0d0e0f"), unhex("6bc1bee22e409f96e93d7e117393172a"));
    // The published example has no padding, so only its one block is compared. The input fills
    // that block exactly, and the padding adds another whole one, hence 32 bytes.
    EXPECT_EQ(toHex(cipher).substr(0, 32), "f58c4c04d6e5f1ba779eabfb5f7bfbd6");
    EXPECT_EQ(cipher.size(), 32u);
}

TEST(Codec, GoesThereAndBack) {
    // The small sizes lie around the groups of three in Base64 and the blocks of 16 in AES, where
    // padding changes; the large ones go beyond what a small buffer would hold.
    for (size_t size : {0, 1, 2, 3, 15, 16, 17, 100'000, 3'000'000}) {
        Bytes bytes = noise(size);
        EXPECT_TRUE(decryptAes(bytesOf(key), bytesOf(vector), encryptAes(bytesOf(key), bytesOf(vector), bytes)) ==
                    bytes);
        EXPECT_TRUE(fromBase64(toBase64(bytes)) == bytes);
        EXPECT_TRUE(gunzip(gzip(bytes)) == bytes);
        EXPECT_TRUE(unzlib(zlib(bytes)) == bytes);
        EXPECT_TRUE(gunzip(gzip(bytes), size) == bytes) << "exactly the limit";
        // One byte less than the content must be refused, not cut off. Size 0 is left out because
        // size - 1 would wrap round to a huge limit.
        if (size) EXPECT_TRUE(refuses([&] { gunzip(gzip(bytes), size - 1); }));
    }
    EXPECT_EQ(textOf(fromBase64(" YW Jj\r\nZA== \n")), "abcd");
}

TEST(Codec, RefusesWhatIsDamaged) {
    Bytes bytes = noise(1000), cipher = encryptAes(bytesOf(key), bytesOf(vector), bytes), packed = gzip(bytes);
    EXPECT_TRUE(refuses([&] { encryptAes(bytesOf("short"), bytesOf(vector), bytes); }));
    EXPECT_TRUE(refuses([&] { encryptAes(bytesOf(key), bytesOf("short"), bytes); }));
    // Padding makes even an empty message one block long, so an empty cipher text cannot be
    // genuine.
    EXPECT_TRUE(refuses([&] { decryptAes(bytesOf(key), bytesOf(vector), {}); }));
    // 100 is six blocks and four bytes, and a cipher text has to consist of whole blocks.
    EXPECT_TRUE(refuses([&] { decryptAes(bytesOf(key), bytesOf(vector), ByteView(cipher).first(100)); }));
    // A gzip trailer has eight bytes, so taking away nine also cuts into the compressed data.
    EXPECT_TRUE(refuses([&] { gunzip(ByteView(packed).first(packed.size() - 9)); }));
    EXPECT_TRUE(refuses([&] { gunzip({}); }));
    EXPECT_TRUE(refuses([&] { gunzip(bytes); }));
    // Missing, surplus or misplaced padding and a foreign character are errors, unlike the blanks
    // and line breaks accepted above.
    for (auto text : {"YWJ", "YQ=", "Y===", "YW=J", "YW*j", "="}) {
        EXPECT_TRUE(refuses([&] { fromBase64(text); })) << text;
    }
}

TEST(Codec, AStreamCanBeReadWhileItIsWritten) {
    ZlibStream stream;
    Bytes all;
    // The empty part must neither end the stream nor disturb it. What add() returns is collected
    // in order, since the pieces form one zlib stream.
    for (auto part : {"one line", "", "another line"}) {
        Bytes more = stream.add(bytesOf(part));
        all.insert(all.end(), more.begin(), more.end());
    }
    // Without the closing bytes from end() the data is incomplete, and unzlib must say so instead
    // of returning what it has.
    EXPECT_TRUE(refuses([&] { unzlib(all); })) << "it isn't over yet";
    Bytes end = stream.end();
    all.insert(all.end(), end.begin(), end.end());
    EXPECT_EQ(textOf(unzlib(all)), "one lineanother line");
}
