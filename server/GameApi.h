#pragma once
#include "net/webapi/wire/Wire.h"
#include "server/Call.h"

namespace server {

class Faults;

// Result codes that end a game's session on the device.
enum Code { Maintenance = 10, SheetVersion = 12, Session = 202, Token = 204 };
struct Refusal {
    int code;
};

// Gives the "result" of the answer. Throws a Refusal for a code; what the game's rules refuse is a "status" instead.
using Endpoint = base::Value (*)(Call&);

// A file in answers/ adds its endpoints: static const Endpoints endpoints{{"api/v2/home/top", top}};
struct Endpoints {
    Endpoints(std::initializer_list<std::pair<std::string, Endpoint>> list);
};

// The game's calls: opens a request, finds its account, carries it out once and seals the answer.
class GameApi {
public:
    struct Post {
        std::string path, token, session, sheetVersion, body;
        bool isForm = false; // for developers: a form with JSON, answered in JSON, neither of them enciphered
    };
    struct Answer {
        int status = 200;
        std::string body{};
        std::vector<std::pair<std::string, std::string>> headers{};
        bool silent = false; // the line stays open, and nothing comes
    };

    // Only a server for developers reads forms, where the token alone proves an account, and has "apidebug/".
    GameApi(Accounts& accounts, Faults& faults, WebApi::Wire::Key bootstrap, std::string revisionsFile,
            bool forDevelopers);
    Answer answer(const Post& post);

private:
    base::Bytes carryOut(const std::string& path, Endpoint endpoint, Call& call, const std::string& body);

    Accounts& accounts_;
    Faults& faults_;
    WebApi::Wire::Key bootstrap_;
    std::string revisionsFile_;
    bool forDevelopers_;
};

}
