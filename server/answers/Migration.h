#pragma once
#include <cstdint>
#include <string>

namespace server {

class Accounts;

// The newest account can be taken over with these, as if its player had asked for a number. For tests.
void offerAccount(Accounts& accounts, int64_t number, const std::string& password);

}
