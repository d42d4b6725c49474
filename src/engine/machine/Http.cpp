#include "engine/machine/Http.h"
#include "base/Text.h"
#include "engine/Pace.h"
#include "engine/World.h"
#include "engine/files/Files.h"
#include <algorithm>
#include <atomic>
#include <charconv>
#include <csignal>
#include <curl/curl.h>
#include <deque>
#include <mutex>
#include <openssl/err.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <set>
#include <sstream>
#include <thread>

namespace engine {
namespace {

using State = HttpTransfer::State;

constexpr size_t largestBody = 256 << 20; // in memory
constexpr size_t mostWaiting = 4 << 20;   // bytes that a receiver hasn't taken yet; then the server has to wait
constexpr long longestSilence = 10;       // seconds, for transfers that may take as long as they need

// The line broke, or the server went: in the middle of an answer, or before both had agreed. The latter says nothing
// against its certificate.
bool hasLostLine(CURLcode code, std::string_view details) {
    if (code == CURLE_RECV_ERROR || code == CURLE_PARTIAL_FILE) return true;
    constexpr std::string_view signs[] = {"Recv failure", "Send failure",      "in connection to", "reset by peer",
                                          "Broken pipe",  "SSL_ERROR_SYSCALL", "unexpected eof"};
    return code == CURLE_SSL_CONNECT_ERROR &&
           std::ranges::any_of(signs, [&](auto sign) { return details.find(sign) != details.npos; });
}

// The game sorts failures by these words.
std::string errorText(CURLcode code, const char* details) {
    std::string text = *details ? details : curl_easy_strerror(code);
    if (hasLostLine(code, text)) return text;
    switch (code) {
    case CURLE_COULDNT_RESOLVE_HOST: return "java.net.UnknownHostException: " + text;
    case CURLE_PEER_FAILED_VERIFICATION:
    case CURLE_SSL_CONNECT_ERROR:
    case CURLE_SSL_CERTPROBLEM:
    case CURLE_SSL_ISSUER_ERROR:
    case CURLE_SSL_CACERT_BADFILE: return "javax.net.ssl.SSLHandshakeException: " + text;
    default: return text;
    }
}

struct Lists {
    curl_slist *headers = nullptr, *connectTo = nullptr;
    ~Lists() {
        curl_slist_free_all(headers);
        curl_slist_free_all(connectTo);
    }
    static void add(curl_slist*& list, const std::string& text) {
        curl_slist* more = curl_slist_append(list, text.c_str());
        if (!more) throw std::bad_alloc();
        list = more;
    }
};

}

// What all transfers of an Http look up.
struct Http::Settings {
    std::mutex mutex;
    std::vector<std::string> roots;
    std::string serverFolder;
    std::set<std::string> localHosts;
    std::set<std::shared_ptr<HttpTransfer::Job>> jobs;
};

// One transfer, as both threads see it. Below the mutex stands what is handed over.
struct HttpTransfer::Job {
    HttpRequest request;
    Lists lists;
    std::shared_ptr<Http::Settings> settings;
    Http::Line* line = nullptr;

    // The network thread's own.
    CURL* easy = nullptr;
    char details[CURL_ERROR_SIZE] = {};
    HttpResponse arriving;
    bool told = false; // the head has been handed over
    bool tooLarge = false;

    std::atomic<uint64_t> received = 0;
    std::atomic<int64_t> length = -1;

    std::mutex mutex;
    Pace::Work work = Pace::begin();
    bool started = false, hasHead = false, paused = false, over = false;
    HttpResponse head;
    std::deque<base::Bytes> blocks;
    size_t waiting = 0;
    State end = State::Error;
    std::string error;

    static size_t takeHeader(char* text, size_t, size_t size, void* self) {
        auto& job = *static_cast<Job*>(self);
        std::string_view line = base::trimmed({text, size});
        if (line.starts_with("HTTP/")) { // also after a redirection or an interim answer
            job.arriving = {};
            size_t at = std::min(line.find(' '), line.size());
            line = base::trimmed(line.substr(at));
            std::from_chars(line.data(), line.data() + line.size(), job.arriving.status);
            job.arriving.reason = base::trimmed(line.substr(std::min(line.find(' '), line.size())));
        } else if (size_t colon = line.find(':'); colon != std::string_view::npos && colon > 0) {
            job.arriving.headers[base::toLower(base::trimmed(line.substr(0, colon)))].emplace_back(
                base::trimmed(line.substr(colon + 1)));
        }
        return size;
    }

    void tellHead() {
        if (std::exchange(told, true) || arriving.status == 0) return;
        curl_off_t announced = -1;
        curl_easy_getinfo(easy, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
        length = announced;
        std::lock_guard lock(mutex);
        head.status = arriving.status;
        head.reason = arriving.reason;
        head.headers = arriving.headers;
        hasHead = true;
    }

    static size_t takeBody(char* bytes, size_t, size_t size, void* self) {
        auto& job = *static_cast<Job*>(self);
        job.tellHead();
        if (job.request.receiver) {
            std::lock_guard lock(job.mutex);
            if (job.waiting > mostWaiting) {
                job.paused = true;
                return CURL_WRITEFUNC_PAUSE;
            }
            job.blocks.emplace_back(bytes, bytes + size);
            job.waiting += size;
        } else {
            base::Bytes& body = job.arriving.body;
            if (body.size() + size > largestBody) {
                job.tooLarge = true;
                return 0;
            }
            body.insert(body.end(), bytes, bytes + size);
        }
        job.received += size;
        return size;
    }

    void finish(CURLcode code) {
        tellHead();
        curl_off_t ready = 0;
        curl_easy_getinfo(easy, CURLINFO_PRETRANSFER_TIME_T, &ready);
        {
            std::lock_guard lock(mutex);
            head.body = std::move(arriving.body);
            if (code == CURLE_OK)
                end = State::Finished;
            else if (code == CURLE_OPERATION_TIMEDOUT)
                end = ready > 0 ? State::TimedOut : State::ConnectionTimedOut;
            else if (code == CURLE_COULDNT_CONNECT || hasLostLine(code, details))
                end = State::ConnectionTimedOut; // nobody is there: a refusal is only the quicker way to learn it
            else
                end = State::Error;
            if (code != CURLE_OK) error = tooLarge ? "the answer is too large" : errorText(code, details);
            over = true;
            work = nullptr;
        }
    }
};

// A thread with its own connections.
class Http::Line {
public:
    using Job = std::shared_ptr<HttpTransfer::Job>;

    Line(std::shared_ptr<Settings> settings, std::shared_ptr<const HttpVerifier> verifier)
        : verifier(std::move(verifier)), settings_(std::move(settings)), multi_(curl_multi_init()) {
        if (!multi_ || !roots_) throw std::bad_alloc();
        thread_ = std::thread([this] { run(); });
    }
    ~Line() {
        post([this] { ending_ = true; });
        thread_.join();
        for (auto& [easy, job] : jobs_) drop(*job);
        curl_multi_cleanup(multi_);
        X509_STORE_free(roots_);
    }

    void start(Job job) {
        post([this, job] { begin(job); });
    }
    void stop(Job job) {
        post([this, job] {
            if (!job->easy) return;
            jobs_.erase(job->easy);
            drop(*job);
        });
    }
    void resume(Job job) {
        post([job] {
            if (job->easy) curl_easy_pause(job->easy, CURLPAUSE_CONT);
        });
    }

    const std::shared_ptr<const HttpVerifier> verifier;

private:
    void post(std::function<void()> command) {
        {
            std::lock_guard lock(mutex_);
            commands_.push_back(std::move(command));
        }
        curl_multi_wakeup(multi_);
    }

    void run() {
        while (true) {
            std::vector<std::function<void()>> commands;
            {
                std::lock_guard lock(mutex_);
                commands.swap(commands_);
            }
            for (auto& command : commands) command();
            if (ending_) return;
            int running = 0;
            curl_multi_perform(multi_, &running);
            int left = 0;
            while (CURLMsg* message = curl_multi_info_read(multi_, &left)) {
                if (message->msg != CURLMSG_DONE) continue;
                auto found = jobs_.find(message->easy_handle);
                if (found == jobs_.end()) continue;
                Job job = found->second;
                jobs_.erase(found);
                job->finish(message->data.result);
                drop(*job);
            }
            curl_multi_poll(multi_, nullptr, 0, 1000, nullptr);
        }
    }

    void drop(HttpTransfer::Job& job) {
        if (!job.easy) return;
        curl_multi_remove_handle(multi_, job.easy);
        curl_easy_cleanup(std::exchange(job.easy, nullptr));
    }

    void begin(const Job& job) {
        CURL* easy = curl_easy_init();
        if (!easy) throw std::bad_alloc();
        job->easy = easy;
        {
            std::lock_guard lock(job->mutex);
            job->started = true;
        }
        const HttpRequest& request = job->request;
        bool secure = base::toLower(request.address.substr(0, 8)) == "https://";
        auto set = [easy](CURLoption option, auto value) { curl_easy_setopt(easy, option, value); };
        auto milliseconds = [](double seconds) { return std::max(1L, static_cast<long>(seconds * 1000)); };

        set(CURLOPT_URL, request.address.c_str());
        set(CURLOPT_PROTOCOLS_STR, "http,https");
        set(CURLOPT_REDIR_PROTOCOLS_STR, secure ? "https" : "http,https");
        set(CURLOPT_HTTP_VERSION, static_cast<long>(CURL_HTTP_VERSION_1_1));
        set(CURLOPT_NOSIGNAL, 1L);
        set(CURLOPT_QUICK_EXIT, 1L); // else an aborted transfer holds all others up until its host's name is resolved
        set(CURLOPT_ERRORBUFFER, job->details);
        set(CURLOPT_HTTPHEADER, job->lists.headers);
        if (job->lists.connectTo) {
            set(CURLOPT_CONNECT_TO, job->lists.connectTo);
            set(CURLOPT_NOPROXY, "*");
        }
        if (request.body) {
            set(CURLOPT_POST, 1L);
            set(CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body->size()));
            set(CURLOPT_POSTFIELDS, reinterpret_cast<const char*>(request.body->data()));
        } else {
            set(CURLOPT_FOLLOWLOCATION, 1L);
            set(CURLOPT_MAXREDIRS, 5L);
        }
        if (!request.receiver) set(CURLOPT_ACCEPT_ENCODING, "gzip");
        set(CURLOPT_CONNECTTIMEOUT_MS,
            milliseconds(request.connectTimeout > 0 ? request.connectTimeout : longestSilence));
        if (request.timeout > 0) {
            set(CURLOPT_TIMEOUT_MS, milliseconds(request.timeout));
        } else {
            set(CURLOPT_LOW_SPEED_LIMIT, 1L); // bytes a second
            set(CURLOPT_LOW_SPEED_TIME, longestSilence);
        }
        set(CURLOPT_HEADERFUNCTION, HttpTransfer::Job::takeHeader);
        set(CURLOPT_HEADERDATA, job.get());
        set(CURLOPT_WRITEFUNCTION, HttpTransfer::Job::takeBody);
        set(CURLOPT_WRITEDATA, job.get());

        set(CURLOPT_SSL_VERIFYPEER, 1L);
        set(CURLOPT_SSL_VERIFYHOST, 2L);
        set(CURLOPT_SSLVERSION, static_cast<long>(CURL_SSLVERSION_TLSv1_2));
        set(CURLOPT_CAINFO, static_cast<const char*>(nullptr)); // see prepareTls
        set(CURLOPT_CAPATH, static_cast<const char*>(nullptr));
        set(CURLOPT_SSL_CTX_FUNCTION, prepareTls);
        set(CURLOPT_SSL_CTX_DATA, this);

        jobs_[easy] = job;
        curl_multi_add_handle(multi_, easy);
    }

    // Not where it sends her on to another host.
    bool isToLocalServer(CURL* easy) const {
        const auto job = jobs_.find(easy);
        long redirections = 0;
        curl_easy_getinfo(easy, CURLINFO_REDIRECT_COUNT, &redirections);
        return redirections == 0 && job != jobs_.end() && job->second->lists.connectTo;
    }

    // A connection outlives the request that opened it, so its callbacks know only the line. The line reads the
    // system's roots once: libcurl would do so for each connection, which takes 20 ms. The local server has a root of
    // its own.
    static CURLcode prepareTls(CURL* easy, void* context, void* self) {
        auto& line = *static_cast<Line*>(self);
        auto tls = static_cast<SSL_CTX*>(context);
        if (!line.isToLocalServer(easy) && !std::exchange(line.knowsSystem_, true))
            X509_STORE_set_default_paths(line.roots_);
        std::vector<std::string> roots;
        {
            std::lock_guard lock(line.settings_->mutex);
            roots = line.settings_->roots;
        }
        for (const std::string& path : roots) {
            std::unique_ptr<BIO, decltype(&BIO_free)> file(BIO_new_file(path.c_str(), "r"), BIO_free);
            while (X509* root = file ? PEM_read_bio_X509(file.get(), nullptr, nullptr, nullptr) : nullptr) {
                X509_STORE_add_cert(line.roots_, root);
                X509_free(root);
            }
        }
        ERR_clear_error(); // a file's end counts as one
        SSL_CTX_set1_cert_store(tls, line.roots_);
        if (line.verifier) SSL_CTX_set_cert_verify_callback(tls, verify, self);
        return CURLE_OK;
    }

    static int verify(X509_STORE_CTX* store, void* self) {
        if (X509_verify_cert(store) != 1) return 0;
        auto refuse = [store] {
            X509_STORE_CTX_set_error(store, X509_V_ERR_APPLICATION_VERIFICATION);
            return 0;
        };
        try {
            auto ssl = static_cast<SSL*>(X509_STORE_CTX_get_ex_data(store, SSL_get_ex_data_X509_STORE_CTX_idx()));
            CertificateChain chain;
            if (const char* host = SSL_get_servername(ssl, TLSEXT_NAMETYPE_host_name)) chain.host = host;
            auto take = [](const STACK_OF(X509) * from, std::vector<const X509*> & to) {
                for (int i = 0; i < sk_X509_num(from); ++i) to.push_back(sk_X509_value(from, i));
            };
            take(X509_STORE_CTX_get0_untrusted(store), chain.sent);
            take(X509_STORE_CTX_get0_chain(store), chain.built);
            return (*static_cast<Line*>(self)->verifier)(chain) ? 1 : refuse();
        } catch (...) {
            return refuse();
        }
    }

    std::shared_ptr<Settings> settings_;
    CURLM* multi_;
    X509_STORE* roots_ = X509_STORE_new();
    std::map<CURL*, Job> jobs_;
    std::mutex mutex_;
    std::vector<std::function<void()>> commands_;
    bool ending_ = false, knowsSystem_ = false; // its roots
    std::thread thread_;
};

// --- transfer

HttpTransfer::HttpTransfer(std::shared_ptr<Job> job) : job_(std::move(job)) {}

HttpTransfer::~HttpTransfer() { abort(); }

float HttpTransfer::progress() const {
    if (isDone()) return 1;
    int64_t length = job_->length;
    uint64_t received = job_->request.receiver ? received_ : job_->received.load();
    if (length <= 0) return 0;
    constexpr float almost = 0.99999994f; // it must move up to the last byte: who waits takes a standstill for silence
    return std::min(almost, static_cast<float>(static_cast<double>(received) / static_cast<double>(length)));
}

void HttpTransfer::abort() {
    if (isDone()) return;
    state_ = State::Aborted;
    error_ = "aborted";
    {
        std::lock_guard lock(job_->mutex);
        job_->work = nullptr; // no frame waits for it any more
    }
    std::lock_guard lock(job_->settings->mutex);
    if (job_->settings->jobs.erase(job_)) job_->line->stop(job_);
}

void HttpTransfer::poll() {
    if (isDone()) return;
    std::deque<base::Bytes> blocks;
    bool over = false, resume = false;
    {
        std::lock_guard lock(job_->mutex);
        if (job_->started) state_ = State::Processing;
        if (job_->hasHead && !response_) {
            response_ = job_->head;
            response_->body.clear();
        }
        blocks.swap(job_->blocks);
        job_->waiting = 0;
        resume = std::exchange(job_->paused, false);
        over = job_->over;
    }
    std::shared_ptr<Job> job = job_; // a receiver may drop this transfer
    if (HttpReceiver* receiver = job->request.receiver.get()) {
        if (response_ && !std::exchange(announced_, true) && job->length >= 0) {
            receiver->contentLength(static_cast<uint64_t>(job->length.load()));
        }
        for (const base::Bytes& block : blocks) {
            if (isDone()) return;
            received_ += block.size();
            if (!receiver->receive(block)) return abort();
        }
        if (isDone()) return;
    }
    if (resume) job->line->resume(job);
    if (!over) return;
    std::lock_guard lock(job->mutex);
    state_ = job->end;
    error_ = job->error;
    if (response_) response_->body = std::move(job->head.body);
    std::lock_guard all(job->settings->mutex);
    job->settings->jobs.erase(job);
}

// --- Http

static World::System transfers{Phase::Answers, [] { Http::Instance().frame(); }};

Http& Http::Instance() {
    static Http http;
    return http;
}

Http::Http() : settings_(std::make_shared<Settings>()) {
    static CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
    std::signal(SIGPIPE, SIG_IGN); // a connection that closes while TLS writes must not end the program
    if (ready != CURLE_OK) throw std::runtime_error("no network library");
}

Http::~Http() {
    {
        std::lock_guard lock(settings_->mutex);
        settings_->jobs.clear(); // those who still hold a transfer find no line to stop it on
    }
    lines_.clear();
}

std::shared_ptr<HttpTransfer> Http::send(HttpRequest request) {
    auto job = std::make_shared<HttpTransfer::Job>();
    job->settings = settings_;
    for (const auto& [name, value] : request.headers) {
        if ((name + value).find_first_of(std::string_view("\r\n\0", 3)) != std::string::npos) {
            throw std::invalid_argument("a header holds a line break: " + name);
        }
        Lists::add(job->lists.headers, value.empty() ? name + ";" : name + ": " + value);
    }
    if (request.body) Lists::add(job->lists.headers, "Expect:"); // else large bodies wait for a word of the server
    if (request.receiver) Lists::add(job->lists.headers, "Accept-Encoding: identity");

    size_t scheme = request.address.find("://");
    size_t from = scheme == std::string::npos ? 0 : scheme + 3;
    std::string host = request.address.substr(from, request.address.find_first_of("/?#", from) - from);
    {
        std::lock_guard lock(settings_->mutex);
        if (settings_->localHosts.contains(host)) {
            std::istringstream ports(Files::readText(settings_->serverFolder + "/ports").value_or(""));
            for (std::string name, port; ports >> name >> port;) {
                if (name != request.address.substr(0, scheme)) continue;
                Lists::add(job->lists.connectTo, host + ":" + (name == "https" ? "443" : "80") + ":127.0.0.1:" + port);
            }
        }
    }

    Line* line = nullptr;
    for (auto& one : lines_) {
        if (one->verifier == request.verifier) line = one.get();
    }
    if (!line) line = lines_.emplace_back(std::make_unique<Line>(settings_, request.verifier)).get();
    job->request = std::move(request);
    job->line = line;
    {
        std::lock_guard lock(settings_->mutex);
        settings_->jobs.insert(job);
    }
    std::shared_ptr<HttpTransfer> transfer(new HttpTransfer(job));
    transfers_.push_back(transfer);
    line->start(std::move(job));
    return transfer;
}

void Http::frame() {
    std::vector<std::weak_ptr<HttpTransfer>> now = transfers_; // receivers may send anew
    for (auto& one : now) {
        if (auto transfer = one.lock()) transfer->poll();
    }
    std::erase_if(transfers_, [](auto& one) {
        auto transfer = one.lock();
        return !transfer || transfer->isDone();
    });
}

size_t Http::running() const {
    std::lock_guard lock(settings_->mutex);
    return settings_->jobs.size();
}

void Http::useLocalServer(const std::string& folder, const std::vector<std::string>& hosts) {
    std::lock_guard lock(settings_->mutex);
    settings_->serverFolder = folder;
    settings_->localHosts = {hosts.begin(), hosts.end()};
}

bool Http::usesLocalServer() const {
    std::lock_guard lock(settings_->mutex);
    return !settings_->localHosts.empty();
}

void Http::trust(const std::string& pemFile) {
    std::lock_guard lock(settings_->mutex);
    settings_->roots.push_back(pemFile);
}

// --- other addresses

struct AddressReader::File {
    std::atomic<bool> over = false;
    base::Bytes bytes;
    std::string error;
};

namespace {

std::string unescape(std::string_view text) {
    std::string out;
    for (size_t i = 0; i < text.size(); ++i) {
        unsigned code = 0;
        if (text[i] == '%' && i + 2 < text.size() &&
            std::from_chars(text.data() + i + 1, text.data() + i + 3, code, 16).ptr == text.data() + i + 3) {
            out += static_cast<char>(code);
            i += 2;
        } else {
            out += text[i];
        }
    }
    return out;
}

}

AddressReader::AddressReader(const std::string& address) : address_(address) {
    if (address.starts_with("http://") || address.starts_with("https://")) {
        transfer_ = Http::Instance().send({.address = address});
        return;
    }
    std::string path = address;
    if (path.starts_with("jar:")) path.erase(0, 4); // what came with the program lies in a folder here
    if (path.starts_with("file://")) path = unescape(path.substr(7));
    if (size_t inside = path.find("!/assets/"); inside != std::string::npos) path.replace(inside, 9, "/");
    file_ = std::make_shared<File>();
    std::thread([file = file_, path] {
        try {
            auto bytes = Files::read(path);
            if (bytes)
                file->bytes = std::move(*bytes);
            else
                file->error = "java.io.FileNotFoundException: " + path;
        } catch (const std::exception& error) {
            file->error = error.what();
        }
        file->over = true;
    }).detach();
}

AddressReader::~AddressReader() = default;

bool AddressReader::isDone() {
    if (transfer_) {
        transfer_->poll();
        return transfer_->isDone();
    }
    return file_->over;
}

float AddressReader::progress() { return isDone() ? 1 : transfer_ ? transfer_->progress() : 0; }

const std::string& AddressReader::error() {
    if (!isDone()) return error_;
    if (!transfer_) return file_->error;
    if (error_.empty()) {
        error_ = transfer_->error();
        if (error_.empty() && transfer_->response()->status >= 400) {
            error_ = std::to_string(transfer_->response()->status) + " " + transfer_->response()->reason;
        }
    }
    return error_;
}

const base::Bytes& AddressReader::bytes() {
    if (!isDone()) return bytes_;
    if (!transfer_) return file_->bytes;
    return transfer_->response() ? transfer_->response()->body : bytes_;
}

}
