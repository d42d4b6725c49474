#include "battle/enemies/EnemyActionCtrl.h"
#include "battle/enemies/LogicCtrl.h"
#include "battle/units/UnitManager.h"
#include "benches/Bench.h"
#include "engine/Transform.h"
#include "tests/battle/enemies/EnemyField.h"
#include <lua5.4/lua.hpp>

// A frame of 100 enemies. Each plays an action of 30 orders, three of which run while the others wait for their time or
// for something to happen, and its logic asks ten conditions.
namespace {

constexpr int ENEMIES = 100;

struct Battle : EnemyField {
    std::vector<EnemyBase*> enemies;

    Battle() {
        std::string action = "@UnitActionData  finishTime=-1\n"
                             "    TargetAuto  actionTime=-1\n"
                             "    TurnTarget  actionTime=-1  Speed=180\n"
                             "    MoveRelative  actionTime=-1  Speed=8  Position=(0, 0, -12)\n";
        for (int i = 0; i < 9; ++i) {
            action += "    Shoot  invokeTime=" + std::to_string(100000 + i) + "\n";
            action += "    Shoot  invokeTime=-1  invoke=[LifeUnder, 10, 1]\n";
            action += "    Shoot  invokeTime=-1  invoke=[Leave, 900]\n";
        }
        write("act", action);
        std::string judge = "[LifeRate, 10, Under, Persent]";
        for (int i = 0; i < 4; ++i) judge += ", [OffenceDist, 1, Under], [LifeRate, 10, Under, Persent]";
        write("lgc", "@LogicPerson  type=Enemy\n"
                     "    Fight  branchJudge=[[IsLockOn, true]]\n"
                     "        Pattern  judge=[" +
                         judge +
                         "]  actions=[act]\n"
                         "        Pattern  actions=[act]\n");
        load();
        makeTarget({0, 0, 40});
        const auto kind = params();
        kind->logicIds = {"lgc"};
        for (int i = 0; i < ENEMIES; ++i)
            enemies.push_back(
                makeEnemy(kind, {.position = {float(i % 10) * 4, 0, float(i / 10) * 4}, .logic = 0})->EnemyBase());
        EnemyField::play(1);
    }
    void frame() {
        for (EnemyBase* enemy : enemies) {
            enemy->ActionCtrl()->Update();
            bench::keep(enemy->LogicCtrl()->Update(enemy->ActionCtrl()));
        }
    }
};

// The same rules as somebody would script them.
constexpr const char* SCRIPT = R"(
local sqrt, atan, sin, cos, deg, rad, min = math.sqrt, math.atan, math.sin, math.cos, math.deg, math.rad, math.min
local target = {x = 0, z = 40}
local dt = 1 / 50

local function distance(e) return sqrt((target.x - e.x) ^ 2 + (target.z - e.z) ^ 2) end
local conditions = {
    Time = function() return true end,
    LifeUnder = function(e, o) return o.p0 >= e.life / e.maxLife * 100 end,
    Leave = function(e, o) return distance(e) >= o.p0 end,
}
local judges = {
    LifeRate = function(e, j) return e.life / e.maxLife * 100 <= j.p0 end,
    OffenceDist = function(e, j) return distance(e) <= j.p0 end,
}
local run = {
    TargetAuto = function(e) e.lookX, e.lookZ = target.x, target.z end,
    TurnTarget = function(e, o)
        local way = (deg(atan(e.lookX - e.x, e.lookZ - e.z)) - e.yaw + 180) % 360 - 180
        if way ~= 0 then e.turn = e.turn + way * min(1, o.speed * dt / (way < 0 and -way or way)) end
    end,
    MoveRelative = function(e, o)
        local yaw = rad(e.yaw)
        local x, z = e.lookX + sin(yaw) * o.offset - e.x, e.lookZ + cos(yaw) * o.offset - e.z
        local length = sqrt(x * x + z * z)
        if length > 0 then
            local share = min(1, o.speed * dt / length)
            e.moveX, e.moveZ = e.moveX + x * share, e.moveZ + z * share
        end
    end,
    Shoot = function() end,
}

local enemies = {}
for i = 0, 99 do
    local orders = {
        {type = "TargetAuto", kind = "Time", time = 0, running = true},
        {type = "TurnTarget", kind = "Time", time = 0, running = true, speed = 180},
        {type = "MoveRelative", kind = "Time", time = 0, running = true, speed = 8, offset = -12},
    }
    for k = 0, 8 do
        orders[#orders + 1] = {type = "Shoot", kind = "Time", time = 100000 + k}
        orders[#orders + 1] = {type = "Shoot", kind = "LifeUnder", time = -1, p0 = 10}
        orders[#orders + 1] = {type = "Shoot", kind = "Leave", time = -1, p0 = 900}
    end
    local judge = {{type = "LifeRate", p0 = 10}}
    for k = 1, 4 do
        judge[#judge + 1] = {type = "OffenceDist", p0 = 1}
        judge[#judge + 1] = {type = "LifeRate", p0 = 10}
    end
    enemies[#enemies + 1] = {x = i % 10 * 4, z = i // 10 * 4, yaw = 0, turn = 0, moveX = 0, moveZ = 0, life = 100,
        maxLife = 100, now = 1, lookX = 0, lookZ = 0, orders = orders, judge = judge, locked = true}
end

function frame()
    for _, e in ipairs(enemies) do
        local before = e.now
        e.now = before + dt
        for _, o in ipairs(e.orders) do
            if o.running then run[o.type](e, o) end
        end
        for _, o in ipairs(e.orders) do
            if not o.running and (o.time < 0 or (before <= o.time and o.time < e.now)) and conditions[o.kind](e, o) then
                o.running = true
                run[o.type](e, o)
            end
        end
        e.x, e.z, e.yaw = e.x + e.moveX, e.z + e.moveZ, e.yaw + e.turn
        e.moveX, e.moveZ, e.turn = 0, 0, 0
        local holds = e.locked
        for _, j in ipairs(e.judge) do holds = judges[j.type](e, j) and holds end
        if holds then error("nobody is hurt") end
    end
end
)";

struct Script {
    lua_State* lua = luaL_newstate();
    Script() {
        luaL_openlibs(lua);
        if (luaL_dostring(lua, SCRIPT)) throw std::runtime_error(lua_tostring(lua, -1));
    }
    ~Script() { lua_close(lua); }
    void frame() {
        lua_getglobal(lua, "frame");
        if (lua_pcall(lua, 0, 0, 0)) throw std::runtime_error(lua_tostring(lua, -1));
    }
};

}

BENCH(enemies) {
    Battle battle;
    Script script;
    bench::compare("enemies", [&] { battle.frame(); }, {{"lua-5.4", [&] { script.frame(); }}});
}
