/*
 * Makes certificates for tests and runs a small HTTP server on the loopback address, with or
 * without TLS. One thread accepts connections and starts another for each, which reads requests,
 * records them and sends the handler's bytes until either side ends it. The mutex guards the open
 * sockets and the recorded requests; the counters and the ending flag are atomic. The destructor
 * relies on a fixed order to wake and join these threads.
 */
#include "tests/engine/TestServer.h"
#include "engine/files/Files.h"
#include <arpa/inet.h>
#include <netinet/in.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <sys/socket.h>
#include <unistd.h>

namespace {

void check(bool good, const char* what) {
    if (!good) throw std::runtime_error(what);
}

}

// Without an issuer the certificate signs itself. The steps build on each other: the subject is
// set before the issuer's name is read, as both may be the same certificate, and the signature
// comes last because it covers all the rest.
Identity Identity::make(const Wish& wish, const Identity* issuer) {
    // Shared by all calls, since issuer and serial number together identify a certificate.
    static std::atomic<long> serial = 1;
    Identity made{{X509_new(), X509_free}, {EVP_EC_gen("P-256"), EVP_PKEY_free}};
    X509* certificate = made.certificate.get();
    X509* signer = issuer ? issuer->certificate.get() : certificate;
    // Counted from zero: 2 means version 3, the one that has extensions.
    X509_set_version(certificate, 2);
    ASN1_INTEGER_set(X509_get_serialNumber(certificate), serial++);
    // Begins long ago so that a certificate that has run out still has a proper span: with
    // daysLeft = -1 it was valid from 100 days ago until yesterday.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -100L * 86400);
    X509_gmtime_adj(X509_getm_notAfter(certificate), wish.daysLeft * 86400L);
    X509_NAME_add_entry_by_txt(X509_get_subject_name(certificate), "CN", MBSTRING_UTF8,
                               reinterpret_cast<const unsigned char*>(wish.name.c_str()), -1, -1, 0);
    X509_set_issuer_name(certificate, X509_get_subject_name(signer));
    X509_set_pubkey(certificate, made.key.get());
    auto extend = [&](int kind, const std::string& value) {
        X509V3_CTX context;
        X509V3_set_ctx(&context, signer, certificate, nullptr, nullptr, 0);
        X509_EXTENSION* extension = X509V3_EXT_conf_nid(nullptr, &context, kind, value.c_str());
        // X509_add_ext stores a copy, so the extension made here is freed here.
        check(extension && X509_add_ext(certificate, extension, -1), "no extension");
        X509_EXTENSION_free(extension);
    };
    extend(NID_basic_constraints, wish.host.empty() ? "critical,CA:TRUE" : "critical,CA:FALSE");
    // Clients compare the host with this entry; the common name isn't enough for them.
    if (!wish.host.empty()) extend(NID_subject_alt_name, "DNS:" + wish.host);
    check(X509_sign(certificate, issuer ? issuer->key.get() : made.key.get(), EVP_sha256()), "can't sign");
    return made;
}

// Gives the certificate alone, without the key. The bytes belong to the BIO and are copied into
// the string before it is freed.
std::string Identity::pem() const {
    std::unique_ptr<BIO, decltype(&BIO_free)> bio(BIO_new(BIO_s_mem()), BIO_free);
    PEM_write_bio_X509(bio.get(), certificate.get());
    char* data = nullptr;
    long size = BIO_get_mem_data(bio.get(), &data);
    return {data, static_cast<size_t>(size)};
}

TestServer::TestServer(const std::vector<Identity>& chain, Handler handler) : handler_(std::move(handler)) {
    if (!chain.empty()) {
        tls_ = {SSL_CTX_new(TLS_server_method()), SSL_CTX_free};
        check(SSL_CTX_use_certificate(tls_.get(), chain[0].certificate.get()) == 1 &&
                  SSL_CTX_use_PrivateKey(tls_.get(), chain[0].key.get()) == 1,
              "a certificate can't be used");
        SSL_CTX_set_mode(tls_.get(), SSL_MODE_AUTO_RETRY);
        SSL_CTX_set_options(tls_.get(), SSL_OP_NO_RENEGOTIATION);
        // add1 takes a reference of its own, so the caller's identities may go.
        for (size_t i = 1; i < chain.size(); ++i) SSL_CTX_add1_chain_cert(tls_.get(), chain[i].certificate.get());
        SSL_CTX_clear_mode(tls_.get(), SSL_MODE_NO_AUTO_CHAIN);
    }
    listener_ = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    sockaddr_in address{};
    // The port stays 0, so the system picks a free one and getsockname tells which.
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof address;
    check(bind(listener_, reinterpret_cast<sockaddr*>(&address), size) == 0 && listen(listener_, 64) == 0 &&
              getsockname(listener_, reinterpret_cast<sockaddr*>(&address), &size) == 0,
          "no port");
    port_ = ntohs(address.sin_port);
    // Last, because the thread uses the listener at once.
    accepting_ = std::thread([this] { accept(); });
}

// The flag is set first, so that woken threads leave their loops. Shutting the listener down wakes
// accept4, and once that thread is joined no socket or thread can be added. Shutting the
// connections down wakes blocked reads. The lock is released before the last joins, since each
// thread needs it to finish.
TestServer::~TestServer() {
    ending_ = true;
    shutdown(listener_, SHUT_RDWR);
    accepting_.join();
    close(listener_);
    {
        std::lock_guard lock(mutex_);
        for (int one : sockets_) shutdown(one, SHUT_RDWR);
    }
    for (std::thread& thread : threads_) thread.join();
}

void TestServer::accept() {
    while (!ending_) {
        int socket = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
        if (socket < 0) continue;
        ++connections_;
        std::lock_guard lock(mutex_);
        sockets_.insert(socket);
        threads_.emplace_back([this, socket] {
            talk(socket);
            // Erased and closed under one lock, so the destructor never shuts down a number that
            // the system has already given to something else.
            std::lock_guard lock(mutex_);
            sockets_.erase(socket);
            close(socket);
        });
    }
}

void TestServer::talk(int socket) {
    std::unique_ptr<SSL, decltype(&SSL_free)> ssl(tls_ ? SSL_new(tls_.get()) : nullptr, SSL_free);
    if (ssl) {
        SSL_set_fd(ssl.get(), socket);
        // A client that refuses the certificate ends here; its connection is counted, but no
        // request is recorded.
        if (SSL_accept(ssl.get()) != 1) return;
    }
    std::string input;
    // Appends whatever has arrived, after decryption with TLS. False means that the client has
    // closed or failed.
    auto more = [&] {
        char buffer[65536];
        long size = ssl ? SSL_read(ssl.get(), buffer, sizeof buffer) : recv(socket, buffer, sizeof buffer, 0);
        if (size > 0) {
            input.append(buffer, static_cast<size_t>(size));
            received_ += static_cast<size_t>(size);
        }
        return size > 0;
    };
    while (!ending_) {
        size_t head;
        while ((head = input.find("\r\n\r\n")) == std::string::npos) {
            if (!more()) return;
        }
        Request request;
        size_t line = input.find("\r\n");
        size_t space = input.find(' ');
        request.method = input.substr(0, space);
        // For "GET /a HTTP/1.1" the spaces are at 3 and 6, so the path starts at 4 and has 6 - 3 -
        // 1 = 2 characters.
        request.path = input.substr(space + 1, input.find(' ', space + 1) - space - 1);
        // head + 2 is where the blank line starts. Without headers the first position is already
        // there and the loop doesn't run.
        for (size_t at = line + 2; at < head + 2; at = input.find("\r\n", at) + 2) {
            std::string one = input.substr(at, input.find("\r\n", at) - at);
            size_t colon = one.find(':');
            std::string name = one.substr(0, colon);
            for (char& c : name) c = static_cast<char>(std::tolower(c));
            size_t value = one.find_first_not_of(' ', colon + 1);
            request.headers[name] = value == std::string::npos ? "" : one.substr(value);
        }
        // The body is measured by this header alone; without it there is none.
        size_t length = request.headers.contains("content-length") ? std::stoul(request.headers["content-length"]) : 0;
        while (input.size() < head + 4 + length) {
            if (!more()) return;
        }
        request.body = input.substr(head + 4, length);
        // Bytes beyond this request stay as the start of the next.
        input.erase(0, head + 4 + length);
        {
            // Recorded before the handler runs, so a stalled request is visible too. The lock ends
            // before the call because a handler may stall or ask for requests().
            std::lock_guard lock(mutex_);
            requests_.push_back(request);
        }
        Answer answer = handler_(request);
        // One call may take only part of the bytes, so it goes on from where the last one stopped.
        for (size_t sent = 0; sent < answer.bytes.size();) {
            size_t rest = answer.bytes.size() - sent;
            long size = ssl ? SSL_write(ssl.get(), answer.bytes.data() + sent, static_cast<int>(rest))
                            : send(socket, answer.bytes.data() + sent, rest, MSG_NOSIGNAL);
            if (size <= 0) return;
            sent += static_cast<size_t>(size);
        }
        if (answer.close) {
            if (ssl) SSL_shutdown(ssl.get());
            shutdown(socket, SHUT_RDWR);
            return;
        }
    }
}

// Each of the further headers must bring its own "\r\n", as the blank line follows them directly.
TestServer::Answer TestServer::answer(int status, const std::string& body, const std::string& moreHeaders) {
    return {"HTTP/1.1 " + std::to_string(status) + " Reason of " + std::to_string(status) +
            "\r\nContent-Length: " + std::to_string(body.size()) + "\r\n" + moreHeaders + "\r\n" + body};
}

void TestServer::stall() {
    while (!ending_) std::this_thread::sleep_for(std::chrono::milliseconds(5));
}

// The condition is tested with the lock held and the sleep happens without it, or the connection
// threads could never erase their sockets. There is no time limit.
void TestServer::waitForSilence() const {
    for (std::unique_lock lock(mutex_); !sockets_.empty(); lock.lock()) {
        lock.unlock();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

std::vector<TestServer::Request> TestServer::requests() const {
    std::lock_guard lock(mutex_);
    return requests_;
}

void TestServer::serve(engine::Http& http, const std::string& host) const {
    // The port in the folder's name keeps servers that run side by side apart.
    std::string folder = engine::Files::temporaryPath() + "/server-" + std::to_string(port_);
    engine::Files::write(folder + "/ports", (tls_ ? "https " : "http ") + std::to_string(port_) + "\n");
    http.useLocalServer(folder, {host});
}
