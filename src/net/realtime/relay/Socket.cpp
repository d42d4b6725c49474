#include "net/realtime/relay/Socket.h"
#include <arpa/inet.h>
#include <cstring>
#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <unistd.h>

namespace Vell::Library {

constexpr int MostSecondsToWrite = 15; // to somebody who reads nothing

SocketError::SocketError(int code) : std::runtime_error(std::strerror(code)), code(code) {}

// --- addresses

Endpoint Endpoint::resolve(const std::string& host, int port) {
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    const int error = getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found);
    if (error || !found) throw SocketError(gai_strerror(error));
    Endpoint endpoint;
    std::memcpy(&endpoint.address, found->ai_addr, found->ai_addrlen);
    endpoint.size = found->ai_addrlen;
    freeaddrinfo(found);
    return endpoint;
}

static base::ByteView hostOf(const sockaddr_storage& a) {
    if (a.ss_family == AF_INET6)
        return {reinterpret_cast<const uint8_t*>(&reinterpret_cast<const sockaddr_in6&>(a).sin6_addr), 16};
    return {reinterpret_cast<const uint8_t*>(&reinterpret_cast<const sockaddr_in&>(a).sin_addr), 4};
}

bool Endpoint::operator==(const Endpoint& other) const {
    const base::ByteView a = hostOf(address), b = hostOf(other.address);
    return address.ss_family == other.address.ss_family && port() == other.port() &&
           !std::memcmp(a.data(), b.data(), a.size());
}

std::string Endpoint::host() const {
    char text[INET6_ADDRSTRLEN] = "";
    inet_ntop(address.ss_family, hostOf(address).data(), text, sizeof text);
    return text;
}

int Endpoint::port() const { // lies at the same place for both families
    return ntohs(reinterpret_cast<const sockaddr_in&>(address).sin_port);
}

// --- sockets

Socket::~Socket() {
    if (descriptor_ >= 0) ::close(descriptor_);
}

static int open(const Endpoint& to, int type) {
    const int descriptor = ::socket(to.address.ss_family, type | SOCK_CLOEXEC, 0);
    if (descriptor < 0) throw SocketError(errno);
    return descriptor;
}

Socket Socket::connect(const Endpoint& to, int milliseconds) {
    const int descriptor = open(to, SOCK_STREAM | SOCK_NONBLOCK);
    const auto fail = [descriptor](int code) {
        ::close(descriptor);
        throw SocketError(code);
    };
    if (::connect(descriptor, reinterpret_cast<const sockaddr*>(&to.address), to.size) != 0) {
        if (errno != EINPROGRESS) fail(errno);
        pollfd wait{descriptor, POLLOUT, 0};
        if (::poll(&wait, 1, milliseconds) <= 0) fail(ETIMEDOUT);
        int error = 0;
        socklen_t size = sizeof error;
        ::getsockopt(descriptor, SOL_SOCKET, SO_ERROR, &error, &size);
        if (error) fail(error);
    }
    ::fcntl(descriptor, F_SETFL, ::fcntl(descriptor, F_GETFL) & ~O_NONBLOCK);
    const int on = 1;
    ::setsockopt(descriptor, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    const timeval most{MostSecondsToWrite, 0};
    ::setsockopt(descriptor, SOL_SOCKET, SO_SNDTIMEO, &most, sizeof most);
    return Socket(descriptor);
}

Socket Socket::datagrams(const Endpoint& to) { return Socket(open(to, SOCK_DGRAM)); }

void Socket::shutdown() { ::shutdown(descriptor_, SHUT_RDWR); }

bool Socket::waitToRead(int milliseconds) const {
    pollfd wait{descriptor_, POLLIN, 0};
    return ::poll(&wait, 1, milliseconds) > 0;
}

void Socket::write(base::ByteView bytes) {
    while (!bytes.empty()) {
        const ssize_t sent = ::send(descriptor_, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        if (sent < 0 && errno == EINTR) continue;
        if (sent < 0) throw SocketError(errno);
        bytes = bytes.subspan(size_t(sent));
    }
}

size_t Socket::read(uint8_t* to, size_t most) {
    const ssize_t got = ::recv(descriptor_, to, most, MSG_DONTWAIT);
    if (got == 0) isOver_ = true;
    if (got < 0 && errno != EAGAIN && errno != EINTR) throw SocketError(errno);
    return got > 0 ? size_t(got) : 0;
}

void Socket::sendTo(const Endpoint& to, base::ByteView datagram) {
    ::sendto(descriptor_, datagram.data(), datagram.size(), MSG_NOSIGNAL | MSG_DONTWAIT,
             reinterpret_cast<const sockaddr*>(&to.address), to.size);
}

Endpoint Socket::bindAny() {
    sockaddr_in any{};
    any.sin_family = AF_INET;
    if (::bind(descriptor_, reinterpret_cast<const sockaddr*>(&any), sizeof any) != 0) throw SocketError(errno);
    Endpoint local;
    local.size = sizeof local.address;
    ::getsockname(descriptor_, reinterpret_cast<sockaddr*>(&local.address), &local.size);
    return local;
}

size_t Socket::receiveFrom(Endpoint& from, uint8_t* to, size_t most) {
    from.size = sizeof from.address;
    const ssize_t got =
        ::recvfrom(descriptor_, to, most, MSG_DONTWAIT, reinterpret_cast<sockaddr*>(&from.address), &from.size);
    return got > 0 ? size_t(got) : 0;
}

}
