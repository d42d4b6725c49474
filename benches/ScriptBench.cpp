/*
 * Times three programs in our script language and in Lua: a counting loop, a recursive function
 * and calls of host functions. compare() stores our text as "main" and asks for it anew in each
 * run, while the Lua peer compiles its text once and calls the result again and again.
 */
#include "benches/Bench.h"
#include "tests/script/Scripts.h"
#include <lua5.4/lua.hpp>

namespace {

struct Lua {
    explicit Lua(const std::string& text) : state(luaL_newstate(), lua_close) {
        // Leaves the compiled text as a function at place 1 of the stack. No standard library is
        // opened, so the text can use only the language and what is registered.
        luaL_loadstring(state.get(), text.c_str());
    }
    void run() {
        // lua_call() takes the function off the stack, so it gets a copy and place 1 stays for the
        // next run.
        lua_pushvalue(state.get(), 1);
        lua_call(state.get(), 0, 0);
    }
    std::unique_ptr<lua_State, decltype(&lua_close)> state;
};

void compare(const char* name, const std::string& ours, Lua& lua, Scripts& scripts) {
    scripts.texts["main"] = ours;
    bench::compare(name,
                   [&] {
                       scripts.get("main")->play(); // a fresh copy each time, as the game makes it
                   },
                   {{"lua", [&] { lua.run(); }}});
}

}

BENCH(script_loop) {
    Scripts scripts;
    Lua lua("i = 0 sum = 0 n = 1000000\n::top::\ni = i + 1\nsum = sum + i\nif i < n then goto top end");
    compare("script-loop", "i = 0\nsum = 0\nn = 1000000\n*top\ni = i + 1\nsum = sum + i\nif i < n\ngoto \"top\"\nend",
            lua, scripts);
}

BENCH(script_function) {
    Scripts scripts;
    // fib(22) is 17,711 and takes 57,313 calls.
    Lua lua("function fib(n) if n < 2 then return n end return fib(n - 1) + fib(n - 2) end\nfib(22)");
    compare("script-function", "func fib(n)\nif n < 2\nreturn n\nend\nreturn fib(n - 1) + fib(n - 2)\nend\nfib(22)",
            lua, scripts);
}

// The calls of the bench "binder", made by a script.
BENCH(script_calls) {
    Scripts scripts;
    std::string ours = "i = 0\nsum = 0\n*top\ni = i + 1\n", theirs = "sum = 0 for i = 1, 10000 do\n";
    for (int n = 0; n < 300; ++n) {
        std::string name = "hostFunction" + std::to_string(n);
        scripts.functions->bindSA(name,
                                  [](const ScrArg& a, const ScrArg& b) { return ScrArg::ret(a.I64() + b.I64()); });
        // Of the 300 functions only 5, 42, 79 and so on to 264 are called: 8 a round, 80,000 in
        // 10,000 rounds.
        if (n % 37 != 5) continue;
        ours += "sum = sum + " + name + "(i, 2)\n";
        theirs += "sum = sum + " + name + "(i, 2)\n";
    }
    // Compiled before the functions exist, which works because Lua looks up globals when it runs.
    Lua peer(theirs + "end");
    for (int n = 0; n < 300; ++n) {
        lua_register(peer.state.get(), ("hostFunction" + std::to_string(n)).c_str(), [](lua_State* l) {
            lua_pushinteger(l, luaL_checkinteger(l, 1) + luaL_checkinteger(l, 2));
            return 1;
        });
    }
    compare("script-calls", ours + "if i < 10000\ngoto \"top\"\nend", peer, scripts);
}
