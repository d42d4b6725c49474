/*
 * Finds names in the content that lead to nothing, or to the wrong thing: sounds, steps, nodes of
 * models, and short names that several bundles share. The four checks don't depend on each other;
 * they compare the rows of the tables with the files below the content folder. What is wrong in a
 * row goes to rows.refuse, and what is wrong in a file is thrown as a ContentError within attempt.
 * The check of nodes has to read all models before it judges a single name, and that of short
 * names has to take the bundles in a fixed order.
 */
#include "packer/checks/References.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Nearest.h"
#include "base/Text.h"
#include "engine/files/TextForm.h"
#include "engine/sound/CueSheet.h"
#include "packer/Assets.h"
#include "packer/checks/Cells.h"
#include <cstring>
#include <map>
#include <set>

namespace packer {

namespace fs = std::filesystem;
using base::Value;

namespace {

// What a table calls "se" lies in se.acb, a sound for each cue.
void checkCues(const fs::path& content, const KnownRows& rows) {
    const std::string mute = "is missing, and without it nobody hears anything: 1 is as loud as the file";
    for (auto [id, row] : rows.rowsOf("sound_effect").asMap()) {
        // A column that is absent gives a null pointer, which differs from one with an empty text.
        // The volume is asked for in any case, but a row that names no file is left after that.
        const Value *file = row.find("fileName"), *sheet = row.find("bundleName");
        const auto refuse = [&](const char* column, const std::string& what) {
            rows.refuse("sound_effect", id.string(), column, what);
        };
        if (!row.contains("volume")) refuse("volume", mute);
        if (!file || file->asText().empty()) continue;
        if (!sheet)
            refuse("bundleName", "is missing, and without it nobody hears anything: \"se\" is that of all pages");
        if (!sheet) continue;
        const std::string name(file->asText()), bundle = std::string(sheet->asText()) + ".acb";
        // The bundle is in the path twice, once as a folder and once as a folder in it: "shot" of
        // "se" is bundles/se.acb/se.acb/shot.ogg.
        const fs::path sound = content / "bundles" / bundle / bundle / (name + ".ogg");
        // The sound is decoded only if it is there. A file that loops needs "loop": true in its
        // row, but the reverse isn't refused.
        if (!exists(sound)) {
            refuse("fileName", "there is no sound \"" + name + "\" in " + bundle);
        } else if (engine::SoundClip::fromOgg(base::bytesOf(textIn(sound))).loop &&
                   !(row.contains("loop") && row["loop"].asBool())) {
            // Shots and bullets end what goes on, and ask this column what does.
            refuse("fileName", "\"" + name + "\" goes on for ever, and its row has no \"loop\": true");
        }
    }
    for (auto [id, row] : rows.rowsOf("music").asMap()) {
        const auto refuse = [&](const char* column, const std::string& what) {
            rows.refuse("music", id.string(), column, what);
        };
        if (!row.contains("volume")) refuse("volume", mute);
        const std::string archive = textOf(row, "fileName") + ".cpk", song = textOf(row, "cueSheetName");
        const fs::path folder = content / "files" / archive;
        // A song is looked for only if its archive lies in the content as a folder. If it doesn't,
        // the row passes without a word.
        if (is_directory(folder) && !exists(folder / (song + ".ogg")))
            refuse("cueSheetName", "there is no \"" + song + ".ogg\" in files/" + archive);
    }
}

// How she steps depends on her blade and her legs: without a row she would stay where she is.
void checkSteps(const KnownRows& rows) {
    const Value& steps = rows.rowsOf("stepParams");
    // Gives the type of a row of the wanted category, and 0 for any other row or one that lacks a
    // column. So 0 stands for "not one of these" and is passed over below.
    const auto typeOf = [](const Value& row, int64_t category) {
        const Value *its = row.find("category"), *type = row.find("type");
        return its && type && its->asInt64() == category ? type->asInt64() : 0;
    };
    const auto twoDigits = [](int64_t number) { return (number < 10 ? "0" : "") + std::to_string(number); };
    std::set<int64_t> legs;
    // A set, so that many legs of one type ask for a step only once. Rows of other categories
    // leave a single 0 in it.
    for (auto [id, row] : rows.rowsOf("equipment_base").asMap()) legs.insert(typeOf(row, 2));
    // Pairs each blade with each type of legs: blade 1 with legs 12 needs "step_01_12". A weapon
    // is refused once for every pair that has no step.
    for (auto [id, row] : rows.rowsOf("weapon_base").asMap())
        for (const int64_t blade = typeOf(row, 1); const int64_t leg : legs)
            if (const std::string step = "step_" + twoDigits(blade) + "_" + twoDigits(leg);
                blade && leg && !steps.contains(step))
                rows.refuse("weapon_base", id.string(), "type", "stepParams has no \"" + step + "\"");
}

// --- places of models, from which shots leave and where blows hit

void addNames(const engine::TextForm::Node& node, std::set<std::string>& names) {
    // Goes down the whole tree of a template. Besides the nodes' names it takes those that a
    // component lists, because orders and tables may use them as well.
    names.insert(node.name);
    for (const engine::TextForm::Node& component : node.components) // names of its own for nodes
        if (const auto* own = component.fields.find("enemyCollectNodeName_"))
            for (const Value& name : own->value.asList()) names.emplace(name.asText());
    for (const engine::TextForm::Node& child : node.children) addNames(child, names);
}

// A binary glTF begins with twelve bytes, and its first part is JSON.
void addNames(const fs::path& model, std::string_view list, std::set<std::string>& names) {
    // Twelve bytes of header, four for the size of the first part and four for its kind make 20,
    // where the JSON begins. The size is therefore read at 12. A shorter file adds no names.
    constexpr size_t begin = 20;
    const std::string bytes = textIn(model);
    uint32_t size = 0;
    if (bytes.size() < begin) return;
    std::memcpy(&size, bytes.data() + 12, sizeof size);
    // The list is "nodes" or "materials", as the caller wishes. A name is optional in glTF, so
    // entries without one are passed over.
    for (const Value& node : base::readJson(bytes.substr(begin, size))[list].asList())
        if (const Value* name = node.find("name")) names.emplace(name->asText());
}

// Where an enemy's order goes or hits. These two mean this node where none is told, and all colliders with "".
void checkOrders(const fs::path& file, const std::set<std::string>& known) {
    const engine::TextForm::Node action = engine::TextForm::read(textIn(file), theme);
    if (action.name != "UnitActionData") return;
    for (const engine::TextForm::Node& order : action.children) {
        // A NodeName that is there counts as written, even if empty. Without one, the two collider
        // orders are checked as if they said "col_01", and other orders have nothing to check.
        const auto* field = order.fields.find("NodeName");
        const bool isCollider = order.name == "EnableCollider" || order.name == "ToggleCollider";
        const std::string name(field ? field->value.asText() : isCollider ? "col_01" : "");
        if (name.empty() || known.contains(name)) continue;
        const std::string what = field ? "no model has a node \"" + name + "\"" + base::nearestNames(name, known)
                                       : "needs a NodeName, \"\" for all colliders: no model has \"" + name + "\"";
        // The error points to the line of the NodeName or, if there is none, to that of the order
        // itself.
        attempt([&] { throw ContentError(file, what, field ? field->line : order.line); });
    }
}

void checkNodes(const fs::path& content, const KnownRows& rows) {
    std::set<std::string> known;
    // These nodes are in no model file, but their ids are names that orders and tables may use.
    for (auto [id, row] : rows.rowsOf("avatar_dynamic_node").asMap()) known.insert(id.string());
    const std::vector<fs::path> files = base::filesBelow(content / "bundles");
    for (const fs::path& file : files) {
        // The slash at the end keeps this to the one folder: a bundle whose name merely begins
        // with pageAssets is still read.
        if (file.string().starts_with((content / "bundles/pageAssets/").string())) continue; // nobody fights there
        if (file.extension() == ".glb") addNames(file, "nodes", known);
        if (file.extension() == ".template") addNames(engine::TextForm::read(textIn(file), theme), known);
    }
    // A second pass over the same files, because an order may name a node of a model that comes
    // later in the list. In one pass it would be refused for the order of the files.
    for (const fs::path& file : files)
        if (file.extension() == ".asset") attempt([&] { checkOrders(file, known); });
    // The tables that name nodes, checked against the same set. A cell may hold one name or a
    // list, and a single one is wrapped into a list of one so that both take the same path. Empty
    // names pass.
    for (auto [table, column] : {std::pair{"playerShotEvent", "nodes"},
                                 {"enemyShotEvent", "nodes"},
                                 {"attackEvent", "node"},
                                 {"enemyParameter", "targetNode"},
                                 {"enemyParameter", "childNodes"}})
        for (auto [id, row] : rows.rowsOf(table).asMap())
            if (const Value* cell = row.find(column))
                for (const Value& node :
                     cell->isList() ? std::vector(cell->asList().begin(), cell->asList().end()) : std::vector{*cell})
                    if (const std::string name(node.asText()); !name.empty() && !known.contains(name))
                        rows.refuse(table, id.string(), column,
                                    "no model has a node \"" + name + "\"" + base::nearestNames(name, known));
}

// The game asks these bundles one after the other, by short names: the first that has something of that name answers.
void checkShortNames(const fs::path& content) {
    struct Asset {
        bool isTemplate;
        fs::path file;
    };
    // From a name in small letters to the asset that answers for it, which is that of the earliest
    // bundle.
    std::map<std::string, Asset> first;
    // The order is that in which the game asks, and it decides which asset hides the other. A
    // change there has to be made here, too.
    for (const char* bundle : {"pageAssets", "battleAssets", "gameSceneAssets", "layouterAssets"}) {
        // Names are first gathered for the bundle alone and compared afterwards, so assets of one
        // bundle are never held against each other.
        std::map<std::string, std::vector<Asset>> own;
        for (const fs::path& file : base::filesBelow(content / "bundles" / bundle)) {
            const std::string kind = file.extension();
            std::set<std::string> names;
            // These files are known by their name without the ending, while a model below gives
            // the names of its materials and not its own.
            if (kind == ".template" || kind == ".svg" || kind == ".png" || kind == ".mat") names.insert(file.stem());
            if (kind == ".glb") addNames(file, "materials", names);
            for (const std::string& name : names) own[base::toLower(name)].push_back({kind == ".template", file});
        }
        for (const auto& [name, assets] : own) {
            const auto before = first.find(name);
            if (before == first.end()) continue;
            // Only a template and something else under one name are told. "Button.template" in
            // pageAssets hides "button.png" in battleAssets, but two pictures of one name may
            // stand, and the first one answers.
            for (const Asset& asset : assets)
                if (asset.isTemplate != before->second.isTemplate)
                    attempt([&] {
                        throw ContentError(before->second.file, "hides " + fs::relative(asset.file, content).string() +
                                                                    ": call one of them otherwise");
                    });
        }
        // This comes after the comparison, or the bundle would meet its own names. emplace keeps
        // what an earlier bundle has put there.
        for (const auto& [name, assets] : own) first.emplace(name, assets.front());
    }
}

}

void checkReferences(const fs::path& content, const KnownRows& rows) {
    checkCues(content, rows);
    checkSteps(rows);
    checkNodes(content, rows);
    checkShortNames(content);
}

}
