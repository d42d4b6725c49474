#pragma once
#include "base/Bytes.h"

namespace Vell::Library {

// What hides the payloads of one channel. Its numbers run on with each payload, so every channel has one of its own.
class Crypto {
public:
    static constexpr int BLOCK_LEN = 16, SEQ_LEN = 4, HASH_LEN = 32;

    // Throws std::invalid_argument for a value of the wrong length.
    Crypto(base::Bytes sessionId, base::Bytes cipherKey, base::Bytes cipherNonce, base::Bytes macKey);

    base::Bytes Encrypt(base::ByteView payload);       // session, number, number, cipher text, MAC
    base::Bytes Decrypt(base::ByteView payload) const; // number, cipher text, MAC. "Bad Signature" where it doesn't fit

    static bool ByteEqual(base::ByteView a, base::ByteView b); // takes as long wherever they differ

private:
    base::Bytes sessionId_, cipherKey_, cipherNonce_, macKey_;
    uint32_t seq_ = 0;
};

}
