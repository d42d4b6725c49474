/*
 * Measures how long the triggers of 60 skills take to check their conditions for five units,
 * beside the same conditions as Lua functions. The units are copies of one template, and all
 * conditions are made to hold, so a pass on either side counts 300 skills. Before the comparison
 * it also reports whether a pass allocates memory.
 */
#include "battle/control/UnitChargeCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/control/UnitMoveCtrl.h"
#include "battle/skills/SkillTrigger.h"
#include "battle/skills/SkillTriggerType.h"
#include "battle/units/UnitBase.h"
#include "battle/units/UnitBattleParam.h"
#include "benches/Bench.h"
#include "core/ServiceLocatorClassCollection.h"
#include "core/time/AppTime.h"
#include "engine/World.h"
#include "tests/tables/TableBundle.h"
#include <iostream>
#include <lua5.4/lua.hpp>

using namespace engine;
using UnitCtrl::Skill::SkillTrigger;
using Type = UnitCtrl::Skill::SkillTriggerType;

// The conditions of a party's passive skills, once a frame. All hold, so that none is spared. Lua reads what they ask
// for from a table that somebody else has filled.
BENCH(triggers) {
    constexpr int Units = 5, Skills = 60;
    World world;
    TableBundle tables;
    Common::AppTime::Instance()->init();
    Object* source = nullptr;
    {
        // Ends with the block, so that only the source is a template and the units copied from it
        // below are not.
        World::MakingTemplates making;
        source = Object::create("unit");
        source->add<UnitBase>();
        source->add<UnitMainCtrl>();
        source->add<UnitMoveCtrl>();
        source->add<UnitChargeCtrl>();
    }
    std::vector<UnitBase*> units;
    std::vector<SkillTrigger> triggers(Skills);
    for (int i = 0; i < Units; i++) {
        units.push_back(instantiate(source)->get<UnitBase>());
        units.back()->setBattleParam(std::make_shared<UnitBattleParam>());
        // The maximum is set before the hit points are reset, so that the unit starts with 1000 of
        // 1000.
        units.back()->getBattleParam()->maxHitPoint = 1000;
        units.back()->resetHitPoint();
    }
    for (int i = 0; i < Skills; i++) {
        // The limits run from 0 to 59 percent, which a unit at full health passes.
        triggers[size_t(i)].addCondition(Type::HpOver, float(i), "", units[0]);
        triggers[size_t(i)].addCondition(Type::WhenNotDashing, 0, "", units[0]);
        triggers[size_t(i)].addCondition(Type::WhenNotCharging, 0, "", units[0]);
    }
    const auto check = [&] {
        int held = 0;
        for (UnitBase* unit : units)
            for (SkillTrigger& trigger : triggers) held += trigger.check(unit);
        // A condition that fails would spare the ones after it and make the pass look cheaper, so
        // all 5 * 60 have to hold.
        if (held != Units * Skills) throw std::runtime_error("a condition fails");
    };

    const std::unique_ptr<lua_State, decltype(&lua_close)> lua(luaL_newstate(), lua_close);
    std::string text = "local skills = {}\n";
    for (int i = 0; i < Skills; i++)
        text += "skills[" + std::to_string(i + 1) +
                "] = function(u) return u.hitPoint / u.maxHitPoint * 100 >= " + std::to_string(i) +
                " and not u.isDashing and u.charge == 0 end\n";
    text += "local units = {}\nfor i = 1, " + std::to_string(Units) +
            " do units[i] = {hitPoint = 1000, maxHitPoint = 1000, isDashing = false, charge = 0} end\n"
            "return function()\nlocal held = 0\nfor i = 1, #units do local u = units[i]\n"
            "for k = 1, #skills do if skills[k](u) then held = held + 1 end end end\nreturn held end";
    // Leaves the function that the text returns at the bottom of the stack, at index 1, where the
    // bench finds it.
    if (luaL_dostring(lua.get(), text.c_str())) throw std::runtime_error(lua_tostring(lua.get(), -1));

    // The first pass may still allocate things that stay. Only the second one is counted.
    check();
    const int64_t before = bench::allocations();
    check();
    if (bench::allocations() != before) std::cout << "triggers allocates!\n";
    bench::compare("triggers", check, {{"lua", [&] {
                                            // The call takes the function off the stack, so it
                                            // gets a copy. Popping the result afterwards leaves
                                            // the stack as it was for the next run.
                                            lua_pushvalue(lua.get(), 1);
                                            lua_call(lua.get(), 0, 1);
                                            lua_pop(lua.get(), 1);
                                        }}});
    ServiceLocatorClassCollection::release();
}
