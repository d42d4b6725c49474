#include "net/webapi/wire/Param.h"
#include "server/Clock.h"
#include "server/GameApi.h"
#include "server/Service.h"
#include "server/rules/Upkeep.h"

namespace server {

using base::Value;

namespace {

// What players tell each other: ten digits, which don't show how many accounts there are. 999 999 937 is a prime.
int64_t codeOf(int64_t account) { return 1'000'000'000 + account % 999'999'937 * 514'229 % 999'999'937; }

void enterProfile(const Call& call) {
    call.setBlock("profile", call.block("profile")
                                 .with("user_id", call.account->id)
                                 .with("user_code", codeOf(call.account->id))
                                 .with("last_login_at", Clock::now()));
}

// What a device opens the account with from now on.
Value credentials(const Call& call) {
    const Account& a = *call.account;
    return Value::map({{"asset_version", call.assetVersion},
                       {"session_id", a.session},
                       {"token", a.token},
                       {"tutorial_progress", call.block("tutorial_progress")},
                       {"uh", a.hash},
                       {"user_id", a.id}});
}

Value create(Call& call) {
    call.account = call.accounts.create(std::string(call.request["d"].asText()));
    enterProfile(call);
    putRight(call);
    return credentials(call).with("login_id", call.account->id);
}

Value login(Call& call) {
    if (!call.account) throw Refusal{Token};
    call.accounts.newSession(*call.account);
    enterProfile(call);
    putRight(call);
    return Service::tell("login", Value::map({{"asset_version", call.assetVersion},
                                              {"session_id", call.account->session},
                                              {"tutorial_progress", call.block("tutorial_progress")}}));
}

// For developers. A name that nobody has gets an account; newcomers have no tutorial that could be skipped.
Value loginByName(Call& call) {
    std::string name = WebApi::Param::Apidebug::Account::LoginByName(call.request).Name().value_or("");
    if (name.empty()) throw Refusal{Token}; // as many players are called before they have chosen one
    Call other{call.accounts, call.accounts.byName(name), call.request, call.assetVersion};
    if (!other.account) {
        other.account = call.accounts.create("");
        call.accounts.setUsed(*other.account); // so that the next name gets another one
        other.setBlock("profile", other.block("profile").with("name", name));
    }
    call.accounts.newSession(*other.account);
    enterProfile(other);
    putRight(other);
    return credentials(other);
}

const Endpoints endpoints{{"api/v2/account/create", create},
                          {"api/v2/account/login", login},
                          {"apidebug/v2/account/login_by_name", loginByName}};

}
}
