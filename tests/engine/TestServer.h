#pragma once
#include "engine/machine/Http.h"
#include <atomic>
#include <functional>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

struct x509_st;
struct evp_pkey_st;
struct ssl_ctx_st;

// A certificate with its key.
struct Identity {
    struct Wish {
        std::string name = "test";
        std::string host = {}; // none for an authority
        int daysLeft = 30;     // negative = it has run out
    };
    static Identity make(const Wish& wish, const Identity* issuer = nullptr);

    std::shared_ptr<x509_st> certificate;
    std::shared_ptr<evp_pkey_st> key;
    std::string pem() const;
};

// Speaks TLS (plain HTTP without certificates) on a free port of this machine and answers what the test wants, byte
// for byte.
class TestServer {
public:
    struct Request {
        std::string method, path, body;
        std::map<std::string, std::string> headers; // names in lower case
    };
    struct Answer {
        std::string bytes; // as they go on the line
        bool close = false;
    };
    using Handler = std::function<Answer(const Request&)>;

    // The chain is sent as it is, the server's own certificate first.
    TestServer(const std::vector<Identity>& chain, Handler handler);
    ~TestServer();

    static Answer answer(int status, const std::string& body, const std::string& moreHeaders = "");
    void stall(); // for handlers: returns when the server ends

    int port() const { return port_; }
    std::vector<Request> requests() const;
    int connections() const { return connections_; }
    size_t received() const { return received_; } // bytes of requests, also of unfinished ones
    void waitForSilence() const;                  // until its clients have closed every connection

    // Lets `http` find this server under the name.
    void serve(engine::Http& http, const std::string& host) const;

private:
    void accept();
    void talk(int socket);

    Handler handler_;
    std::shared_ptr<ssl_ctx_st> tls_;
    int listener_ = -1, port_ = 0;
    std::atomic<bool> ending_ = false;
    std::atomic<int> connections_ = 0;
    std::atomic<size_t> received_ = 0;
    mutable std::mutex mutex_;
    std::set<int> sockets_;
    std::vector<Request> requests_;
    std::vector<std::thread> threads_;
    std::thread accepting_;
};
