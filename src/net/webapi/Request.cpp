/*
 * Turns a uri, headers and perhaps a body into an engine::HttpTransfer, and the transfer later
 * into a Result. Post and get both go through send, which sets the time limits and hands pinned
 * https requests one shared verifier. Setup builds that verifier from the deployment's pins and,
 * given a local server's folder, also leads the deployment's hosts there. Where no verifier exists
 * yet, send calls setup without a folder.
 */
#include "net/webapi/Request.h"
#include "base/Deployment.h"
#include "base/Text.h"
#include "engine/files/Files.h"
#include "net/webapi/SslVerifyer.h"
#include "net/webapi/wire/Wire.h"

namespace WebApi {
namespace {

using State = engine::HttpTransfer::State;

std::shared_ptr<const engine::HttpVerifier> sslVerifyer_g; // of all pinned requests, so that they share connections

// A pin is either the digest itself, 64 hex digits in either case, or the name of a certificate
// file in the folder. Digests come back in capitals, since SslVerifyer compares whole strings.
// Without a folder a file name can't be resolved and throws.
std::string digestOf(const std::string& pin, const std::string& folder) {
    std::string digest = base::toUpper(pin);
    if (digest.size() == 64 && digest.find_first_not_of("0123456789ABCDEF") == std::string::npos) return digest;
    std::optional<std::string> pem = folder.empty() ? std::nullopt : engine::Files::readText(folder + "/" + pin);
    if (!pem) throw base::DeploymentError("\"pins\" names the certificate " + pin + ", which isn't there");
    return Wire::certificateDigest(*pem);
}

std::shared_ptr<engine::HttpTransfer> send(engine::HttpRequest request, double timeout, bool isSSLPinning) {
    request.connectTimeout = request.timeout = timeout;
    if (isSSLPinning && request.address.starts_with("https:")) {
        // Without a folder, a pin that names a file throws here, and so out of get or post.
        // Calling setup with the folder first avoids that.
        if (!sslVerifyer_g) Request::setup();
        request.verifier = sslVerifyer_g;
    }
    return engine::Http::Instance().send(std::move(request));
}

}

// Takes the body out of the transfer on success, so make only one Result of each transfer. Without
// a response the status code stays 0 and the headers stay empty.
Request::Result::Result(engine::HttpTransfer& transfer) {
    engine::HttpResponse* response = transfer.response();
    if (response) {
        ResponseHeaders = response->headers;
        StatusCode = response->status;
        Message = response->reason;
    }
    switch (transfer.state()) {
    case State::Finished:
        // A finished transfer can still be a refusal: 399 counts as success, 404 gives APIError.
        // Headers, code and message are filled then, but Bytes stays empty.
        ErrorStatus = StatusCode < 400 ? Status::None : Status::APIError;
        if (ErrorStatus == Status::None && response) Bytes = std::move(response->body);
        break;
    case State::Error:
    case State::Aborted: ErrorStatus = Status::APIError; break;
    case State::ConnectionTimedOut:
    case State::TimedOut: ErrorStatus = Status::Timeout; break;
    default: ErrorStatus = Status::Unkown;
    }
}

std::shared_ptr<engine::HttpTransfer> Request::post(const std::string& uri, Headers header, base::Bytes body,
                                                    double timeout, bool isSSLPinning) {
    return send({.address = uri, .headers = std::move(header), .body = std::move(body)}, timeout, isSSLPinning);
}

std::shared_ptr<engine::HttpTransfer> Request::get(const std::string& uri, Headers header, double timeout,
                                                   bool isSSLPinning) {
    return send({.address = uri, .headers = std::move(header)}, timeout, isSSLPinning);
}

void Request::setup(const std::string& localServerFolder) {
    const base::Deployment& deployment = base::Deployment::get();
    std::vector<std::string> pins;
    // All digests are worked out before the shared verifier is replaced, so a pin that throws
    // leaves the former one in place.
    for (const std::string& pin : deployment.pins) pins.push_back(digestOf(pin, localServerFolder));
    auto verifyer = std::make_shared<const SslVerifyer>(std::move(pins));
    // The lambda holds the SslVerifyer by shared pointer, so requests that still carry an older
    // verifier keep its pins alive after another setup.
    sslVerifyer_g = std::make_shared<const engine::HttpVerifier>(
        [verifyer](const engine::CertificateChain& chain) { return verifyer->IsValid(chain); });
    if (localServerFolder.empty()) return;

    engine::Http& http = engine::Http::Instance();
    http.useLocalServer(localServerFolder, deployment.hosts());
    if (deployment.root) {
        std::string root = localServerFolder + "/" + *deployment.root;
        if (!engine::Files::exists(root)) throw base::DeploymentError("\"root\" names " + root + ", which isn't there");
        http.trust(root);
    }
}

}
