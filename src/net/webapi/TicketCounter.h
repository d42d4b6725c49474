#pragma once
#include <cstdint>
#include <vector>

namespace WebApi {

// Numbers the requests, so that a server can tell a repeated one from a new one. A live ticket holds one of `capacity`
// slots; tickets that lie a multiple of it apart share theirs.
class TicketCounter {
public:
    class Ticket {
    public:
        explicit Ticket(uint32_t identifier) : identifier_(identifier) {}
        uint32_t Identifier() const { return identifier_; }

    private:
        uint32_t identifier_;
    };

    TicketCounter(uint32_t capacity, uint32_t start);

    Ticket purchase();
    bool consume(Ticket ticket); // false where its slot is free already
    bool verify(Ticket ticket) const { return flags_[ticket.Identifier() % flags_.size()]; }
    void clear();

private:
    std::vector<bool> flags_;
    uint32_t counter_;
};

}
