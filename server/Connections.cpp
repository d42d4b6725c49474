#include "server/Connections.h"
#include <openssl/ssl.h>
#include <set>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace server {
namespace {

using Clock = std::chrono::steady_clock;

constexpr auto HeadTime = std::chrono::seconds(10), IdleTime = std::chrono::seconds(5); // the library ends idle ones

// The connection of a thread. Its handle is one of our own, so that it can't name another one after its end.
struct Connection {
    int handle;
    Clock::time_point due = Clock::now() + HeadTime;

    explicit Connection(int socket) : handle(dup(socket)) {
        std::lock_guard lock(mutex);
        all.insert(this);
    }
    ~Connection() {
        std::lock_guard lock(mutex);
        all.erase(this);
        close(handle);
    }
    void setDue(Clock::time_point time) {
        std::lock_guard lock(mutex);
        due = time;
    }
    static void endLate() {
        std::lock_guard lock(mutex);
        for (Connection* connection : all)
            if (Clock::now() > connection->due) shutdown(connection->handle, SHUT_RDWR);
    }

    static inline std::mutex mutex;
    static inline std::set<Connection*> all;
};

thread_local std::unique_ptr<Connection> own;

class Threads : public httplib::TaskQueue {
public:
    // The library's newer versions return whether there was room, older ones nothing.
    using Taken = decltype(std::declval<httplib::ThreadPool&>().enqueue(nullptr));
    Taken enqueue(std::function<void()> serve) override {
        Connection::endLate();
        return pool_.enqueue([serve = std::move(serve)] {
            serve();
            own.reset();
        });
    }
    void shutdown() override { pool_.shutdown(); }
    void on_idle() override { Connection::endLate(); }

private:
    httplib::ThreadPool pool_{256};
};

}

void limitHeads(httplib::SSLServer& server, httplib::Server::HandlerWithResponse next) {
    server.new_task_queue = [] { return new Threads; };
    server.set_idle_interval(1);
    SSL_CTX_set_info_callback(server.ssl_context(), [](const SSL* ssl, int where, int) {
        if (where & SSL_CB_HANDSHAKE_START && !own) own = std::make_unique<Connection>(SSL_get_fd(ssl));
    });
    server.set_pre_routing_handler(
        [next = std::move(next)](const httplib::Request& request, httplib::Response& answer) {
            if (own) own->setDue(Clock::time_point::max()); // it has come
            return next(request, answer);
        });
    server.set_logger([](const httplib::Request&, const httplib::Response&) { // after the answer
        if (own) own->setDue(Clock::now() + IdleTime + HeadTime);
    });
}

}
