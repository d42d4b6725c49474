/*
 * Hands out rising numbers and keeps a flag for each live one, found by the number modulo the
 * capacity.
 */
#include "net/webapi/TicketCounter.h"
#include <algorithm>

namespace WebApi {

// A capacity of 0 becomes 1, since the slots are found by a modulo.
TicketCounter::TicketCounter(uint32_t capacity, uint32_t start) : flags_(std::max(capacity, 1u)), counter_(start) {}

TicketCounter::Ticket TicketCounter::purchase() {
    // Counts first: with a start of 5 the first ticket is 6.
    ++counter_;
    flags_[counter_ % flags_.size()] = true;
    return Ticket(counter_);
}

bool TicketCounter::consume(Ticket ticket) {
    bool live = verify(ticket);
    flags_[ticket.Identifier() % flags_.size()] = false;
    return live;
}

void TicketCounter::clear() { flags_.assign(flags_.size(), false); }

}
