#pragma once
#include "base/Bytes.h"
#include <netinet/in.h>
#include <stdexcept>
#include <utility>

namespace Vell::Library {

struct SocketError : std::runtime_error {
    explicit SocketError(int code);
    explicit SocketError(const std::string& text) : std::runtime_error(text) {}
    int code = -1;
};

// An address that datagrams come from or go to.
struct Endpoint {
    sockaddr_storage address{};
    socklen_t size = 0;

    static Endpoint resolve(const std::string& host, int port); // the first one; throws SocketError
    bool operator==(const Endpoint& other) const;               // the same host and port
    std::string host() const;
    int port() const;
};

// A socket that closes with its last owner. Until then nobody else can get its number.
class Socket {
public:
    explicit Socket(int descriptor) : descriptor_(descriptor) {}
    Socket(Socket&& other) noexcept : descriptor_(std::exchange(other.descriptor_, -1)) {}
    Socket& operator=(Socket&&) = delete;
    ~Socket();

    static Socket connect(const Endpoint& to, int milliseconds); // TCP; waits so long at most
    static Socket datagrams(const Endpoint& to);                 // UDP, connected to nobody

    void shutdown(); // wakes whoever waits for it
    bool waitToRead(int milliseconds) const;
    void write(base::ByteView bytes);       // all of it
    size_t read(uint8_t* to, size_t most);  // what is there; 0: nothing
    bool isOver() const { return isOver_; } // the other side has closed it
    // What becomes of a datagram is not known here: it may be lost.
    void sendTo(const Endpoint& to, base::ByteView datagram);
    Endpoint bindAny(); // a port of its own, before anything is sent; gives where it is
    size_t receiveFrom(Endpoint& from, uint8_t* to, size_t most);

private:
    int descriptor_;
    bool isOver_ = false;
};

}
