/*
 * Times the game's cipher against OpenSSL's AES-256 in CBC mode, in both directions and for a
 * small and a large input. OpenSSL also makes the encrypted input, so both sides decrypt the same
 * bytes.
 */
#include "benches/Bench.h"
#include "platform/Cipher.h"
#include <openssl/evp.h>

// Every answer of the server passes through the cipher.
namespace {

const std::string key(32, 'k'), iv(16, 'i');

base::Bytes evp(const base::Bytes& input, int encrypts) {
    EVP_CIPHER_CTX* context = EVP_CIPHER_CTX_new();
    // Padding adds 1 to 16 bytes when encrypting, so 32 more are enough. The true length is known
    // only after the final step, and the buffer is cut to it below.
    base::Bytes output(input.size() + 32);
    int length = 0, rest = 0;
    EVP_CipherInit_ex(context, EVP_aes_256_cbc(), nullptr, reinterpret_cast<const uint8_t*>(key.data()),
                      reinterpret_cast<const uint8_t*>(iv.data()), encrypts);
    EVP_CipherUpdate(context, output.data(), &length, input.data(), int(input.size()));
    EVP_CipherFinal_ex(context, output.data() + length, &rest);
    EVP_CIPHER_CTX_free(context);
    output.resize(size_t(length + rest));
    return output;
}

void compare(const std::string& name, size_t size, int times) {
    const base::Bytes plain(size, 7), cipher = evp(plain, 1);
    auto repeat = [=](auto work) {
        // Copies the work and its buffers into the closure, which therefore doesn't depend on the
        // locals of this function.
        return [=] {
            for (int i = 0; i < times; ++i) bench::keep(work());
        };
    };
    bench::compare("cipher-" + name + "-in", repeat([=] { return Trevok::Cipher::EncryptRJ128Byte(key, iv, plain); }),
                   {{"openssl", repeat([=] { return evp(plain, 1); })}});
    bench::compare("cipher-" + name + "-out", repeat([=] {
                       return Trevok::Cipher::DecryptRJ128Byte(base::bytesOf(key), base::bytesOf(iv), cipher);
                   }),
                   {{"openssl", repeat([=] { return evp(cipher, 0); })}});
}

}

BENCH(cipher) {
    // Many rounds of the small input and few of the large one, about 2 MB and 4 MB per run, make
    // both long enough to be timed.
    compare("1KB", 1 << 10, 2000);
    compare("1MB", 1 << 20, 4);
}
