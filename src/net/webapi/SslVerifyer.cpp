#include "net/webapi/SslVerifyer.h"
#include "net/webapi/wire/Wire.h"
#include <openssl/x509v3.h>

namespace WebApi {

SslVerifyer::SslVerifyer(std::vector<std::string> pins) : pins_(std::move(pins)) {}

bool SslVerifyer::IsSelfSigned(const x509_st& certificate) {
    return X509_NAME_cmp(X509_get_subject_name(&certificate), X509_get_issuer_name(&certificate)) == 0;
}

bool SslVerifyer::IsValid(const engine::CertificateChain& chain) const {
    if (chain.sent.empty() || chain.built.empty()) return false;

    // What was sent must hang together from top to bottom, each one signed by the one before.
    const X509* issuer = nullptr;
    for (auto at = chain.sent.rbegin(); at != chain.sent.rend(); ++at) {
        X509* certificate = const_cast<X509*>(*at);
        if (IsSelfSigned(*certificate)) return false;
        if (X509_cmp_current_time(X509_get0_notAfter(certificate)) <= 0) return false;
        if (issuer && X509_verify(certificate, X509_get0_pubkey(issuer)) != 1) return false;
        issuer = certificate;
    }
    if (X509_check_host(const_cast<X509*>(chain.sent[0]), chain.host.data(), chain.host.size(), 0, nullptr) != 1) {
        return false;
    }

    // But anyone can send anything along: a pin counts only in the chain that leads to a trusted root. The root itself
    // doesn't, since it vouches for others too.
    for (size_t i = 0; i + 1 < chain.built.size(); ++i) {
        std::string digest = Wire::certificateDigest(*chain.built[i]);
        if (std::find(pins_.begin(), pins_.end(), digest) != pins_.end()) return true;
    }
    return false;
}

}
