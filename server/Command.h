#pragma once
#include "server/Accounts.h"

namespace server {

// What a test says to the server, beside the faults of Faults.h. A file in answers/ adds its own:
//
//     const Command paid{"paid", [](Accounts& accounts, const std::string& rest) { … }};
//
// An exception tells the test what is wrong.
struct Command {
    using Act = void (*)(Accounts& accounts, const std::string& rest);
    Command(const char* word, Act act);

    // False where no command has the first word. The accounts are locked meanwhile.
    static bool carryOut(Accounts& accounts, const std::string& words);
};

}
