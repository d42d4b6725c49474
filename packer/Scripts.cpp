// Scripts: compiled here, and read once more for what compiles but does something else than its writer meant.
#include "packer/Scripts.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "battle/ScenarioPlayerBattle.h"
#include "battle/areas/AreaManager.h"
#include "debug/ScriptPage.h"
#include "engine/World.h"
#include "packer/Assets.h"
#include "packer/Lists.h"
#include "packer/checks/Cells.h"
#include "packer/checks/Check.h"
#include "packer/checks/KnownRows.h"
#include "scenario/ScenarioPlayerFesta.h"
#include "scenario/ScenarioPlayers.h"
#include "screens/home/scene/ScenarioPlayerHome.h"
#include "screens/minigames/defense/Defense.h"
#include "screens/minigames/drag/DragAction.h"
#include "screens/minigames/golf/DrivingContest.h"
#include "screens/minigames/puzzle/DragPuzzle.h"
#include "screens/minigames/quiz/Quiz.h"
#include "screens/minigames/shooting/Shooting.h"
#include "screens/minigames/tap/TapAction.h"
#include "screens/minigames/volleyball/Volleyball.h"
#include "screens/minigames/walk/Rambler.h"
#include "script/compiler/BCConverterXMLTree.h"
#include "script/compiler/BCParser.h"
#include "script/player/MirelFennicPlayer.h"
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;
using Fennic::FennicPlayer;
using Node = base::XmlNode;

namespace {

// Who plays a script. Small games offer their functions to the story that they are part of.
enum class Place { Everywhere, Area, Talk, Festa, Story, Home, Laboratory, Page };

// These words end the sentence "nobody offers ... " in checkCallsAt, so a new place needs a phrase
// that fits there. Everywhere and Page have none of their own, as placesOf gives neither to a
// script.
const char* nameOf(Place place) {
    switch (place) {
    case Place::Area: return "as the script of an area";
    case Place::Talk: return "over a battle";
    case Place::Festa: return "at a festa's stall";
    case Place::Home: return "at home";
    case Place::Laboratory: return "in the laboratory";
    case Place::Story: return "as a story";
    default: return "here";
    }
}

// All that scripts can call, whoever offers it. Players of scenes offer the same and more, so each has its own.
struct Host {
    // Not unique among the hosts: the small games share Story with the player of quests, and
    // placesWith puts them together again.
    Place place;
    // Held by pointer, so the binder stays at its address when the vector of hosts grows.
    std::unique_ptr<FunctionUtil::FunctionBinder> binder;
};
using Hosts = std::vector<Host>;

// The functions are offered by a living component, so one is added to a fresh object just to be
// asked. This needs an engine::World, which both functionList and checkScripts set up first.
template <class Player>
void bindPlayer(FunctionUtil::FunctionBinder& binder) {
    Scenario::ScenarioPlayerBase* player = engine::Object::create("player")->add<Player>();
    player->bind(binder);
}

// The same for a small game, whose object is made by createRect instead of create.
template <class Game>
void bindGame(FunctionUtil::FunctionBinder& binder) {
    Scenario::MiniGame::Base* game = engine::Object::createRect("game", nullptr)->add<Game>();
    game->bind(binder);
}

// Each entry fills a binder of its own. With a shared one it could no longer be told which place
// offers a function, and checkCallsAt depends on that.
Hosts bindAll() {
    using namespace Scenario::MiniGame;
    Hosts hosts;
    using Bind = void (*)(FunctionUtil::FunctionBinder&);
    for (auto [place, bind] : std::initializer_list<std::pair<Place, Bind>>{
             {Place::Everywhere, Common::FennicScript::MirelFennicBinder::bind},
             {Place::Page, Debug::ScriptPage::bind},
             {Place::Area,
              [](FunctionUtil::FunctionBinder& binder) {
                  // An area's functions are bound by a member of AreaManager, so this entry makes
                  // the object itself instead of using bindPlayer.
                  engine::Object::create("AreaManager")->add<AreaManager>()->bindFunctions(binder);
              }},
             {Place::Talk, bindPlayer<Scenario::ScenarioPlayerBattle>},
             {Place::Festa, bindPlayer<Scenario::ScenarioPlayerFesta>},
             {Place::Story, bindPlayer<Scenario::ScenarioPlayerQuest>},
             {Place::Home, bindPlayer<Scenario::ScenarioPlayerHome>},
             {Place::Laboratory, bindPlayer<Scenario::ScenarioPlayerLaboratory>},
             {Place::Story, bindGame<TapAction::KineticVision::Body>},
             {Place::Story, bindGame<TapAction::Momentary::Body>},
             {Place::Story, bindGame<TapAction::BiologicalClock::Body>},
             {Place::Story, bindGame<DragPuzzle::Arrange::Body>},
             {Place::Story, bindGame<DragPuzzle::Pipeline::Body>},
             {Place::Story, bindGame<DragAction::Milking::Body>},
             {Place::Story, bindGame<DragAction::Nadenade::Body>},
             {Place::Story, bindGame<Rambler::Body>},
             {Place::Story, bindGame<Quiz::Body>},
             {Place::Story, bindGame<TapAction::DrivingContest::Body>},
             {Place::Story, bindGame<Volleyball::Body>},
             {Place::Story, bindGame<::Shooting::Handler>},
             {Place::Story, bindGame<::Defense::Handler>}})
        bind(*hosts.emplace_back(place, std::make_unique<FunctionUtil::FunctionBinder>()).binder);
    return hosts;
}

// What the game hands to scripts, beside all names that begin with "EventId_".
constexpr std::string_view constants[] = {"Scenario_Clear_Flag", "Play_Trailer_Flag", "FOCUS_AVATAR_HANDLE",
                                          Debug::ScriptPage::StartLabel};

// Scripts below "legacy" are in another language.
bool isScript(const fs::path& file) {
    // The generic form has forward slashes on every platform, so the folder names below are found
    // on Windows, too.
    std::string path = file.generic_string();
    return file.extension() == ".txt" && path.find("/scriptAssets/") != path.npos && path.find("/legacy/") == path.npos;
}

// a_b_c lies in a/b/, where the game looks for texts, too.
void checkPlace(const fs::path& file, const fs::path& folder) {
    // "story_cast" gives the place "story/" and must be story/story_cast.txt. Without an
    // underscore rfind gives npos, adding 1 makes it 0, and the script belongs directly into the
    // folder.
    std::string name = file.stem(), place = name.substr(0, name.rfind('_') + 1);
    std::replace(place.begin(), place.end(), '_', '/');
    if (fs::relative(file, folder).generic_string() != place + name + ".txt")
        throw ContentError(file, "this script belongs into the folder \"" + place + "\"");
}

FennicPlayer::Compiled compile(const fs::path& file) {
    try {
        return FennicPlayer::convTextScriptToByteData(textIn(file), file.stem());
    } catch (const Fennic::CompileError& error) {
        std::string text = error.what();
        // What stands before the first ")\n" is cut off together with these two characters, so
        // "x(3)\nbad" becomes "bad"; a text without them is kept whole. The line goes to
        // ContentError as a number of its own.
        throw ContentError(file, text.substr(text.find(")\n") == text.npos ? 0 : text.find(")\n") + 2), error.line);
    }
}

// The place and the slips are checked before compiling, so a script that fails there is not
// compiled. A file that is no script gives no assets and no error.
std::vector<Asset> makeScript(const fs::path& file, const fs::path& folder) {
    if (!isScript(file)) return {};
    checkPlace(file, folder);
    checkSlips(file, textIn(file));
    FennicPlayer::Compiled script = compile(file);
    std::string path = fs::relative(file, folder), lines = Fennic::ScriptMessages::encipher(script.messages);
    // Cuts off ".txt", which isScript has made sure of. From "story/story_cast.txt" come
    // "story/story_cast.bytes" with the code and "story/story_cast_stringtable_jp.json.bytes" with
    // the enciphered lines.
    path.resize(path.size() - 4);
    return {{path + ".bytes", "text", std::move(script.byteCode)},
            {path + "_stringtable_jp.json.bytes", "text", {lines.begin(), lines.end()}}};
}

// The ending alone doesn't tell a script from another text, which is why makeScript asks isScript
// first.
const FileKind script(".txt", makeScript);

// --- the second reading

struct Script {
    fs::path file;
    // Owns the tree that all nodes of this script point into, so it has to live as long as
    // somebody holds such a node.
    std::unique_ptr<BCParser> parser;
    std::map<std::string, int> functions; // with their number of parameters
    // By name and in the order of the text; functionOf searches them in this order.
    std::vector<std::string> imports;

    // Can be used once the parser has processed the text, as read does right after making the
    // script.
    const Node& top() const { return *parser->XmlDoc().firstChild(); }
};

class Scripts {
public:
    // Reads all scripts before any is checked, since an import or a call may lead to any other of
    // them.
    explicit Scripts(const fs::path& folder) {
        for (const fs::path& file : base::filesBelow(folder))
            if (isScript(file)) read(file);
    }

    // First each script by itself, then what tables and server files expect of scripts, then the
    // calls at each place where a script is played, and last a trial run of the linking.
    void check(const fs::path& content, const KnownRows& rows) {
        bool isRight = true;
        std::map<std::string, ParsedScript> parsed;
        for (auto& [name, script] : scripts_) {
            // Counts as wrong until checkScript has come through without throwing; only then the
            // earlier state is put back. After a good, a bad and another good script it stays
            // false, because the third one puts back the false that it found.
            const bool before = std::exchange(isRight, false);
            attempt([&] {
                checkScript(script);
                isRight = before;
            });
            // Points into the trees that scripts_ owns. Scripts with errors are handed on, too.
            parsed.emplace(name, ParsedScript{script.file, &script.top(), script.imports});
        }
        checkScriptNames(content, rows, parsed);
        checkHomeLines(content, rows);
        checkPractice(rows);
        checkPrologues(rows);
        // The same script may come up several times with different places, and is checked for each
        // of them.
        for (const auto& [name, place] : placesOf(rows))
            if (const auto script = scripts_.find(name); script != scripts_.end()) checkCallsAt(script->second, place);
        // Linking relies on imports that exist and don't run in circles, which checkScript has
        // made sure of. Findings of the checks in between don't hold it back. It isn't wrapped in
        // an attempt, so the first failure here ends the whole check.
        if (isRight)
            for (auto& [name, script] : scripts_) link(name, script);
    }

private:
    // "story_cast:sky" becomes "sky", and an id without a colon stays as it is. Inside this class
    // the name hides the function for places, which therefore has to be called as packer::nameOf.
    static std::string nameOf(const Node& function) { // without its script
        const std::string id = function.attribute("id", "");
        return id.substr(id.find(':') + 1);
    }

    void read(const fs::path& file) {
        std::string name = file.stem();
        Script script{file, std::make_unique<BCParser>(), {}, {}};
        // The added line break ends the last line of a file that doesn't do so itself.
        script.parser->process(name, textIn(file) + "\n"); // it has been compiled
        for (auto& node : script.top().children()) {
            std::string id = node->attribute("id", "");
            // A function's first child is the list of its parameters, so the number of that
            // child's children is the number of arguments it takes.
            if (node->name() == "function")
                script.functions[nameOf(*node)] = static_cast<int>(node->firstChild()->children().size());
            else if (node->name() == "import")
                script.imports.push_back(id);
        }
        // Scripts are known by their file name alone, whatever folder they are in. A second one of
        // the same name is thrown straight out of the constructor, so nothing gets checked.
        if (!scripts_.try_emplace(name, std::move(script)).second)
            throw ContentError(file, "there are two scripts \"" + name + "\"");
    }

    // Never returns, so the checks behind a call of it can rely on what it has ruled out. The line
    // comes from the node's "at", or is 0 if it has none.
    [[noreturn]] static void refuse(const Script& script, const Node& node, const std::string& what) {
        throw ContentError(script.file, what, std::stoi(node.attribute("at", "0")));
    }

    // Names given a value at top level are known in every function; parameters and a function's
    // own variables only inside it. The first error throws, so one script yields one finding here
    // at a time.
    void checkScript(const Script& script) {
        std::set<std::string> globals;
        // All names are collected before any node is looked at, so a function may use a global
        // that is assigned further down.
        collect(script.top(), globals);
        for (auto& node : script.top().children()) {
            // A fresh copy for each top-level node; otherwise the variables of one function would
            // be known in the next.
            std::set<std::string> names = globals;
            if (node->name() == "function") {
                for (auto& parameter : node->firstChild()->children()) names.insert(parameter->text());
                collect(*node->child("block"), names);
            }
            checkNode(script, *node, names);
        }
    }

    // An assignment in any branch is enough, whether or not that branch is ever taken. "function"
    // is not among the kinds that are entered, which keeps local variables out of the globals.
    static void collect(const Node& body, std::set<std::string>& names) {
        for (auto& node : body.children()) {
            const std::string& kind = node->name();
            if (kind == "assign") names.insert(node->attribute("id", ""));
            if (kind == "if" || kind == "elif" || kind == "else" || kind == "state_block") collect(*node, names);
        }
    }

    // Says whether the node's children are statements, and not parts of an expression or arguments
    // of a call.
    static bool isBody(const Node& node, const Script& script) {
        return &node == &script.top() || node.name() == "block" || node.name() == "state_block";
    }

    // Checks a node and then all below it. It asks for the parent, so it has to start at the
    // children of top() and not at top() itself.
    void checkNode(const Script& script, const Node& node, const std::set<std::string>& names) {
        const std::string &kind = node.name(), &around = node.parent()->name();
        std::string id = node.attribute("id", "");
        static const std::set<std::string_view> statements = {"assign", "call",  "message", "function", "if",   "goto",
                                                              "jumpto", "label", "return",  "import",   "elif", "else"};
        if (kind == "import" && !scripts_.contains(id)) refuse(script, node, "there is no script \"" + id + "\"");
        // Comes after the check that the imported script exists. Each script in a circle is
        // refused at its own import.
        if (kind == "import" && leadsTo(id, script)) refuse(script, node, "\"" + id + "\" imports this script itself");
        // Concerns a line that stands alone as a statement. One that is assigned or passed to a
        // call has another parent and gets through here.
        if (kind == "message" && isBody(*node.parent(), script) && isOfBattle(script))
            refuse(script, node, "nobody shows lines here; use requestTalkBattle");
        if (kind == "mod") refuse(script, node, "there is no \"%\"");
        if (kind == "float") {
            std::string text = node.text();
            if (text.ends_with('0') && text.size() > 3) text.pop_back();
            refuse(script, node, "write " + text + " without the \"f\"");
        }
        // Names in an "identifire_list" are a function's parameters. Elsewhere an id is a label
        // written without quotes; the script's name and colon before it are cut off for the
        // advice.
        if (kind == "id" && around != "identifire_list") {
            std::string label = node.text();
            refuse(script, node, "write the label as a text: \"" + label.substr(label.find(':') + 1) + "\"");
        }
        // A variable is known if the script assigns it, if it is a parameter, if it begins with
        // "EventId_", or if it is one of the constants.
        if (kind == "var" && !names.contains(node.text()) && !node.text().starts_with("EventId_") &&
            std::find(std::begin(constants), std::end(constants), node.text()) == std::end(constants))
            refuse(script, node, "nothing gives \"" + node.text() + "\" a value");
        if (kind == "message" && (around == "return" || around == "if" || around == "elif" || around == "jumpto"))
            refuse(script, node, "a line can't stand here; give it to a variable first");
        // Catches an expression that stands alone, such as a bare variable or number. Calls and
        // messages are in the list, as they do something by themselves.
        if (isBody(*node.parent(), script) && !statements.contains(kind))
            refuse(script, node, "nobody uses this value");
        if (kind == "call") checkCall(script, node, id);
        // Pieces of text have nothing below them to check. The names are handed down unchanged,
        // because collect has already gathered those of the inner blocks.
        for (auto& child : node.children())
            if (!child->isText()) checkNode(script, *child, names);
    }

    // An area's script, which has no balloons.
    static bool isOfBattle(const Script& script) {
        return script.file.generic_string().find("/scriptAssets/battle/") != std::string::npos;
    }

    // Follows imports step by step. If a imports b, b imports c and c imports a, then the import
    // of b in a reaches b, c and a, and the answer is yes.
    bool leadsTo(const std::string& import, const Script& script) const {
        std::vector<std::string> reached{import};
        // The list is both the queue and the memory of what was seen. Each name enters once, so
        // circles that don't contain this script end, too. The index stays valid when push_back
        // moves the elements.
        for (size_t i = 0; i < reached.size(); ++i) {
            const auto known = scripts_.find(reached[i]);
            // An unknown script is refused at the import that names it, not here.
            if (known == scripts_.end()) continue;
            // Compares addresses, so the script has to be the very one in scripts_ and not a copy.
            if (&known->second == &script) return true;
            for (const std::string& next : known->second.imports)
                if (std::find(reached.begin(), reached.end(), next) == reached.end()) reached.push_back(next);
        }
        return false;
    }

    // Only the number of arguments is compared, not their kinds. Whether the function is offered
    // where the script plays is left to checkCallsAt.
    void checkCall(const Script& script, const Node& node, const std::string& id) {
        auto count = static_cast<int>(node.firstChild() ? node.firstChild()->children().size() : 0);
        std::vector<int> argcs;
        // The numbers of all hosts are put together, since it isn't known here who will play the
        // script. Duplicates are left out, or the error would say "1 or 1".
        for (const auto& host : hosts_)
            for (int argc : host.binder->argcs(id))
                if (std::find(argcs.begin(), argcs.end(), argc) == argcs.end()) argcs.push_back(argc);
        // The order of precedence is the script's own function, then what the hosts offer, then
        // what is imported. An own function with 2 parameters is refused with 3 arguments even if
        // a host takes 3.
        if (script.functions.contains(id))
            argcs = {script.functions.at(id)}; // its own counts before all others
        else if (argcs.empty())
            argcs = imported(script, id);
        if (argcs.empty()) refuse(script, node, "nobody has a function " + id);
        if (std::find(argcs.begin(), argcs.end(), count) != argcs.end()) return;
        std::string wanted;
        // With 1 and 3 allowed and 2 given, the error says "takes 1 or 3 arguments, not 2".
        for (size_t i = 0; i < argcs.size(); ++i) wanted += (i ? " or " : "") + std::to_string(argcs[i]);
        refuse(script, node,
               id + " takes " + wanted + (argcs == std::vector{1} ? " argument" : " arguments") + ", not " +
                   std::to_string(count));
    }

    // From all that it imports, and what those import.
    std::vector<int> imported(const Script& script, const std::string& id) const {
        // Gives one number at most, that of the nearest script that has the function; empty means
        // that no script has it.
        const auto [other, function] = functionOf(script, id);
        if (!function) return {};
        return {static_cast<int>(function->firstChild()->children().size())};
    }

    // Its own, or one of those scripts; null: neither has it.
    std::pair<const Script*, const Node*> functionOf(const Script& script, const std::string& id) const {
        // "story_cast:sky" is looked for only in "story_cast", but that script must be reached
        // through imports all the same. Without a colon, npos + 1 is 0 and the whole id is the
        // name.
        size_t colon = id.find(':');
        std::string of = colon == id.npos ? "" : id.substr(0, colon), name = id.substr(colon + 1);
        std::vector<const Script*> reached{&script};
        std::set<std::string> seen;
        // Nearer scripts come first: the script itself, then its imports, then theirs. Each import
        // is added once, so the search ends even where imports run in circles.
        for (size_t i = 0; i < reached.size(); ++i) {
            if (reached[i]->functions.contains(name) && (of.empty() || reached[i]->file.stem() == of))
                for (const auto& node : reached[i]->top().children())
                    if (node->name() == "function" && nameOf(*node) == name) return {reached[i], node.get()};
            for (const std::string& import : reached[i]->imports)
                if (scripts_.contains(import) && seen.insert(import).second) reached.push_back(&scripts_.at(import));
        }
        return {};
    }

    // Each girl speaks of festas and of what has been won, by their places in what the server has: without her line she
    // would come home in silence.
    void checkHomeLines(const fs::path& content, const KnownRows& rows) const {
        // A file that is absent, can't be read or isn't a map counts as empty, so no lines are
        // asked for because of it.
        const auto known = [&](const char* name) {
            const fs::path file = content / "server" / name;
            try {
                if (fs::exists(file))
                    if (const Value read = base::readJson(textIn(file)); read.isMap()) return read;
            } catch (const std::exception&) { // its own check tells where
            }
            return Value::map();
        };
        // The list is found inside quests, which therefore has to be kept in a variable; of the
        // festas only the number is needed.
        const Value quests = known("quests.json"), *won = quests.find("talked_of");
        const struct {
            const char* label;
            size_t count;
            const char* where;
        } spokenOf[] = {
            {"onFesta", known("festas.json").size(), "festas in server/festas.json"},
            {"onWon", won && won->isList() ? won->size() : 0, "sections in \"talked_of\" of server/quests.json"}};
        for (auto [id, row] : rows.rowsOf("home_scenario").asMap()) {
            const auto script = scripts_.find(textOf(row, "scriptName"));
            if (script == scripts_.end()) continue; // told elsewhere
            const auto& lines = script->second.top().children();
            for (const auto& [start, count, where] : spokenOf)
                for (size_t number = 1; number <= count; ++number) {
                    // Counts from 1: three festas ask for onFesta1, onFesta2 and onFesta3.
                    const std::string label = start + std::to_string(number);
                    // Labels are looked for at top level only, and without the script's name that
                    // stands before them in the id.
                    if (std::ranges::any_of(
                            lines, [&](const auto& node) { return node->name() == "label" && nameOf(*node) == label; }))
                        continue;
                    // An attempt for each label, so that all the absent ones are told and not just
                    // the first.
                    attempt([&] {
                        throw ContentError(script->second.file, "there is no *" + label + ", and there are " +
                                                                    std::to_string(count) + " " + where);
                    });
                }
        }
    }

    // Elsewhere nobody waits for what they ask for, and they are over at once.
    void checkPractice(const KnownRows& rows) const {
        for (const KnownRows::File& file : rows.files()) {
            if (!file.table.starts_with("stage_data_")) continue;
            for (auto [id, row] : file.rows.asMap()) {
                // A stage marked as practice may wait for the player, so its scripts aren't looked
                // at. Without the column it counts as no practice.
                if (const Value* isLesson = row.find("isPractice"); isLesson && isLesson->asBool()) continue;
                for (const Value& name : listOf(row, "scriptFiles"))
                    if (const auto script = scripts_.find(std::string(name.asText()));
                        script != scripts_.end() && waitsForDeeds(script->second.top()))
                        rows.refuse(file.table, id.string(), "scriptFiles",
                                    "\"" + script->first +
                                        "\" waits for what the player does, which needs \"isPractice\": true");
            }
        }
    }
    // Looks through the whole script, its functions included, whether or not they are called. The
    // beginning of the name is enough, so all variants of waitPlayerAction count.
    static bool waitsForDeeds(const Node& node) {
        if (node.name() == "call" && node.attribute("id", "").starts_with("waitPlayerAction")) return true;
        return std::ranges::any_of(node.children(),
                                   [](const auto& child) { return !child->isText() && waitsForDeeds(*child); });
    }

    // Who comes to a festa for the first time has something to read on the way. Only the prologue takes it away.
    void checkPrologues(const KnownRows& rows) const {
        for (auto [id, festa] : rows.rowsOf("festa").asMap()) {
            const std::string prologue = textOf(festa, "prologueScriptName");
            // The way leads from the festa to its episode and from there to the script. Where a
            // link is absent, no script is found and the festa is passed over.
            const Value* episode = rows.rowsOf("festa_scenario").find(prologue);
            const auto script = scripts_.find(episode ? textOf(*episode, "scenarioScript") : "");
            std::set<const Node*> seen;
            if (script != scripts_.end() && !takesTipsAway(script->second, script->second.top(), seen))
                rows.refuse("festa_scenario", prologue, "scenarioScript",
                            "\"" + script->first + "\" needs setTipsEnabled(0) before its fadeIn, or nobody sees it");
        }
    }
    // Also by what it calls, such as sky() of "story_cast".
    bool takesTipsAway(const Script& script, const Node& node, std::set<const Node*>& seen) const {
        if (node.name() == "call") {
            const std::string id = node.attribute("id", "");
            const Node* values = node.firstChild();
            // Any first argument other than 1 or true counts as taking the tips away. Giving them
            // back doesn't end the search, which goes on with the neighbouring nodes.
            if (id == "setTipsEnabled" && values && !values->children().empty())
                return values->firstChild()->text() != "1" && values->firstChild()->text() != "true";
            const auto [other, function] = functionOf(script, id);
            // The set is shared by the whole search, so functions that call each other are entered
            // once and the recursion ends.
            if (function && seen.insert(function).second && takesTipsAway(*other, *function, seen)) return true;
        }
        // Definitions are skipped, so a function counts only if it is reached by a call.
        return std::ranges::any_of(node.children(), [&](const auto& child) {
            return !child->isText() && child->name() != "function" && takesTipsAway(script, *child, seen);
        });
    }

    // Where the game itself and tables have scripts played.
    static std::set<std::pair<std::string, Place>> placesOf(const KnownRows& rows) {
        // A set of pairs, because one script may be played at several places and then has to suit
        // each of them. The names listed here come from no table.
        std::set<std::pair<std::string, Place>> places{
            {"homemain_main", Place::Home},  {"homemain_sample", Place::Home},   {"laboratory_main", Place::Laboratory},
            {"tutorial_001", Place::Story},  {"tutorial_002", Place::Story},     {"tutorial_003", Place::Story},
            {"tutorial_name", Place::Story}, {"frontier_scr0001", Place::Story}, {"frontier_scr0003", Place::Story}};
        for (const KnownRows::File& file : rows.files()) {
            const std::string& table = file.table;
            // The first match decides: a table "stage_data_..." gives Area even if it lies in the
            // folder "Ctalk_Condition". Whatever isn't named here counts as a story.
            const Place place = table.starts_with("stage_data_")                          ? Place::Area
                                : table == "home_scenario" || table == "home_stage"       ? Place::Home
                                : table == "festa"                                        ? Place::Festa
                                : file.path.parent_path().filename() == "Ctalk_Condition" ? Place::Talk
                                                                                          : Place::Story;
            for (auto [id, row] : file.rows.asMap())
                for (auto [key, cell] : row.isMap() ? row.asMap() : Value::map().asMap()) {
                    const std::string column = key.string();
                    // Besides the columns known to name scripts, "questId" and "scriptFiles" are
                    // taken. They may bring names of stages, too; check passes over those that are
                    // no script.
                    if (file.namedBy(column) != KnownRows::Names::Script && column != "questId" &&
                        column != "scriptFiles")
                        continue;
                    if (cell.isText()) places.emplace(cell.asText(), place);
                    for (const Value& one : cell.isList() ? cell.asList() : std::span<const Value>())
                        places.emplace(one.asText(), place);
                }
        }
        return places;
    }

    // All that the script does itself, and what it calls in others. An imported script may hold more, for other places.
    void checkCallsAt(const Script& script, Place place) {
        // Works through a growing list of bodies, beginning with the top level of the script and
        // adding the functions that its calls lead to.
        std::set<const Node*> seen;
        std::vector<std::pair<const Script*, const Node*>> bodies{{&script, &script.top()}};
        // Each song with the first call that fetches it, so that the error can point to a line.
        std::map<std::string, std::pair<const Script*, const Node*>> songs; // that are fetched
        std::set<std::string> played;
        // Takes a body in only once; without this, functions that call themselves would keep the
        // list growing for ever.
        const auto reach = [&](const Script& other, const Node& body) {
            if (seen.insert(&body).second) bodies.emplace_back(&other, &body);
        };
        // A lambda can't name itself, so it is handed to itself as the first argument.
        const auto visit = [&](const auto& self, const Script& own, const Node& node) -> void {
            if (node.name() == "call") {
                const std::string id = node.attribute("id", "");
                if (id == "requestBGM") songs.try_emplace(songOf(node), &own, &node);
                if (id == "playBGM") played.insert(songOf(node));
                // The script's own function goes before one that is offered, and an offered one
                // goes before an imported one, but only if it is offered at this place. Otherwise
                // the imported function is followed.
                const auto [other, function] = functionOf(own, id);
                if (own.functions.contains(id))
                    reach(own, *function);
                else if (const auto offered = placesWith(id); !offered.empty() && !canCall(offered, place) && !function)
                    attempt([&] {
                        // Reached only if somebody offers the function elsewhere and no script has
                        // it. A function that nobody has at all was already told by checkCall.
                        refuse(own, node,
                               "nobody offers " + id + " " + packer::nameOf(place) +
                                   (&own == &script ? "" : ", where " + script.file.stem().string() + " plays"));
                    });
                else if (function && (offered.empty() || !canCall(offered, place)))
                    reach(*other, *function);
            }
            // In the script itself all functions are visited, called or not; in imported ones only
            // those that a call has reached.
            for (const auto& child : node.children())
                if (!child->isText() && (child->name() != "function" || &own == &script)) self(self, own, *child);
        };
        // Goes by index, because visiting a body may add more to the list.
        for (size_t i = 0; i < bodies.size(); ++i) {
            // A copy and not a reference: the list may move its elements while this body is being
            // visited.
            const auto [own, body] = bodies[i];
            visit(visit, *own, *body);
        }
        // Songs are compared once all bodies are through, since one may be fetched in one function
        // and played in another. If some playBGM puts its name together while playing, it could be
        // any song, and none is reported.
        for (const auto& [song, call] : songs)
            if (!song.empty() && !played.contains(song) && !played.contains(""))
                attempt(
                    [&] { refuse(*call.first, *call.second, "nothing plays \"" + song + "\": playBGM is missing"); });
    }

    // Empty where it is put together while the script plays.
    static std::string songOf(const Node& call) {
        // Only a text written directly as the first argument is a name that can be known
        // beforehand; a variable or a sum of texts gives none.
        const Node* values = call.firstChild();
        return values && !values->children().empty() && values->firstChild()->name() == "string"
                   ? values->firstChild()->text()
                   : "";
    }

    // Any number of arguments counts here, as checkCall has compared the numbers.
    std::set<Place> placesWith(const std::string& function) const {
        std::set<Place> places;
        for (const Host& host : hosts_)
            if (!host.binder->argcs(function).empty()) places.insert(host.place);
        return places;
    }
    // What is offered everywhere or by the page for scripts passes at each place.
    static bool canCall(const std::set<Place>& offered, Place place) {
        return offered.contains(place) || offered.contains(Place::Everywhere) || offered.contains(Place::Page);
    }

    // As the game does. What an imported script does at top level runs here already, where there is no game to call.
    void link(const std::string& name, const Script& script) {
        // Builds the script with its imports through the interpreter's own builder, to catch what
        // only shows when they are put together.
        Fennic::BCInterpreterBuilder builder;
        std::string error;
        builder.LoadScriptData([this](std::vector<std::string> names, auto files) {
            // Compiles each requested script anew from its file. The lookup throws on an unknown
            // name, which is one reason why check links only after all scripts have passed
            // checkScript.
            for (const std::string& one : names) files->set(one, compile(scripts_.at(one).file).byteCode);
            return engine::Routine();
        });
        // Keeps the text for later instead of throwing inside the builder. It is written by
        // reference, so error has to outlive the request.
        builder.ExceptionCallback([&](const std::string& text, std::exception_ptr) { error = text; });
        builder.createRequest(name).drain();
        // The unit is asked only if the callback has told nothing, so that its first-hand text
        // isn't replaced.
        if (error.empty() && builder.getUnit(name)) error = builder.getUnit(name)->getErrorStr();
        if (!error.empty()) throw ContentError(script.file, error);
    }

    // Filled before the constructor's body reads any script, and needs the engine::World that
    // checkScripts has made by then.
    const Hosts hosts_ = bindAll();
    // By file name. A map never moves its entries, and the pointers to scripts that functionOf,
    // leadsTo and checkCallsAt use depend on that.
    std::map<std::string, Script> scripts_;
};

}

// One line for each function, sorted by name, with the numbers of arguments it takes: one that
// takes 1 or 3 gives its name and then "1 3". Places are not told apart, and numbers that several
// hosts share appear once.
std::string functionList() {
    engine::World world;
    std::map<std::string, std::set<int>> functions;
    for (const auto& host : bindAll())
        for (const std::string& name : host.binder->names())
            for (const int argc : host.binder->argcs(name)) functions[name].insert(argc);
    std::string text;
    for (const auto& [name, argcs] : functions) {
        text += name;
        for (const int argc : argcs) text += " " + std::to_string(argc);
        text += "\n";
    }
    return text;
}

void checkScripts(const fs::path& content, const KnownRows& rows) {
    // Has to stand before Scripts is made, whose hosts create engine objects, and outlives it, as
    // Scripts is gone at the end of the next statement.
    engine::World world;
    Scripts(content / "bundles/scriptAssets").check(content, rows);
}

}
