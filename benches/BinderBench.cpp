/*
 * Times a call from a script into a host function by name, for FunctionBinder with its mediator
 * against plain Lua. Both sides hold the same 300 functions and call the same eight of them with
 * the same arguments. Ours looks each function up before the call and gets its result through a
 * callback, while Lua runs a loop that was compiled beforehand.
 */
#include "benches/Bench.h"
#include "script/FunctionCallMediator.h"
#include <lua5.4/lua.hpp>

// A script calls eight of 300 functions by name, each with two integers, and gets their sum.
BENCH(binder) {
    auto functions = std::make_shared<FunctionUtil::FunctionBinder>();
    FunctionUtil::FunctionCallMediatorUseFunctions mediator;
    mediator.Functions(functions);
    std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), lua_close);
    std::vector<std::string> called;
    for (int i = 0; i < 300; ++i) {
        std::string name = "hostFunction" + std::to_string(i);
        functions->bindSA(name, [](const ScrArg& a, const ScrArg& b) { return ScrArg::ret(a.I64() + b.I64()); });
        lua_register(lua.get(), name.c_str(), [](lua_State* l) {
            lua_pushinteger(l, luaL_checkinteger(l, 1) + luaL_checkinteger(l, 2));
            return 1;
        });
        // Picks i = 5, 42, 79, 116, 153, 190, 227 and 264, which are eight names spread over the
        // whole range, so the resize below changes nothing. With fewer matches it would add empty
        // names, and these would end up in the Lua script as well.
        if (i % 37 == 5) called.push_back(name);
    }
    called.resize(8);

    constexpr int rounds = 1000;
    std::vector<ScrArg> args(FunctionUtil::FunctionBinder::MaxArgNum);
    int64_t sum = 0;
    FunctionUtil::FunctionCallMediator::Callback callback = [&](const ScrArg* result) { sum += result->I64(); };
    auto ours = [&] {
        FunctionUtil::WaitingCall waiting;
        for (int i = 0; i < rounds; ++i) {
            for (auto& name : called) {
                args[0].I64(i);
                args[1].I64(2);
                if (mediator.isExist(name, 2)) mediator.call(name, args, 2, waiting, callback);
            }
        }
        bench::keep(sum);
    };

    std::string script = "local sum = 0\nfor i = 1, " + std::to_string(rounds) + " do\n";
    for (auto& name : called) script += "sum = sum + " + name + "(i, 2)\n";
    script += "end\nreturn sum";
    luaL_loadstring(lua.get(), script.c_str());
    auto theirs = [&] {
        // luaL_loadstring left the compiled chunk at index 1. lua_call takes the function off the
        // stack, so a copy is pushed for each run, and the pop below brings the stack back to the
        // chunk alone.
        lua_pushvalue(lua.get(), 1);
        lua_call(lua.get(), 0, 1);
        bench::keep(lua_tointeger(lua.get(), -1));
        lua_pop(lua.get(), 1);
    };
    bench::compare("binder", ours, {{"lua", theirs}});
}
