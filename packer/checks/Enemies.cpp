// What enemies name must be there: a battle would go on without it, and nobody would know why.
#include "base/Folder.h"
#include "base/Nearest.h"
#include "base/Text.h"
#include "battle/enemies/EnemyDemoType.h"
#include "battle/units/BattleLockonInterest.h"
#include "core/EnumHelper.h"
#include "core/GearType.h"
#include "packer/Assets.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/Check.h"
#include "packer/checks/EnemyRows.h"
#include "packer/checks/KnownRows.h"
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using engine::TextForm;

namespace {

// Works in two steps: the constructor gathers the known names from asset files and tables, then
// check compares with them whatever names something. Findings inside an asset are thrown as
// ContentError with a line, those in table rows go to rows_.refuse with row and column.
class Enemies {
public:
    Enemies(const fs::path& content, const KnownRows& rows) : rows_(rows), enemies_(rowsOf("enemyParameter")) {
        for (const fs::path& file : base::filesBelow(content / "bundles")) {
            if (file.extension() != ".asset") continue;
            const TextForm::Node node = TextForm::read(textIn(file), theme);
            // The name of the root node decides what a file is, not its folder. The key is the
            // file name without extension, as rows and orders write it; if two files of one kind
            // share it, the first one read stays.
            for (auto [type, list] : {std::pair{"UnitActionData", &actions_},
                                      {"LogicPerson", &logics_},
                                      {"LogicSectionMultiJumpCond", &jumps_}})
                if (node.name == type) list->emplace(file.stem(), File{file, node});
        }
        // Effects and shots are known by the names of their rows, interests and ailments by a
        // column inside the row, because that is what orders write.
        for (auto [id, row] : rowsOf("enemy_effect_parameter").asMap()) effects_.insert(id.string());
        for (auto [id, row] : rowsOf("battle_lockon_interest").asMap()) interests_.insert(textOf(row, "interest_id"));
        for (auto [id, row] : rowsOf("badStatus").asMap()) ailments_.insert(textOf(row, "statusId"));
        for (const char* table : {"playerShotEvent", "enemyShotEvent"})
            for (auto [id, row] : rowsOf(table).asMap()) shots_.insert(id.string());
    }

    void check() const {
        // checkOrder throws at its first finding, so every order gets an attempt of its own. A
        // logic file is a single attempt below: its first finding ends the look at that file.
        for (const auto& [name, file] : actions_)
            for (const TextForm::Node& order : file.node.children) attempt([&] { checkOrder(file, order); });
        for (const auto& [name, file] : logics_) attempt([&] { checkLogic(file); });
        for (const Files* files : {&actions_, &logics_, &jumps_})
            for (const auto& [name, file] : *files) checkAilments(file, file.node);
        checkRows("enemyParameter", {"actionSpawn", "actionLeave", "actionMain", "actionPath"}, actions_, "action");
        // checkRows asks only whether a name is among the keys, so empty File values are enough to
        // check enemies against each other.
        Files enemies;
        for (auto [id, row] : enemies_.asMap()) enemies.emplace(id.string(), File());
        checkRows("enemyParameter", {"baseId", "childIds"}, enemies, "enemy");
        checkRows("enemyParameter", {"logic"}, logics_, "logic");
        checkSupporters();
        for (auto [id, row] : enemies_.asMap()) {
            checkIndices(id.string());
            checkCommands(id.string(), row);
            checkKept(id.string(), row);
            // Only a row that has the shieldType column itself is looked at, but both values are
            // read through its bases: an angle that a base gives is enough. An angle of 0 counts
            // as none.
            if (row.contains("shieldType") && !EnemyRows::cell(enemies_, id.string(), "shieldType").isNull() &&
                EnemyRows::cell(enemies_, id.string(), "shieldAngle").isNull())
                rows_.refuse("enemyParameter", id.string(), "shieldType",
                             "needs \"shieldAngle\", the degrees to each side: without it it stops nothing");
        }
        checkAlarms();
        checkInterests();
        checkTables();
    }

private:
    struct File {
        fs::path path;
        TextForm::Node node;
    };
    using Files = std::map<std::string, File>;

    const Value& rowsOf(const std::string& table) const { return rows_.rowsOf(table); }

    // "there is no action "x"; did you mean "y"?"
    template <class Known>
    static std::string missing(const char* kind, std::string_view name, const Known& known) {
        return std::string("there is no ") + kind + " \"" + std::string(name) + "\"" + base::nearestNames(name, known);
    }

    // An empty name means that nothing is named, and passes. Otherwise the name must be a key of
    // files, on which checkLogic relies when it fetches the jump file right after.
    static void need(const Files& files, const char* kind, std::string_view name, const File& where, int line) {
        if (!name.empty() && !files.contains(std::string(name)))
            throw ContentError(where.path, missing(kind, name, files), line);
    }

    // Goes from check to check and throws at the first that fails, so an order shows one finding
    // at a time. The effect name has to come last, since an order without one returns there.
    void checkOrder(const File& file, const TextForm::Node& order) const {
        if (const auto* action = order.fields.find("ActionName"))
            need(actions_, "action", action->value.asText(), file, action->line);
        if (const auto* interest = order.fields.find("LockonInterestName");
            interest && !interest->value.asText().empty() && !interests_.contains(interest->value.asText()))
            throw ContentError(file.path, missing("interest", interest->value.asText(), interests_), interest->line);
        // With a finishTime of 2, an order at 2.5 is refused and one at exactly 2 passes. A
        // negative or absent finishTime sets no end, and an order that has isImportant or enabled,
        // whatever the value, is left alone.
        const auto *begin = order.fields.find("invokeTime"), *end = file.node.fields.find("finishTime");
        if (begin && end && end->value.asDouble() >= 0 && begin->value.asDouble() > end->value.asDouble() &&
            !order.fields.find("isImportant") && !order.fields.find("enabled"))
            throw ContentError(file.path, "never comes: the action ends before it, by its finishTime", begin->line);
        if (order.name == "Effect" && !order.fields.find("actionTime") && !order.fields.find("ResidueFlag"))
            throw ContentError(file.path, "an effect without an actionTime goes before anybody sees it", order.line);
        // A trail is stricter than an effect: its actionTime must be there and be above 0, and no
        // ResidueFlag replaces it. The finding points to the field if there is one, else to the
        // order.
        const auto* time = order.fields.find("actionTime");
        if (order.name == "EffectTrail" && (!time || time->value.asDouble() <= 0))
            throw ContentError(file.path, "a trail needs an actionTime above 0, the seconds for which it is drawn",
                               time ? time->line : order.line);
        const auto *effect = order.fields.find("EffectName"), *byElement = order.fields.find("AttributeFlag");
        if (!effect || effect->value.asText().empty()) return;
        std::string name(effect->value.asText());
        // With AttributeFlag set, "flame" is looked up as "flameno", and a finding names that
        // longer form, which is the row that has to exist.
        if (byElement && byElement->value.asBool()) name += "no"; // the plain one of its elements
        if (!effects_.contains(name)) throw ContentError(file.path, missing("effect", name, effects_), effect->line);
    }

    // An order's StatusName, and conditions such as [BadStatus, stun].
    void checkAilments(const File& file, const TextForm::Node& node) const {
        // Hides the static need on purpose of a different outcome: each unknown name is an attempt
        // of its own, so one node can show several.
        const auto need = [&](const Value& name, int line) {
            if (!name.asText().empty() && !ailments_.contains(name.asText()))
                attempt([&] {
                    throw ContentError(file.path, missing("statusId of badStatus", name.asText(), ailments_), line);
                });
        };
        // Takes itself as a parameter because a lambda can't call itself by name. Conditions may
        // lie at any depth, as in [[BadStatus, stun], [BadStatus, burn]]: the outer list doesn't
        // match, its two inner ones do. Values that aren't lists end the descent.
        const auto look = [&](const auto& self, const Value& value, int line) -> void {
            if (!value.isList()) return;
            const auto list = value.asList();
            if (list.size() > 1 && list[0].isText() && list[0].asText() == "BadStatus" && list[1].isText())
                need(list[1], line);
            for (const Value& each : list) self(self, each, line);
        };
        for (const auto& [name, field] : node.fields) {
            look(look, field.value, field.line);
            if (name == "StatusName" && field.value.isText()) need(field.value, field.line);
        }
        for (const TextForm::Node& child : node.children) checkAilments(file, child);
    }

    // 0, "" and [] never replace what the base has, but for these columns.
    void checkKept(const std::string& enemy, const Value& row) const {
        // For these columns an empty value is accepted even where the base has something.
        static const std::set<std::string, std::less<>> own{"weakAttr", "involveAttribute", "desc", "scoreTime"};
        const std::string base = textOf(row, "baseId");
        if (base.empty()) return;
        // Other columns are searched through the whole chain of bases, but smashScore only in the
        // direct base: one that stands further up doesn't count as something the row could fail to
        // replace.
        const auto hasBase = [&](const std::string& column) {
            const Value* its = enemies_.find(base);
            return column == "smashScore" ? its && numberOf(*its, column) != 0 // and no further
                                          : !EnemyRows::cell(enemies_, base, column.c_str()).isNull();
        };
        // Only cells written in the row itself are visited. With a base whose shot is ["a"], a row
        // with shot [] is refused, while a row without the column simply inherits; if no base has
        // a shot either, [] passes.
        for (auto [column, cell] : row.asMap())
            if (EnemyRows::isNothing(cell) && !own.contains(column.text()) && hasBase(column.string()))
                rows_.refuse("enemyParameter", enemy, column.string(),
                             "stays as its base has it: name something else, or another \"baseId\"");
    }

    // A lock-on that nobody knows counts as the nearest, a gear as nobody.
    void checkInterests() const {
        const Value& rows = rowsOf("battle_lockon_interest");
        for (auto [id, row] : rows.asMap()) {
            const std::string interest = textOf(row, "interest_id");
            std::string name; // they are looked for by their numbers, up to the first that is missing
            // Stops at the row's own name or at the first number without a row. With boss_1 and
            // boss_3, the row boss_3 gets past 1 and stops at 2, so it is told to be called
            // boss_2. The test for an empty name lets the first round run.
            for (int number = 1; name.empty() || (name != id.string() && rows.contains(name)); ++number)
                name = interest + "_" + std::to_string(number);
            if (name != id.string())
                rows_.refuse("battle_lockon_interest", id.string(), "interest_id",
                             interest.empty() ? "is missing, and without it nobody finds the row"
                                              : "the row has to be called \"" + name + "\", or nobody finds it");
            checkMember<BattleLockonInterestType>(id.string(), row, "type");
            // What prm1 has to be depends on the type, so it is checked as a gear only here. The
            // type is lowered first, so its case doesn't matter.
            if (base::toLower(textOf(row, "type")) == "gear_type")
                checkMember<Common::GearType>(id.string(), row, "prm1");
        }
    }
    template <class E>
    void checkMember(const std::string& id, const Value& row, const char* column) const {
        // The refusal names battle_lockon_interest itself, so this serves only rows of that table.
        // It lists the enum's names, for the writer to choose from.
        const std::string name = textOf(row, column);
        if (E member; EnumHelper<E>::tryParse(name, true, member)) return;
        std::string known;
        for (const std::string& each : EnumHelper<E>::Names()) known += (known.empty() ? "" : ", ") + each;
        rows_.refuse("battle_lockon_interest", id, column, "there is no \"" + name + "\", only " + known);
    }

    void checkTables() const {
        // A statusId of "stun" needs a row called "bst_stun". If the name is just the prefix, the
        // statusId was empty, and the message says so instead of proposing a name.
        for (auto [id, row] : rowsOf("badStatus").asMap())
            if (const std::string name = "bst_" + textOf(row, "statusId"); id.string() != name)
                rows_.refuse("badStatus", id.string(), "statusId",
                             name == "bst_" ? "is missing: the row's name without \"bst_\""
                                            : "the row has to be called \"" + name + "\", or it never breaks out");
        for (auto [id, row] : rowsOf("battle_buff_object").asMap())
            if (!row.contains("timing"))
                rows_.refuse("battle_buff_object", id.string(), "timing",
                             "is missing, and without it nothing happens: 1 is when the enemy falls");
    }

    // Reads through the bases, as EnemyRows::cell does, and turns null into an empty list, so that
    // callers can loop over the result and take its size without asking first.
    Value cellsOf(const std::string& enemy, const char* column) const {
        const Value list = EnemyRows::cell(enemies_, enemy, column);
        return list.isNull() ? Value::list({}) : list;
    }

    // All actions that its row and its logics name.
    std::set<std::string> playedBy(const std::string& enemy) const {
        // Being a set, it has an action once even if the row and several logics name it. Unknown
        // logics add nothing, but unknown action names do get in, so callers must look each one up
        // in actions_ and pass over what isn't there.
        std::set<std::string> played;
        for (const char* column : {"actionSpawn", "actionLeave", "actionMain", "actionPath"})
            for (const Value& action : cellsOf(enemy, column).asList()) played.emplace(action.asText());
        for (const Value& logic : cellsOf(enemy, "logic").asList())
            if (const auto found = logics_.find(std::string(logic.asText())); found != logics_.end())
                for (const TextForm::Node& section : found->second.node.children)
                    for (const TextForm::Node& pattern : section.children)
                        if (const auto* actions = pattern.fields.find("actions"))
                            for (const Value& action : actions->value.asList()) played.emplace(action.asText());
        return played;
    }

    // Who comes with an alarm is hidden until the film of it is over.
    void checkAlarms() const {
        for (const KnownRows::File& file : rows_.files()) {
            // Only tables directly in a folder of this name are taken as waves.
            if (file.path.parent_path().filename() != "Wave_Data") continue;
            for (auto [id, row] : file.rows.asMap()) {
                const std::string enemy = textOf(row, "enemy");
                // A row is passed over if its warning brings no appearance, if its enemy is
                // unknown, or if one of the enemy's actions shows the alarm. The last test is the
                // costly one, and comes last so that it runs only for known enemies with such a
                // warning.
                if (!EnemyDemoTypeHelper::hasAppear(EnemyDemoTypeHelper::fromWarning(textOf(row, "warning"))) ||
                    !enemies_.contains(enemy) ||
                    std::ranges::any_of(playedBy(enemy), [&](const std::string& name) { return showsAlarm(name); }))
                    continue;
                refuseAt(file.path, "\"" + id.string() + "\" \"warning\"",
                         "\"" + enemy +
                             "\" would stay hidden: it plays no action with \"Demo  DemoType=BossAppearInfoBegin\"");
            }
        }
    }
    bool showsAlarm(const std::string& name, int depth = 0) const { // also by an action that it plays in its turn
        // Actions can name each other in a circle, and this bound ends the search. Depths 0 to 5
        // are looked into, so the film may start at most five steps below the action that the
        // enemy plays.
        constexpr int deepest = 5;
        const auto action = actions_.find(name);
        if (action == actions_.end() || depth > deepest) return false;
        for (const TextForm::Node& order : action->second.node.children) {
            const auto *type = order.fields.find("DemoType"), *next = order.fields.find("ActionName");
            // A Demo order without a DemoType counts as BossAppearInfoBegin.
            if (order.name == "Demo" && (!type || type->value.asText() == "BossAppearInfoBegin")) return true;
            if (next && showsAlarm(std::string(next->value.asText()), depth + 1)) return true;
        }
        return false;
    }

    // Some orders count in the lists of the enemy that plays them. Beyond their ends nothing happens.
    void checkIndices(const std::string& enemy) const {
        // Which field counts in which list, and what it is when left out.
        const struct {
            // The last value stands for an index that is left out. Where it is -1, an order
            // without the field passes whatever the list holds; where it is 0, the list needs at
            // least one entry.
            const char *order, *field, *column;
            int64_t otherwise;
        } counted[] = {{"Spawn", "ChildIndex", "childIds", 0},
                       {"Unbreakable", "ActionIndex", "actionMain", -1},
                       {"Shoot", "CommandIndex", "shot", -1},
                       {"Attack", "CommandIndex", "shot", -1},
                       {"SetDefaultShot", "ShotIndex", "shot", 0}};
        // Checked for each enemy anew, because one action can fit the lists of one enemy and
        // exceed those of another. That is why the finding names the enemy although it points into
        // the action's file.
        for (const std::string& name : playedBy(enemy)) {
            const auto action = actions_.find(name);
            if (action == actions_.end()) continue;
            for (const TextForm::Node& order : action->second.node.children) {
                const auto rule =
                    std::ranges::find_if(counted, [&](const auto& each) { return each.order == order.name; });
                const auto* child = order.fields.find("ChildType"); // then it counts in that one's list
                if (rule == std::end(counted) || (child && child->value.asText() != "Self")) continue;
                const auto* index = order.fields.find(rule->field);
                const int64_t at = index ? index->value.asInt64() : rule->otherwise;
                const Value own = cellsOf(enemy, rule->column);
                if (order.name == "Spawn" && at >= 0 && at < int64_t(own.size()))
                    checkCalled(action->second, order, std::string(own[size_t(at)].asText()));
                // With two childIds, ChildIndex 1 passes and 2 is refused. The size has to be made
                // signed: against an unsigned one, -1 would become a huge number and be refused.
                if (at < int64_t(own.size())) continue;
                attempt([&] {
                    throw ContentError(action->second.path,
                                       enemy + " plays this and has no \"" + rule->column + "\" " + std::to_string(at),
                                       index ? index->line : order.line);
                });
            }
        }
    }

    // Who is called plays one of her own actions. Who has none may just stand there.
    void checkCalled(const File& file, const TextForm::Node& order, const std::string& called) const {
        const auto* index = order.fields.find("ActionIndex");
        // A left out ActionIndex is the first action. With three entries in actionMain, bases
        // included, 2 is the last that passes and 3 is refused.
        const int64_t at = index ? index->value.asInt64() : 0, count = int64_t(cellsOf(called, "actionMain").size());
        if (count > 0 && at >= count)
            attempt([&] {
                throw ContentError(file.path,
                                   "\"" + called + "\", whom it calls, has no \"actionMain\" " + std::to_string(at) +
                                       ": the first one is 0",
                                   index ? index->line : order.line);
            });
    }

    // "eshot_ball" fires by its row "eshot_ball_0_1". Who has no shot at all may only want to move so.
    void checkCommands(const std::string& enemy, const Value& row) const {
        // Taken from the enemy's own row, not from its bases. If it is empty, the gaps found below
        // are not told.
        const auto shots = listOf(row, "shot");
        // One fitting shot is enough: the others in the list may lack a row for this ending.
        const auto firesBy = [&](const std::string& first) {
            return std::ranges::any_of(
                shots, [&](const Value& shot) { return shots_.contains(std::string(shot.asText()) + first); });
        };
        // Collects endings rather than orders, so that ten orders with the same index give one
        // refusal for the enemy.
        std::set<std::string> missing;
        for (const std::string& name : playedBy(enemy))
            if (const auto action = actions_.find(name); action != actions_.end())
                for (const TextForm::Node& order : action->second.node.children) {
                    const auto *command = order.fields.find("ShotIndex"), *child = order.fields.find("ChildType");
                    if ((order.name != "Shoot" && order.name != "Attack") || (child && child->value.asText() != "Self"))
                        continue;
                    // A ShotIndex of 2 gives "_2_1", so "eshot_ball" needs the row
                    // "eshot_ball_2_1". Without the field the index is 0.
                    const std::string first = "_" + std::to_string(command ? command->value.asInt64() : 0) + "_1";
                    if (!firesBy(first)) missing.insert(first);
                }
        // Any of the shots could have had the row; the message takes the first as its example.
        for (const std::string& first : missing)
            if (!shots.empty())
                rows_.refuse("enemyParameter", enemy, "shot",
                             "there is no \"" + std::string(shots[0].asText()) + first +
                                 "\", with which its actions fire: nothing would leave");
    }

    void checkLogic(const File& file) const {
        // The labels of the whole file are gathered before any jump is checked, since a jump may
        // lead to a later section. The empty label is put in beforehand, so a jump with an empty
        // nextLabel passes.
        std::set<std::string, std::less<>> labels{""}; // to which a jump stays
        for (const TextForm::Node& section : file.node.children)
            if (const auto* label = section.fields.find("label")) labels.emplace(label->value.asText());
        for (const TextForm::Node& section : file.node.children) {
            for (const TextForm::Node& pattern : section.children)
                if (const auto* actions = pattern.fields.find("actions"))
                    for (const Value& action : actions->value.asList())
                        need(actions_, "action", action.asText(), file, actions->line);
            const auto* name = section.fields.find("multiJumpCond");
            if (!name || name->value.asText().empty()) continue;
            need(jumps_, "jump condition", name->value.asText(), file, name->line);
            // The call of need above has thrown if the name is unknown, so at finds its file.
            const File& jumps = jumps_.at(std::string(name->value.asText()));
            // A jump file has no labels of its own: its targets are those of the logic that uses
            // it. Each logic checks it against its own labels, so the finding lies in the jump
            // file but names the logic.
            for (const TextForm::Node& jump : jumps.node.children)
                if (const auto* next = jump.fields.find("nextLabel"); next && !labels.contains(next->value.asText()))
                    throw ContentError(jumps.path,
                                       "there is no label \"" + std::string(next->value.asText()) + "\" in " +
                                           file.path.stem().string(),
                                       next->line);
        }
    }

    // Whoever is called as a supporter plays as her special attack says.
    void checkSupporters() const {
        // Again only the names count. The chain is checked link by link: aiType must name a logic,
        // npcAI a row of npc_ai, and below, a character's special skills must have an npcAI at
        // all.
        Files kinds;
        for (auto [id, row] : rowsOf("npc_ai").asMap()) kinds.emplace(id.string(), File());
        checkRows("npc_ai", {"aiType"}, logics_, "logic");
        checkRows("skillActive", {"npcAI"}, kinds, "row of npc_ai");
        const Value& skills = rowsOf("skillActive");
        for (auto [id, row] : rowsOf("chara_base").asMap()) {
            const Value* specials = row.find("spSkillIds");
            for (const Value& skill : specials ? specials->asList() : std::span<const Value>()) {
                const Value *own = skills.find(skill.asText()), *ai = own ? own->find("npcAI") : nullptr;
                // Only an absent or empty npcAI is told here; a wrong one is already refused by
                // checkRows above.
                if (!own || (ai && !ai->asText().empty())) continue; // one that nobody knows is told elsewhere
                rows_.refuse("chara_base", id.string(), "spSkillIds",
                             "a supporter with \"" + std::string(skill.asText()) +
                                 "\" would only stand there: it names no npcAI");
            }
        }
    }

    void checkRows(const std::string& table, std::initializer_list<const char*> columns, const Files& files,
                   const char* kind) const {
        // Looks at the cells that a row has itself; what it inherits is checked at the row of the
        // base.
        for (auto [id, row] : rowsOf(table).asMap())
            for (const char* column : columns) {
                const Value* cell = row.find(column);
                if (!cell) continue;
                // A cell may hold one name or a list of them. The single one is put into a vector,
                // so that both go through the same loop; empty names pass.
                for (const Value& name :
                     cell->isList() ? std::vector(cell->asList().begin(), cell->asList().end()) : std::vector{*cell})
                    if (!name.asText().empty() && !files.contains(std::string(name.asText())))
                        rows_.refuse(table, id.string(), column, missing(kind, name.asText(), files));
            }
    }

    // Has to stand before enemies_: members are initialized in this order, and enemies_ gets its
    // value from rowsOf, which reads rows_. Both are references, so the KnownRows must outlive
    // this object.
    const KnownRows& rows_;
    const Value& enemies_;
    Files actions_, logics_, jumps_;
    // std::less<> allows a lookup by the text of a value without making a string of it. Files has
    // no such comparison, hence the conversions to std::string where names are looked up there.
    std::set<std::string, std::less<>> effects_, interests_, ailments_, shots_;
};

}

// Zero, empty text and an empty list are nothing, and cell then goes on to the base. Whatever is
// neither number, text nor list counts as something, null included.
bool EnemyRows::isNothing(const Value& cell) {
    return cell.isNumber() ? cell.asDouble() == 0
           : cell.isText() ? cell.asText().empty()
                           : cell.isList() && cell.empty();
}

// Goes from the row along baseId and returns the first value that isn't nothing. If b is based on
// a, and b has shot [] while a has ["x"], the result for b is ["x"]. It looks at ten rows at most,
// the enemy's own among them, so a circle of bases ends. Without a value, or where a row or baseId
// is missing, the result is null.
Value EnemyRows::cell(const Value& rows, std::string_view enemy, const char* column) {
    for (int depth = 0; depth < 10; ++depth) { // who is based on itself is told elsewhere
        const Value* row = rows.find(enemy);
        if (!row) break;
        if (const Value* own = row->find(column); own && !isNothing(*own)) return *own;
        const Value* base = row->find("baseId");
        if (!base) break;
        enemy = base->asText();
    }
    return {};
}

void checkEnemies(const fs::path& content, const KnownRows& rows) { Enemies(content, rows).check(); }

}
