#include "server/GameApi.h"

namespace server {

using base::Value;

namespace {

// Each block that a "need_" flag asks for. Those without a flag of their own always come.
Value getProperty(Call& call) {
    static const char* const always[] = {"arbeit_progress", "titles2"};
    Value::Map result;
    auto add = [&](std::string_view name) {
        if (Value block = call.block(std::string(name)); !block.isNull()) result.set(name, block);
    };
    for (auto [key, value] : call.request.asMap())
        if (key.text().starts_with("need_") && value.isBool() && value.asBool()) add(key.text().substr(5));
    for (const char* name : always) add(name);
    return result;
}

Value setTutorialFlag(Call& call) {
    Value progress = call.block("tutorial_progress");
    std::vector<Value> flags;
    if (const Value* known = progress.find("flags")) flags.assign(known->asList().begin(), known->asList().end());
    int64_t flag = call.request["flag"].asInt64();
    if (std::none_of(flags.begin(), flags.end(), [&](const Value& f) { return f.asInt64() == flag; }))
        flags.emplace_back(flag);
    progress = progress.with("flags", flags);
    call.setBlock("tutorial_progress", progress);
    return Value::map({{"tutorial_progress", progress}});
}

// There is nobody here who could send a push message.
Value registerDeviceToken(Call&) { return Value::map({{"status", 0}}); }

const Endpoints endpoints{{"api/v2/user/get_property", getProperty},
                          {"api/v2/user/set_tutorial_flag", setTutorialFlag},
                          {"api/v2/user/register_device_token", registerDeviceToken}};

}
}
