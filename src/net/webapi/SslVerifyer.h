#pragma once
#include "engine/machine/Http.h"

namespace WebApi {

// Lets only servers in that show a certificate which we have pinned. TLS has checked root, host and dates before.
class SslVerifyer {
public:
    // A pin is the digest of a certificate (see Wire::certificateDigest).
    explicit SslVerifyer(std::vector<std::string> pins);

    bool IsValid(const engine::CertificateChain& chain) const; // any thread may ask
    static bool IsSelfSigned(const x509_st& certificate);

private:
    std::vector<std::string> pins_;
};

}
