#include "server/GameApi.h"

namespace server {

using base::Value;

namespace {

void enterProfile(const Call& call) {
    call.setBlock("profile", call.block("profile")
                                 .with("user_id", call.account->id)
                                 .with("last_login_at", static_cast<int64_t>(time(nullptr))));
}

Value create(Call& call) {
    call.account = call.accounts.create(std::string(call.request["d"].asText()));
    enterProfile(call);
    const Account& a = *call.account;
    return Value::map({{"asset_version", call.assetVersion},
                       {"login_id", a.id},
                       {"session_id", a.session},
                       {"token", a.token},
                       {"tutorial_progress", call.block("tutorial_progress")},
                       {"uh", a.hash},
                       {"user_id", a.id}});
}

Value login(Call& call) {
    if (!call.account) throw Refusal{Token};
    call.accounts.newSession(*call.account);
    enterProfile(call);
    return Value::map({{"asset_version", call.assetVersion},
                       {"session_id", call.account->session},
                       {"tutorial_progress", call.block("tutorial_progress")}});
}

const Endpoints endpoints{{"api/v2/account/create", create}, {"api/v2/account/login", login}};

}
}
