// Shots and blows that would be without effect: nothing tells that in a fight.
#include "battle/shots/AttackDefine.h"
#include "battle/shots/ShotDefine.h"
#include "packer/checks/Cells.h"
#include "packer/checks/RowChecks.h"

namespace packer {

using base::Value;

namespace {

// "pshot_gun" of "pshot_gun_2_1": the event has its command behind it, and its own number.
std::string shotOf(std::string id) {
    // Each turn cuts at the last underscore: "pshot_gun_2_1", "pshot_gun_2", "pshot_gun". Without
    // an underscore rfind gives npos, and the smaller value, the size, leaves the id as it is.
    for (int number = 0; number < 2; ++number) id.resize(std::min(id.size(), id.rfind('_')));
    return id;
}

// Shots and attacks number their event types by enumerations of their own, so the same number has
// to be read by the table it comes from.
bool firesBullet(const Value& event, bool isShot) {
    const int64_t type = wholeOf(event, "eventType");
    if (!isShot) return AttackDefine::isBullet(AttackEventType(type));
    return ShotEventType(type) == ShotEventType::Bullet || ShotEventType(type) == ShotEventType::BulletEffect;
}

// Bullets of one look wait in one pool.
std::string lookOf(const KnownRows& rows, const Value& event) {
    // The event names a row of playerBulletParameter, and the effectId of that row is the look.
    // Two different bullets can therefore share one. Without such a row the look is empty.
    const Value* bullet = rows.rowsOf("playerBulletParameter").find(textOf(event, "effectId"));
    return bullet ? textOf(*bullet, "effectId") : "";
}

// Who fires has as many bullets as stand here. Events are read up to the first number that is missing.
void checkPools(const KnownRows& rows) {
    constexpr double fires = 2, standard = 1;
    for (const char* table : {"playerShotEvent", "enemyShotEvent", "attackEvent"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // The name keeps its last underscore: for "pshot_gun_2_3" it is "pshot_gun_2_", atoi
            // reads 3 behind it, and the event before is "pshot_gun_2_2". Only the direct
            // neighbour is asked for, so one gap gives one refusal and not one for each event
            // behind it.
            const std::string event = id.string(), name = event.substr(0, event.rfind('_') + 1);
            const std::string before = name + std::to_string(std::atoi(event.c_str() + name.size()) - 1);
            if (!event.ends_with("_1") && !rows.rowsOf(table).contains(before))
                rows.refuse(table, event, "eventType", "there is no \"" + before + "\", so nobody reads this one");
            if (table != std::string("attackEvent") && numberOf(row, "eventType") == fires &&
                numberOf(row, "shotType") <= standard && numberOf(row, "count") < 1)
                rows.refuse(table, event, "effectId", "needs \"count\", how many leave: without it none does");
        }
    for (const char* table : {"playerShotEvent", "attackEvent"}) {
        const bool isShot = table != std::string("attackEvent");
        std::set<std::pair<std::string, std::string>> brought; // looks, by the shots whose events bring them
        // All events are gone through once before any is judged, as the one that brings the pool
        // can stand behind the one that uses it.
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (firesBullet(row, isShot) && numberOf(row, "poolSize") > 0)
                brought.emplace(shotOf(id.string()), lookOf(rows, row));
        // An event without "poolSize" passes only if it isn't of type 2 and some event of the same
        // shot brings bullets of the same look. Only a missing key is refused here, not a size
        // that is written.
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (firesBullet(row, isShot) && !row.contains("poolSize") &&
                (numberOf(row, "eventType") == fires || !brought.contains({shotOf(id.string()), lookOf(rows, row)})))
                rows.refuse(table, id.string(), "effectId",
                            "needs \"poolSize\", how many of them fly at once: without it nothing leaves");
    }
}

// Funnels of one look wait in one pool, to which each event of a shot adds its own.
void checkFunnels(const KnownRows& rows) {
    constexpr double launches = 3;
    std::map<std::pair<std::string, std::string>, double> pools;
    const Value& events = rows.rowsOf("playerShotEvent");
    // Gives the sum itself and not a copy, so the first loop can add to it. A pool that is asked
    // for the first time starts at 0.
    const auto poolOf = [&](std::string_view id, const Value& row) -> double& {
        return pools[{shotOf(std::string(id)), textOf(row, "effectId")}];
    };
    // The sums have to be complete before the next loop compares: with sizes of 2 and 1 in one
    // pool there is room for 3, so a "count" of 3 passes in either event and 4 is refused.
    for (auto [id, row] : events.asMap())
        if (numberOf(row, "eventType") == launches) poolOf(id.string(), row) += numberOf(row, "poolSize");
    for (auto [id, row] : events.asMap())
        if (numberOf(row, "eventType") == launches && poolOf(id.string(), row) < numberOf(row, "count"))
            rows.refuse("playerShotEvent", id.string(), "count",
                        "is more than \"poolSize\" has room for: the others don't come");

    constexpr double pastTarget = 9, afterTarget = 10; // ways of chasing: one fires by itself, the other only in flight
    for (auto [id, row] : rows.rowsOf("funnelParams").asMap()) {
        const double chase = numberOf(row, "chaseType");
        const bool isFlying = numberOf(row, "skipShotPhase") != 0;
        // Without a shot there is nothing to fire, so the way of chasing doesn't matter.
        if (textOf(row, "shotId").empty()) continue;
        // Chase 10 can meet both rules: once "skipShotPhase" is set, the second branch asks it for
        // a "shotInterval" as well. Only chase 9 does without one.
        if (chase == afterTarget && !isFlying)
            rows.refuse("funnelParams", id.string(), "chaseType", "needs \"skipShotPhase\": 1, or they never shoot");
        else if (isFlying && chase != pastTarget && numberOf(row, "shotInterval") <= 0)
            rows.refuse("funnelParams", id.string(), "skipShotPhase",
                        "needs \"shotInterval\", the seconds from shot to shot, or they never shoot");
    }
}

// By its number a command knows its charge, and its end, for which it waits for all of its events.
void checkCommands(const KnownRows& rows) {
    std::set<std::string> own; // of weapons and skills: what bullets and funnels fire has 0 everywhere
    for (const char* table : {"weapon_base", "skillActive"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) own.insert(textOf(row, "shotId"));
    std::map<std::string, std::string> endless; // events, by their commands
    std::set<std::string> ended;
    for (auto [id, row] : rows.rowsOf("playerShotEvent").asMap()) {
        const std::string event = id.string(), shot = shotOf(event);
        if (shot == event || !own.contains(shot)) continue;
        // atoi stops at the next underscore: behind "pshot_gun_" of "pshot_gun_2_1" stands "2_1",
        // which gives command 2.
        const int command = std::atoi(event.c_str() + shot.size() + 1);
        if (wholeOf(row, "commandType") != command)
            rows.refuse("playerShotEvent", event, "commandType",
                        "is the number of the command once more: " + std::to_string(command));
        const auto category = ShotDefine::commandIdToCategory(command);
        const auto type = ShotEventType(wholeOf(row, "eventType"));
        // Only the event's own number is cut off, so all events of one command share this name,
        // such as "pshot_gun_2".
        const std::string name = event.substr(0, event.rfind('_'));
        if (type == ShotEventType::Command) ended.insert(name);
        // Only a freeze in a shot or a special command needs an end. emplace keeps the first such
        // event, so a command is refused once.
        if (type == ShotEventType::Freeze && (ShotDefine::isShotCategory(category) || ShotDefine::isSpCommand(command)))
            endless.emplace(name, event);
    }
    // Compared only now, since the event that ends a command can stand behind the one that
    // freezes.
    for (const auto& [command, event] : endless)
        if (!ended.contains(command))
            rows.refuse("playerShotEvent", event, "eventType",
                        "never ends, and she couldn't fire again: give \"freeze\" to another event of the command");
}

// Taps, shots out of a dash and the charge are commands of their own.
void checkGuns(const KnownRows& rows) {
    constexpr double gun = 2;
    const KnownRows::Tables events{"playerShotEvent"};
    for (auto [id, row] : rows.rowsOf("weapon_base").asMap()) {
        const std::string shot = textOf(row, "shotId");
        // A weapon for whose shot has() finds nothing at all is passed over, and isn't refused for
        // eight missing commands.
        if (numberOf(row, "category") != gun || !rows.has(events, shot, true)) continue;
        std::string missing;
        // The numbers are gathered first, so that one refusal names them all, such as "2, 5".
        for (int command = 1; command <= 8; ++command)
            if (const std::string number = std::to_string(command); !rows.has(events, shot + "_" + number, true))
                missing += (missing.empty() ? "" : ", ") + number;
        if (!missing.empty())
            rows.refuse("weapon_base", id.string(), "shotId",
                        "playerShotEvent has no \"" + shot + "_N_1\" for the commands " + missing +
                            ": nothing would leave");
    }
}

void checkBullets(const KnownRows& rows) {
    constexpr double mostDamage = 20, mostSpeed = 10;
    for (const char* table : {"playerBulletParameter", "enemyBulletParameter"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // A std::string and not a plain literal, so that "Id" and "Scale" can be added:
            // "hitEffect" asks for "hitEffectId" and "hitEffectScale".
            for (const std::string effect : {"effect", "muzzleEffect", "hitEffect", "endLifeTimeEffect"})
                if (!textOf(row, effect + "Id").empty() && !row.contains(effect + "Scale"))
                    rows.refuse(table, id.string(), effect + "Id",
                                "needs \"" + effect + "Scale\": without it nobody sees it");
            // A ratio of 1.5 passes, while 150, meant as a percentage, is above 20 and refused.
            if (numberOf(row, "damageRatio") > mostDamage)
                rows.refuse(table, id.string(), "damageRatio", "is a share, not a percentage: 1 is a plain hit");
        }
    const std::tuple<const char*, double, const char*> others[] = {
        {"enemyBulletParameter", 0, "needs \"usage\": 1, or it hits enemies and no player"},
        {"playerBulletParameter", 1, "needs \"usage\": 0, or it hits players and no enemy"}};
    // The number beside each table is the usage that is refused, not the one it needs. A row that
    // is empty altogether is let be.
    for (const auto& [table, usage, what] : others)
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (numberOf(row, "usage") == usage && !row.empty()) rows.refuse(table, id.string(), "usage", what);
    for (const char* table : {"playerBallisticsParameter", "enemyBallisticsParameter"})
        for (auto [id, row] : rows.rowsOf(table).asMap()) {
            // Both speeds have to be there, as the bullet is held to the second; each is then held
            // against the limit by itself.
            if (numberOf(row, "speed") > 0 && numberOf(row, "speedMax") <= 0)
                rows.refuse(table, id.string(), "speed", "needs \"speedMax\": without it the bullet ends at once");
            for (const char* speed : {"speed", "speedMax"})
                if (numberOf(row, speed) > mostSpeed)
                    rows.refuse(table, id.string(), speed, "goes so far in each frame: 10 at most");
        }
}

// An attack looks for its events by the motions that it can have.
void checkBlows(const KnownRows& rows) {
    // Motions that the game itself looks for, taken from AttackDefine, so this check follows when
    // its lists change.
    std::set<std::string> motions;
    for (const AttackType type : {AttackType::Normal, AttackType::Ex, AttackType::Sp, AttackType::SpCombo})
        for (const std::string& motion : AttackDefine::getAttackTypeMotionIdList(type)) motions.insert(motion);
    std::map<std::string, std::set<std::string>> played; // motions of the combos that go with an attack
    // Equipment names its attack and combo by keys of its own, so each table comes with the two to
    // read. The underscore behind the combo's name keeps "combo_1" from also taking the rows of
    // "combo_10".
    for (auto [table, attack, combo] : {std::array{"weapon_base", "attackId", "comboId"},
                                        {"skillActive", "attackId", "comboId"},
                                        {"equipment_base", "exAttackId", "exComboId"}})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            for (auto [name, command] : rows.rowsOf("comboPattern").asMap())
                if (name.string().starts_with(textOf(row, combo) + "_"))
                    played[textOf(row, attack)].insert(textOf(command, "motionId"));
    for (auto [id, row] : rows.rowsOf("attackEvent").asMap()) {
        const std::string event = id.string(), attack = shotOf(event), motion = textOf(row, "motionId");
        // An attack that no row pairs with a combo isn't held against one below. Otherwise the
        // motion is taken from the id: for the attack "sword_a" and the event "sword_a_d01_1",
        // what lies between is "_d01", and without its underscore "d01" has to be among those
        // played.
        const auto combos = played.find(attack);
        if (!motion.empty() && !motions.contains(motion))
            rows.refuse("attackEvent", event, "motionId",
                        "no attack looks for \"" + motion +
                            "\": blows have d01 to d12, those of special attacks x01 to x14");
        else if (const std::string its = event.substr(attack.size(), event.rfind('_') - attack.size());
                 combos != played.end() && its.size() > 1 && !combos->second.contains(its.substr(1)))
            rows.refuse("attackEvent", event, "motionId",
                        "no combo that goes with \"" + attack + "\" plays \"" + its.substr(1) + "\"");
    }
}

void checkShields(const KnownRows& rows) {
    // A shield gets one refusal at most: without hit points the template isn't looked at. A
    // missing template is let pass if the shield is invincible.
    for (auto [id, row] : rows.rowsOf("shieldParameter").asMap())
        if (numberOf(row, "hp") <= 0)
            rows.refuse("shieldParameter", id.string(), "hp", "needs to be above 0, or the shield breaks at once");
        else if (textOf(row, "templateName").empty() && numberOf(row, "invincible") <= 0)
            rows.refuse("shieldParameter", id.string(), "templateName",
                        "is missing: bullets strike its collider, so nothing would be held off");
}

// The first row says how many there are.
void checkCombos(const KnownRows& rows) {
    const Value& all = rows.rowsOf("comboPattern");
    std::map<std::string, std::vector<std::string>> blows;
    for (auto [id, row] : all.asMap()) {
        const std::string name = id.string();
        // Finds the last sign that isn't a digit. In "combo_a_12" that is the underscore before
        // 12, so the row belongs to "combo_a". Ids that end in another way are left out.
        if (const size_t number = name.find_last_not_of("0123456789"); number != name.npos && name[number] == '_')
            blows[name.substr(0, number)].push_back(name);
    }
    // With the rows _0, _1 and _2 the first has to say 3 in "commandMax". A smaller number would
    // leave blows unplayed, and without _0 there is no row to say it, so that is refused first.
    for (const auto& [combo, own] : blows)
        if (const Value* first = all.find(combo + "_0"); !first)
            rows.refuse("comboPattern", own.front(), "comboId",
                        "there is no \"" + combo + "_0\", with which it begins");
        else if (numberOf(*first, "commandMax") != double(own.size()))
            rows.refuse("comboPattern", combo + "_0", "commandMax",
                        "it has " + std::to_string(own.size()) + " rows: only so many as stand here are played");
}

}

// Each check reads the rows anew and leaves nothing behind for the next, so their order only
// decides in which order mistakes are told.
void checkShots(const KnownRows& rows) {
    checkPools(rows);
    checkFunnels(rows);
    checkCommands(rows);
    checkGuns(rows);
    checkShields(rows);
    checkBullets(rows);
    checkBlows(rows);
    checkCombos(rows);
}

}
