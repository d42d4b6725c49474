#pragma once
#include "base/Bytes.h"
#include "base/OrderedMap.h"
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

struct x509_st;

// GET and POST over TLS. Transfers run on threads of their own; what comes of them is seen on the main thread, once a
// frame, so it never changes within one.
//
//     auto transfer = engine::Http::Instance().send({.address = "https://…", .timeout = 30});
//     co_await until([&] { return transfer->isDone() || cancel; });
//     if (transfer->state() == engine::HttpTransfer::State::Finished) use(transfer->response()->body);
namespace engine {

// What a server proves itself with, each chain with the server's own certificate first.
struct CertificateChain {
    std::string host;
    std::vector<const x509_st*> sent;  // as it came: nobody vouches for what isn't in the other one too
    std::vector<const x509_st*> built; // as TLS has verified it, up to the trusted root
};

// Asked in addition to the full check of root, host and dates, on a network thread. Whatever it throws is a no.
using HttpVerifier = std::function<bool(const CertificateChain&)>;

// Takes the body of a GET while it arrives, on the main thread, so that it need not lie in memory.
class HttpReceiver {
public:
    virtual ~HttpReceiver() = default;
    virtual void contentLength(uint64_t) {}         // first, if the server tells it
    virtual bool receive(base::ByteView block) = 0; // in order; false aborts the transfer
};

struct HttpRequest {
    std::string address;
    std::vector<std::pair<std::string, std::string>> headers = {};
    std::optional<base::Bytes> body = {}; // with one it's a POST
    double connectTimeout = 0;            // seconds; 0 = 10
    double timeout = 0;                   // from the start to the last byte; 0 = until nothing has moved for 10 seconds
    // Requests with one verifier share connections, but with no others: on a reused one nobody is asked.
    std::shared_ptr<const HttpVerifier> verifier = {};
    std::shared_ptr<HttpReceiver> receiver = {};
};

struct HttpResponse {
    int status = 0;
    std::string reason;
    base::OrderedMap<std::string, std::vector<std::string>> headers; // names in lower case
    base::Bytes body;                                                // gzip is undone; empty with a receiver
};

// Dropping the last reference aborts the transfer.
class HttpTransfer {
public:
    enum class State { Initial, Queued, Processing, Finished, Error, Aborted, ConnectionTimedOut, TimedOut };

    ~HttpTransfer();
    State state() const { return state_; }
    bool isDone() const { return state_ >= State::Finished; }
    // Null until there is one, which also a transfer that ended in an error can have.
    HttpResponse* response() { return response_ ? &*response_ : nullptr; }
    const std::string& error() const { return error_; } // of the transfer; an HTTP status is none
    float progress() const;                             // of the body; 1 once it is over, whatever came of it
    void abort();
    // Looks now, not at the next frame: for who has to block the main thread.
    void poll();

private:
    friend class Http;
    struct Job;
    explicit HttpTransfer(std::shared_ptr<Job> job);

    std::shared_ptr<Job> job_;
    State state_ = State::Queued;
    std::optional<HttpResponse> response_;
    std::string error_;
    uint64_t received_ = 0;  // by the receiver
    bool announced_ = false; // its length
};

class Http {
public:
    static Http& Instance();
    Http();
    ~Http();

    // Throws std::invalid_argument for a header with a line break.
    std::shared_ptr<HttpTransfer> send(HttpRequest request);

    void frame(); // once in each; the world does it for the process's own
    size_t running() const;

    // Calls to these hosts go to this machine, to the ports that stand in `folder`/ports at that moment.
    void useLocalServer(const std::string& folder, const std::vector<std::string>& hosts);
    bool usesLocalServer() const;
    // A root that counts beside the system's own. The file is read at each new connection.
    void trust(const std::string& pemFile);

private:
    friend class HttpTransfer;
    struct Settings;
    class Line;

    std::shared_ptr<Settings> settings_;
    std::vector<std::unique_ptr<Line>> lines_;
    std::vector<std::weak_ptr<HttpTransfer>> transfers_;
};

// Reads a whole file, or whatever else an address names: file://…, jar:file://FOLDER!/assets/…, http(s)://… It goes on
// while the main thread stands still.
class AddressReader {
public:
    explicit AddressReader(const std::string& address);
    ~AddressReader();
    const std::string& address() const { return address_; }
    bool isDone();
    float progress();
    const std::string& error(); // empty where there is none
    const base::Bytes& bytes();
    std::string text() { return std::string(base::textOf(bytes())); }

private:
    struct File;

    std::string address_, error_;
    std::shared_ptr<File> file_;
    std::shared_ptr<HttpTransfer> transfer_;
    base::Bytes bytes_;
};

}
