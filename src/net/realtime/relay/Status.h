#pragma once

namespace Vell::Library {

// How the relay has taken a request. From BAD_REQ on it has failed.
struct Status {
    static constexpr int OK = 1, BAD_REQ = 2, FORBIDDEN = 3, NOT_FOUND = 4, SERVER_ERR = 5, UNAVAILABLE = 6,
                         UNKNOWN = 99;
};

}
