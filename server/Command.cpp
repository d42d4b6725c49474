#include "server/Command.h"
#include "base/Json.h"
#include "server/Clock.h"
#include "server/Tables.h"

namespace server {

using base::Value;

namespace {

std::map<std::string, Command::Act>& commands() {
    static std::map<std::string, Command::Act> all;
    return all;
}

// accounts 2: there are as many.
const Command count{"accounts", [](Accounts& accounts, const std::string& rest) {
                        const int64_t all = accounts.database().query("SELECT count(*) FROM account")[0][0].asInt64();
                        if (std::to_string(all) != rest)
                            throw std::runtime_error("there are " + std::to_string(all) + " accounts");
                    }};

// clock 20:00, clock +2h, clock clear
const Command clock{"clock", [](Accounts&, const std::string& rest) { Clock::set(rest); }};

// owns {"resource": {"gold": 5000}}: members of the newest account's blocks, which its device sees after the next
// login. Before there is any account, all begin with them.
const Command owns{"owns", [](Accounts& accounts, const std::string& rest) {
                       for (auto [name, members] : base::readJson(rest).asMap()) accounts.own(name.string(), members);
                   }};

}

Command::Command(const char* word, Act act) { commands()[word] = act; }

bool Command::carryOut(Accounts& accounts, const std::string& words) {
    const size_t end = std::min(words.find(' '), words.size());
    const auto found = commands().find(words.substr(0, end));
    if (found == commands().end()) return false;
    auto lock = accounts.lock();
    Tables::beginRequest();
    found->second(accounts, words.substr(std::min(end + 1, words.size())));
    return true;
}

}
