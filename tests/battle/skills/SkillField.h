/*
 * Puts characters with skills on a battle field, using small tables instead of the game's own. The
 * constructor writes the weapons and the gear, and a test adds the rows for its skills before it
 * calls addCharacter() or addSkills(), which look them up by hashed name. Then the test lets
 * frames pass and reads the result through buffs().
 */
#pragma once
#include "battle/control/UnitMainCtrl.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SkillBuffParams.h"
#include "battle/skills/SkillDetailType.h"
#include "battle/skills/SkillValueRange.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/units/UnitBattleParam.h"
#include "tests/battle/Field.h"
#include "user/Chara.h"

// A character on the field with the skills of tables that the test writes.
class SkillField : public Field {
protected:
    using SkillType = BattleUI::SkillType;
    struct Gear {
        // Both fields have defaults, so that a test names just the one it needs.
        std::string special = "";
        std::vector<std::string> passives = {}; // of her arms
    };

    SkillField() {
        UnitCtrl::Skill::SkillValueRange::setupSheetData();
        // The columns that all rows share, with the brace that closes a row. The first row of each
        // table opens the table's own brace, so one more "}" has to follow the last row.
        const char* rest =
            R"(, "armaSeriesId": "arma_series_000", "maxLv": 50, "gradeupType": 1, "qualityType": "growth_standard"})";
        auto row = [&](const std::string& text) { return text + rest; };
        setTable("weapon_base", row(R"({"wep_short": {"category": 1, "type": 3)") + ", " +
                                    row(R"("wep_long": {"category": 2, "type": 3)") + "}");
        setTable("equipment_base", row(R"({"eqp_arm": {"category": 1, "activeSkill": "skill_arm_burst")") + ", " +
                                       row(R"("eqp_leg": {"category": 2, "activeSkill": "skill_leg_repair")") + "}");
    }
    UnitBase* addCharacter(int slot, const Gear& gear) {
        UnitBase* unit = addPlayer(slot);
        addSkills(unit, gear);
        return unit;
    }
    // Kept apart from addCharacter() so that a unit already on the field can get its skills later.
    static void addSkills(UnitBase* unit, const Gear& gear) {
        // With 1000 as the maximum, 500 points are 50 percent. The reset comes after it, so that
        // she starts with the new maximum.
        unit->getBattleParam()->maxHitPoint = 1000;
        unit->resetHitPoint();
        std::vector<base::Hash> ids;
        for (const std::string& id : gear.passives) ids.push_back(base::hashName(id));
        auto piece = [](const char* id, const std::vector<base::Hash>& passives) {
            return std::make_shared<UserData::Equip>(base::hashName(id), 1, 0, 0,
                                                     UserData::IdList(std::span<const base::Hash>(passives)), 0,
                                                     UserData::IdList(), 0, false);
        };
        auto weapon = [](const char* id) {
            return std::make_shared<UserData::Wep>(base::hashName(id), 1, 0, 0, UserData::IdList(), 0,
                                                   UserData::IdList(), 0, false);
        };
        // The passives go on the arms alone; the legs get an empty list, so each id in the gear is
        // brought once.
        const UserData::Chara chara(base::hashName("cbase_005_01"), 1, 0, 0, 0, {}, {}, weapon("wep_short"),
                                    weapon("wep_long"), piece("eqp_arm", ids), piece("eqp_leg", {}), {});
        unit->SkillCtrl()->initialize();
        unit->SkillCtrl()->setupSkills(chara, gear.special, chara.ArmEquip().get(), chara.LegEquip().get(),
                                       chara.WepLong().get(), chara.WepShort().get());
        unit->SkillCtrl()->EnableUpdate = true;
    }
    // A reference to the live values, not a copy: what was read before a frame may differ after
    // it.
    static const UnitCtrl::Skill::SkillBuffParams& buffs(const UnitBase* unit) {
        return *unit->getBattleParam()->buffParams;
    }
    // Asks for new skill details and updates them in the same call, so that no frame has to pass
    // in between.
    static void rebuild(UnitBase* unit) {
        unit->SkillCtrl()->requestUpdateSkillDetail();
        unit->SkillCtrl()->updateSkillDetail();
    }
};
