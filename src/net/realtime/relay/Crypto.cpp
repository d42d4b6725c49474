/*
 * Hides a channel's payloads with AES and proves them with an HMAC-SHA256 over number and cipher
 * text. Both directions use the same keys, set once in the constructor; only `Encrypt` changes
 * anything, by counting `seq_` up, so its calls mustn't overlap. `Decrypt` expects neither the
 * session nor the first number that `Encrypt` puts in front.
 */
#include "net/realtime/relay/Crypto.h"
#include "base/Codec.h"
#include "net/realtime/relay/Packer.h"
#include <stdexcept>

namespace Vell::Library {

Crypto::Crypto(base::Bytes sessionId, base::Bytes cipherKey, base::Bytes cipherNonce, base::Bytes macKey) {
    if (cipherKey.size() != 32) throw std::invalid_argument("Chipher Key must be 32 bytes");
    if (cipherNonce.size() != 16) throw std::invalid_argument("Chipher Nonce must be 16 bytes");
    if (macKey.size() != 32) throw std::invalid_argument("Mac Key must be 32 bytes");
    if (sessionId.size() != 16) throw std::invalid_argument("Session ID must be 16 bytes");
    sessionId_ = std::move(sessionId);
    cipherKey_ = std::move(cipherKey);
    cipherNonce_ = std::move(cipherNonce);
    macKey_ = std::move(macKey);
}

base::Bytes Crypto::Encrypt(base::ByteView payload) {
    ++seq_;
    const base::Bytes cipher = base::encryptAes(cipherKey_, cipherNonce_, payload);
    RTC::Protocol::Packer packer(int(sessionId_.size() + 2 * SEQ_LEN + cipher.size() + HASH_LEN));
    packer.writeRaw(sessionId_);
    packer.write(seq_);
    // The MAC starts at the second number: offset 16 + 4 = 20. With 32 bytes of cipher text it
    // covers 36, and the whole comes to 20 + 36 + 32 = 88.
    const size_t start = size_t(packer.Offset());
    packer.write(seq_);
    packer.writeRaw(cipher);
    packer.writeRaw(
        base::hmacSha256(macKey_, base::ByteView(*packer.Buffer()).subspan(start, SEQ_LEN + cipher.size())));
    return std::move(*packer.Buffer());
}

base::Bytes Crypto::Decrypt(base::ByteView payload) const {
    // Has to come before `first` and `last`, which may not reach beyond the view; 36 bytes are the
    // least.
    if (payload.size() < SEQ_LEN + HASH_LEN) throw std::invalid_argument("Bad Signature");
    const base::ByteView signed_ = payload.first(payload.size() - HASH_LEN);
    if (!ByteEqual(base::hmacSha256(macKey_, signed_), payload.last(HASH_LEN)))
        throw std::invalid_argument("Bad Signature");
    return base::decryptAes(cipherKey_, cipherNonce_, signed_.subspan(SEQ_LEN));
}

bool Crypto::ByteEqual(base::ByteView a, base::ByteView b) {
    if (a.size() != b.size()) return false;
    uint8_t different = 0;
    for (size_t i = 0; i < a.size(); ++i) different |= a[i] ^ b[i];
    return !different;
}

}
