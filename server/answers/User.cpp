#include "server/GameApi.h"
#include "server/Tables.h"
#include "server/rules/Tutorial.h"
#include "server/rules/Upkeep.h"

namespace server {

using base::Value;

namespace {

// Each block that a "need_" flag asks for. Those without a flag of their own always come.
Value getProperty(Call& call) {
    Tutorial::renewTickets(call);
    static const char* const always[] = {"arbeit_progress", "titles2"};
    Value::Map result;
    auto add = [&](std::string_view name) {
        if (Value block = blockOfToday(call, std::string(name)); !block.isNull()) result.set(name, block);
    };
    for (auto [key, value] : call.request.asMap())
        if (key.text().starts_with("need_") && value.isBool() && value.asBool()) add(key.text().substr(5));
    for (const char* name : always) add(name);
    return result;
}

// The list with what of `more` it lacks.
Value joined(const Value& list, const Value& more) {
    std::vector<Value> all;
    if (!list.isNull()) all.assign(list.asList().begin(), list.asList().end());
    for (const Value& one : more.asList())
        if (std::none_of(all.begin(), all.end(), [&](const Value& known) { return Value::alike(known, one); }))
            all.push_back(one);
    return all;
}

Value setOlder(Call& call) {
    call.setBlock("olders", joined(call.block("olders"), call.request["catalog_ids"]));
    return Value::map();
}

Value setTutorialFlag(Call& call) {
    Value progress = call.block("tutorial_progress");
    const Value* known = progress.find("flags");
    progress = progress.with("flags", joined(known ? *known : Value(), Value::list({call.request["flag"]})));
    call.setBlock("tutorial_progress", progress);
    return Value::map({{"tutorial_progress", progress}});
}

// There is nobody here who could send a push message.
Value registerDeviceToken(Call&) { return Value::map({{"status", 0}}); }

const Endpoints endpoints{{"api/v2/user/get_property", getProperty},
                          {"api/v2/user/set_older", setOlder},
                          {"api/v2/user/set_tutorial_flag", setTutorialFlag},
                          {"api/v2/user/register_device_token", registerDeviceToken}};

}
}
