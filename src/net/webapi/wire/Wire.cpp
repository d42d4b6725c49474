/*
 * Converts between values and the bytes that travel. A request is packed as MessagePack and then
 * encrypted. An answer is also wrapped in Base64, and opening it removes the layers from the
 * outside in: gzip if found, Base64, the cipher if the caller says so, then the packing. The
 * digests identify a certificate by its signature.
 */
#include "net/webapi/wire/Wire.h"
#include "base/Codec.h"
#include "base/MsgPack.h"
#include <openssl/pem.h>
#include <openssl/x509.h>

namespace WebApi::Wire {

using base::Bytes;
using base::bytesOf;
using base::ByteView;
using MsgPack::JsonTablePacker;

namespace {

Bytes seal(ByteView plain, const Key& key) { return base::encryptAes(bytesOf(key.key), bytesOf(key.iv), plain); }
Bytes open(ByteView cipher, const Key& key) { return base::decryptAes(bytesOf(key.key), bytesOf(key.iv), cipher); }

}

Bytes sealRequest(const base::Value& map, const Key& key) { return seal(JsonTablePacker::Pack(map), key); }

base::Value openRequest(ByteView body, const Key& key) { return JsonTablePacker::UnpackHashtable(open(body, key)); }

std::string sealAnswer(ByteView messagePack, const Key& key, bool ciphered) {
    return base::toBase64(ciphered ? seal(messagePack, key) : Bytes(messagePack.begin(), messagePack.end()));
}

base::Bytes openAnswerBytes(ByteView body, const Key& key, bool ciphered) {
    Bytes text;
    // The unpacked bytes need an owner that outlives this statement, since body is only a view;
    // text is that owner.
    if (base::isGzip(body)) body = text = base::gunzip(body);
    Bytes bytes = base::fromBase64(base::textOf(body));
    return ciphered ? open(bytes, key) : bytes;
}

base::Value openAnswer(ByteView body, const Key& key, bool ciphered) {
    return JsonTablePacker::UnpackHashtable(openAnswerBytes(body, key, ciphered));
}

std::string certificateDigest(const x509_st& certificate) {
    const ASN1_BIT_STRING* signature = nullptr;
    // The pointer it sets belongs to the certificate and must not be freed here.
    X509_get0_signature(&signature, nullptr, &certificate);
    return base::toUpper(base::toHex(base::sha256({signature->data, size_t(signature->length)})));
}

std::string certificateDigest(std::string_view pem) {
    // The BIO reads the caller's text in place, without a copy. Both owners free their objects
    // when the throw below leaves the function.
    std::unique_ptr<BIO, decltype(&BIO_free_all)> in(BIO_new_mem_buf(pem.data(), int(pem.size())), BIO_free_all);
    std::unique_ptr<X509, decltype(&X509_free)> certificate(PEM_read_bio_X509(in.get(), nullptr, nullptr, nullptr),
                                                            X509_free);
    if (!certificate) throw std::runtime_error("no certificate");
    return certificateDigest(*certificate);
}

}
