/*
 * Finds arguments in scripts that name something that isn't there: a face, a node, a template, a
 * curve, a film or a row of a table. Names first gathers what exists, from the files of the
 * content, from rows and from nodes that scripts make themselves. Then check carries the demands
 * of the game's functions over to the scripts' own functions that hand their parameters on, until
 * nothing new is learnt, and after that it goes through the calls. That order is needed, as a call
 * can be judged only when the demands on its function are complete. Values that can't be read from
 * the script's text are passed over.
 */
#include "base/Folder.h"
#include "base/Text.h"
#include "packer/Assets.h"
#include "packer/Scripts.h"
#include "packer/checks/KnownRows.h"
#include "scenario/NodeActions.h"
#include <regex>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using Node = base::XmlNode;

namespace {

// What an argument names: rows of a table, or one of these.
const std::string Face = "face", Place = "node", Template = "template", Ease = "ease", Film = "film";
// Arguments are counted from 0, and a function has a row for each argument that names something,
// as "createAvatar" has for 1 and 3. What isn't one of the words above is taken for the name of a
// table. The names of functions are compared letter by letter with those in the calls, so "Acync"
// has to stay as the scripts write it.
const struct Asked {
    const char* function;
    size_t argument;
    std::string what;
} asked[] = {
    {"addAvatarAnimState", 1, "mirel_state_list"},
    {"playAnimAvatar", 1, "mirel_state_list"},
    {"playAnimAvatarCrossFade", 1, "mirel_state_list"},
    {"msgAddAvatarAnim", 1, "mirel_state_list"},
    {"msgAddAvatarAnimCrossFade", 1, "mirel_state_list"},
    {"addAnimEffectiveStage", 2, "mirel_state_list"},
    {"setAvatarFace", 1, Face},
    {"setAvatarFaceCrossFade", 1, Face},
    {"msgAddAvatarFace", 1, Face},
    {"msgAddAvatarFaceCrossFade", 1, Face},
    {"setAvatarAmbientColor", 1, "avatarAmbientColor"},
    {"requestAvatarEmotion", 0, "out_emotion"},
    {"playAvatarEmotion", 1, "out_emotion"},
    {"msgAddAvatarEmotion", 1, "out_emotion"},
    {"createAvatar", 1, "chara_base"},
    {"createAvatarAsync", 1, "chara_base"},
    {"createAvatar", 3, Place},
    {"createAvatarAsync", 3, Place},
    {"createObject", 2, Place},
    {"createObjectAsync", 2, Place},
    {"createImage", 3, Place},
    {"createImageAsync", 3, Place},
    {"createCharaIcon", 4, Place},
    {"createCharaIconAsync", 4, Place},
    {"createEffectiveStageAsync", 2, Place},
    {"createEffectiveStageAsync", 3, Place},
    {"createEffectiveTitleAsync", 2, Place},
    {"createTextSystemChatAcync", 6, Place},
    {"createTextSystemNovelAcync", 2, Place},
    {"createTVShowAcync", 2, Place},
    {"setupMiniGame", 2, Place},
    {"nodeChange", 1, Place},
    {"nodeChangeAll", 0, Place},
    {"nodeChangeAll", 1, Place},
    {"setAvatarLookAtTarget", 1, Place},
    {"setNodeTransform", 0, Place},
    {"getNodeTransform", 0, Place},
    {"playNodeTransform", 0, Place},
    {"playNodeTransformWithWait", 0, Place},
    {"playNodeScale", 0, Place},
    {"playNodeScaleWithWait", 0, Place},
    {"playNodeRotate", 0, Place},
    {"playNodeRotateWithWait", 0, Place},
    {"playNodeLookAt", 0, Place},
    {"playNodeLookAtWithWait", 0, Place},
    {"playNodeShake", 0, Place},
    {"playNodeShakeWithWait", 0, Place},
    {"playCameraZoom", 0, Place},
    {"playNodeTransform", 1, Ease},
    {"playNodeTransformWithWait", 1, Ease},
    {"playNodeScale", 1, Ease},
    {"playNodeScaleWithWait", 1, Ease},
    {"playNodeRotate", 1, Ease},
    {"playNodeRotateWithWait", 1, Ease},
    {"playNodeLookAt", 1, Ease},
    {"playNodeLookAtWithWait", 1, Ease},
    {"playNodeShake", 1, Ease},
    {"playNodeShakeWithWait", 1, Ease},
    {"playCameraZoom", 2, Ease},
    {"createStage", 0, Template},
    {"createLayouter", 0, Template},
    {"createObject", 1, Template},
    {"createObjectAsync", 1, Template},
    {"createNodeObject", 1, Template},
    {"createNodeObjectAsync", 1, Template},
    {"createImage", 1, Template},
    {"createImageAsync", 1, Template},
    {"createCharaIcon", 1, Template},
    {"createCharaIconAsync", 1, Template},
    {"createEffectiveStageAsync", 1, Template},
    {"createEffectiveTitleAsync", 1, Template},
    {"createTextSystemChatAcync", 1, Template},
    {"createTextSystemNovelAcync", 1, Template},
    {"createTVShowAcync", 1, Template},
    {"createMessageWindowAsync", 1, Template},
    {"setupMiniGame", 1, Template},
    {"createImage", 2, "scenario_image"},
    {"createImageAsync", 2, "scenario_image"},
    {"setTextSystemBGTexture", 1, "scenario_image"},
    {"setPostEffect", 0, "scenario_posteffect"},
    {"sFadeSetting", 1, "universal_fade"},
    {"requestBGM", 0, "music"},
    {"playBGM", 0, "music"},
    {"playSE", 0, "sound_effect"},
    {"playMovie", 0, Film},
};

// Functions by which scripts make nodes of their own, and the argument with the name.
const std::map<std::string, size_t, std::less<>> makers = {
    {"createNodeEmpty", 0}, {"createNodeObject", 2}, {"createNodeObjectAsync", 2}, {"createMessageWindowAsync", 2}};

// Keeps references to what it is given, so content, rows and scripts must outlive it. The
// constructor fills what is known and which functions there are; check then adds to the demands.
class Names {
public:
    Names(const fs::path& content, const KnownRows& rows, const std::map<std::string, ParsedScript>& scripts)
        : content_(content), rows_(rows), scripts_(scripts) {
        // An empty name of a script marks the game's own functions. wantedBy looks there last,
        // after the script and its imports.
        for (const auto& [function, argument, what] : asked) wanted_[{"", function}][argument].insert(what);
        readTemplates();
        for (const auto& [name, script] : scripts) {
            // Only functions at the top of a script are noted, and inherit looks at the same ones.
            for (const auto& function : script.top->children())
                if (!function->isText() && function->name() == "function") functions_.insert({name, nameOf(*function)});
            eachCall(*script.top, [&](const Node& call) {
                // Here the whole id of the call is compared, with anything that stands before a
                // colon, unlike in wantedBy. Nodes made by one script are known to all, as they
                // aren't kept apart by script.
                const auto maker = makers.find(call.attribute("id", ""));
                if (const Node* node = maker == makers.end() ? nullptr : argument(call, maker->second))
                    known_[Place].insert(node->text());
            });
        }
    }

    void check() {
        // One round may not be enough: if a calls b, and b calls a function of the game, a can
        // learn its demand only after b has learnt it. It comes to an end because demands are only
        // added, and there is a limited number of functions, parameters and kinds.
        while (inherit()) {
        }
        for (const auto& [name, script] : scripts_) {
            // The constants are those of this script alone; a variable from an import isn't known
            // here, so a call that uses it is passed over.
            std::map<std::string, std::string> values = constantsOf(*script.top);
            eachCall(*script.top, [&, &name = name, &script = script](const Node& call) {
                const auto* wanted = wantedBy(name, call);
                if (!wanted) return;
                for (const auto& [at, kinds] : *wanted) {
                    const Node* value = argument(call, at);
                    if (!value) continue;
                    // A variable counts if constantsOf has found one fixed text for it.
                    // Parameters, sums and results of other calls have no value that could be read
                    // here, so they are skipped on the next line.
                    const bool isVariable = value->name() == "var" && values.contains(value->text());
                    if (value->name() != "string" && !isVariable) continue;
                    const std::string text = isVariable ? values[value->text()] : value->text();
                    // One argument can have several kinds, if a function hands its parameter on to
                    // different places. The text must then be right for each of them, and each one
                    // that fails is told by itself.
                    for (const std::string& kind : kinds)
                        if (!isThere(kind, text))
                            attempt([&] {
                                // Thrown inside attempt, not straight out of the walk through the
                                // calls. The number comes from "at" of the call, or is 0 where it
                                // has none.
                                throw ContentError(script.file, missing(kind, text),
                                                   std::stoi(call.attribute("at", "0")));
                            });
                }
            });
        }
    }

private:
    using Function = std::pair<std::string, std::string>; // its script, or none, and its name
    using Wanted = std::map<size_t, std::set<std::string>>;

    static std::string nameOf(const Node& node) { // without its script
        const std::string id = node.attribute("id", "");
        // "menu:say" gives "say". Without a colon, find returns npos, and npos + 1 wraps round to
        // 0, so the whole id stays.
        return id.substr(id.find(':') + 1);
    }
    template <class Act>
    static void eachCall(const Node& node, const Act& act) {
        // The search goes on below a call, so that calls within its arguments are found, too.
        // Texts are left out before the next step down.
        if (node.name() == "call") act(node);
        for (const auto& child : node.children())
            if (!child->isText()) eachCall(*child, act);
    }
    static const Node* argument(const Node& call, size_t at) {
        // The first child of a call holds its arguments. A call with fewer of them gives null,
        // which the callers take as nothing to check and not as a mistake. The node still belongs
        // to the script's tree.
        const Node* values = call.firstChild();
        return values && at < values->children().size() ? values->children()[at].get() : nullptr;
    }

    // Variables at top level that are given one text, once.
    static std::map<std::string, std::string> constantsOf(const Node& top) {
        std::map<std::string, std::string> values;
        // Names that aren't constant are collected here and taken out after the whole tree has
        // been visited, as the second assignment may stand far below the first. With x = "a" at
        // the top and x = "b" in a function, x is dropped; giving it "a" twice drops it as well.
        std::set<std::string> others;
        const auto visit = [&](const auto& self, const Node& body) -> void {
            for (const auto& node : body.children()) {
                if (node->isText()) continue;
                if (node->name() == "function") // its parameters hide variables of the same name
                    for (const auto& parameter : node->firstChild()->children()) others.insert(parameter->text());
                // Whatever isn't an assignment is searched further down, so assignments within
                // functions and branches are found and spoil the variable.
                if (node->name() != "assign") {
                    self(self, *node);
                    continue;
                }
                const std::string id = node->attribute("id", "");
                const Node* value = node->firstChild();
                // Top level is told by the name of the node around the assignment, which must be
                // that of the script's own top. A value that isn't a plain text spoils the
                // variable, too.
                if (value && value->name() == "string" && body.name() == top.name() && !values.contains(id))
                    values[id] = value->text();
                else
                    others.insert(id);
            }
        };
        visit(visit, top);
        for (const std::string& name : others) values.erase(name);
        return values;
    }

    // Who calls a function of her own script means that one, else one that she imports, else the game's.
    const Wanted* wantedBy(const std::string& script, const Node& call) const {
        const std::string name = nameOf(call);
        std::vector<std::string> reached{script};
        // The list grows while it is read, so it goes by index. Own functions come first, then
        // those of the imports in their order, then what these import; the search below keeps a
        // script from being added twice, so scripts that import each other don't go round forever.
        for (size_t i = 0; i < reached.size(); ++i) {
            if (functions_.contains({reached[i], name})) {
                const auto found = wanted_.find({reached[i], name});
                // The search ends at the first script that has the function, even if nothing is
                // wanted of it. Going on would judge the call by a function of the game that
                // merely has the same name.
                return found == wanted_.end() ? nullptr : &found->second;
            }
            const auto known = scripts_.find(reached[i]);
            // An import that isn't among the parsed scripts is passed over here.
            if (known == scripts_.end()) continue;
            for (const std::string& import : known->second.imports)
                if (std::find(reached.begin(), reached.end(), import) == reached.end()) reached.push_back(import);
        }
        const auto found = wanted_.find({"", name});
        return found == wanted_.end() ? nullptr : &found->second;
    }

    // say(who, voice, face) hands her face on, so whoever calls it names a face, too. True where it learnt something.
    bool inherit() {
        bool isNew = false;
        for (const auto& [name, script] : scripts_)
            for (const auto& function : script.top->children()) {
                if (function->isText() || function->name() != "function") continue;
                const Function own{name, nameOf(*function)};
                const auto& parameters = function->firstChild()->children();
                eachCall(*function, [&, &name = name](const Node& call) {
                    const auto* wanted = wantedBy(name, call);
                    if (!wanted) return;
                    // A copy is read, because a function that calls itself adds to the very
                    // demands that are being gone through.
                    for (const auto& [at, kinds] : Wanted(*wanted)) {
                        const Node* value = argument(call, at);
                        // In say(who, voice, face), a call setAvatarFace(who, face) wants a face
                        // as argument 1. The variable there is parameter 2 of say, so from now on
                        // argument 2 of say must be a face. A parameter counts only if it is
                        // handed on as it is, not as part of something longer.
                        for (size_t i = 0; value && value->name() == "var" && i < parameters.size(); ++i)
                            if (parameters[i]->text() == value->text())
                                for (const std::string& kind : kinds)
                                    isNew = wanted_[own][i].insert(kind).second || isNew;
                    }
                });
            }
        return isNew;
    }

    void readTemplates() {
        // "last" takes the end of each path in a list: "root/left/hand, root/foot" gives "hand"
        // and "foot", as scripts call nodes without the way to them. "face" turns
        // "anim_face_01_chr" into "face_01". The patterns are static because building them takes
        // long.
        static const std::regex list(R"(\bnode_ ?= ?\[([^\]]*)\])"), last(R"(([^/,\s]+)\s*(,|$))"),
            windows(R"((messageWindow_|addMWList_) ?= ?\[?([^\]\n]*))"), face(R"(anim_(face_\d+)_chr)");
        for (const fs::path& file : base::filesBelow(content_ / "bundles")) {
            const std::string name = file.stem();
            if (std::smatch found; file.extension() == ".anim" && std::regex_match(name, found, face))
                known_[Face].insert(found[1]);
            if (file.extension() != ".template") continue;
            // Templates are known by the name of their file without its ending, in whatever folder
            // below "bundles" they lie.
            known_[Template].insert(name);
            const std::string text = textIn(file);
            const auto read = [&](std::initializer_list<const char*> words, const std::regex& pattern, size_t group) {
                if (std::ranges::none_of(words, [&](const char* word) { return text.find(word) != text.npos; }))
                    return; // most have none, which a pattern takes long to find out
                for (std::sregex_iterator at(text.begin(), text.end(), pattern), end; at != end; ++at) {
                    // Must be a variable of its own: the iterators below point into it, and a
                    // temporary text would be gone after the first line of the loop.
                    const std::string names = (*at)[group];
                    for (std::sregex_iterator one(names.begin(), names.end(), last); one != end; ++one)
                        known_[Place].insert((*one)[1]);
                }
            };
            // The last number is the group with the names. It is 2 for windows, since their first
            // group holds the word before the "=".
            read({"node_"}, list, 1);
            read({"messageWindow_", "addMWList_"}, windows, 2);
        }
        // Films keep the ending of their file, so a script has to write it, unlike for templates
        // and faces.
        for (const fs::path& file : base::entriesIn(content_ / "files")) known_[Film].insert(file.filename());
        for (const char* table : {"scenario_parts", "home_stage"}) // their rows name templates
            for (auto [id, row] : rows_.rowsOf(table).asMap()) known_[Template].insert(id.string());
    }

    bool isThere(const std::string& kind, const std::string& name) {
        // Both mean that the script wants nothing there, for any kind.
        if (name.empty() || name == "none") return true;
        if (kind == Ease) return Scenario::NodeActions::findEase(name);
        if (kind != Face && kind != Place && kind != Template && kind != Film)
            return !rows_.hasAny({kind}) || rows_.has({kind}, name); // a world for tests has some tables only
        // If nothing of a kind was found, no name of it is refused, just as with a table that
        // isn't loaded. The lookup adds an empty set for a kind not seen before, which is why the
        // method can't be const.
        const auto& names = known_[kind];
        return names.empty() || names.contains(name);
    }

    static std::string missing(const std::string& kind, const std::string& name) {
        const std::string quoted = "\"" + name + "\"";
        if (kind == Face) return "there is no face " + quoted;
        if (kind == Place) return "no stage and no layout has a node " + quoted;
        if (kind == Template) return "there is no template " + quoted;
        if (kind == Film) return "content/files/ has no " + quoted;
        if (kind == Ease) return "there is no curve " + quoted;
        // What is left is a table, whose name is the kind itself.
        return kind + " has no " + quoted;
    }

    const fs::path& content_;
    const KnownRows& rows_;
    const std::map<std::string, ParsedScript>& scripts_;
    // By function, then by the place of the argument. Filled from the list at the top, and added
    // to by inherit.
    std::map<Function, Wanted> wanted_;
    std::set<Function> functions_;
    // By kind: faces, nodes, templates and films. Curves and rows of tables are asked for
    // elsewhere, in isThere.
    std::map<std::string, std::set<std::string>> known_;
};

}

void checkScriptNames(const fs::path& content, const KnownRows& rows,
                      const std::map<std::string, ParsedScript>& scripts) {
    // The keys of scripts must be the names by which scripts import each other, since wantedBy
    // follows imports by looking them up there.
    Names(content, rows, scripts).check();
}

}
