/*
 * Checks content by loading it much as the game would, and turns what goes wrong into a
 * ContentError with its file and line. Templates, scenes, materials and data are read inside a
 * World, against only those bundles that would be open. Packaged tables go through the packing
 * code, and the server's accounts are held against the schema of the answer they become.
 * checkTemplates shares one Reachable and one Clips among all files; Clips must have seen the
 * templates before controllers are judged.
 */
#include "packer/checks/Check.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Nearest.h"
#include "base/Text.h"
#include "core/SingletonClassCollection.h"
#include "engine/World.h"
#include "engine/animation/AnimatorController.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Mesh.h"
#include "engine/drawing/Shader.h"
#include "engine/files/Bundle.h"
#include "engine/files/ReadAhead.h"
#include "engine/files/Template.h"
#include "net/webapi/wire/Schema.h"
#include "packer/Proof.h"
#include "packer/checks/Cells.h"
#include "packer/checks/Clips.h"
#include "tables/DefinesTableAccessor.h"
#include "tables/TableContent.h"
#include "tables/TableResources.h"
#include <sstream>

namespace packer {

namespace fs = std::filesystem;
using engine::TextForm;

namespace {

// The line that a place such as "Window/Panel UI.Image color" stands in.
int lineOf(const TextForm::Node& top, const std::string& place) {
    // "Window/Panel UI.Image color" gives the path, the class and the field. Words that aren't
    // there stay empty.
    std::istringstream words(place);
    std::string path, className, field;
    words >> path >> className >> field;

    const TextForm::Node* node = &top;
    std::istringstream names(path);
    // Goes down one name at a time to the first child that has it. A name that no child has leaves
    // the node where it is, so a path known only in part still gives the line of a parent.
    for (std::string name; std::getline(names, name, '/');)
        for (const TextForm::Node& child : node->children)
            if (child.name == name) {
                node = &child;
                break;
            }
    int line = node->line;
    // The second word can also be a field of the node itself; then its line is the answer.
    if (const auto* own = node->fields.find(className)) return own->line;
    for (const TextForm::Node& component : node->components) {
        if (component.name != className) continue;
        line = component.line;
        // Of "color.r" only "color" is looked up. If the component doesn't write that field, the
        // component's own line stands.
        if (const auto* known = component.fields.find(field.substr(0, field.find('.')))) line = known->line;
    }
    return line;
}

// What is open when the game makes a template of this bundle. All others may be, too, and may not.
class Reachable {
public:
    Reachable(const fs::path& content, const std::vector<std::pair<std::string, fs::path>>& bundles) {
        // A bundle for which open gives nothing is left out, and the lookups below then do without
        // it.
        for (const auto& [name, file] : bundles)
            if (const auto bundle = engine::Bundle::open(file)) open_.emplace(name, bundle);
        // Turns the table round: a row "p" with the effect "a" is kept as "a" leading to "p". If
        // two rows name the same effect or part, the first one stays.
        for (auto [premise, row] : TableContent::rowsOf(content / "tables", "premise_asset").asMap())
            for (const char* column : {"effect", "spParts"})
                for (const base::Value& name : listOf(row, column))
                    premises_.emplace(std::string(name.asText()), premise.string());
    }

    // Looks for an asset as a template of the bundle `own` would find it. The first bundle that
    // has it wins, so the order of the names matters: its own, then packaged, then its premise,
    // then the shared ones. Names that aren't text go to the engine, and meshes are first sought
    // among the named ones.
    engine::Target* find(const std::string& own, const base::Value& named, const std::type_info& type) const {
        if (!named.isText()) return engine::findAsset(named, type);
        if (type == typeid(engine::Mesh))
            if (engine::Mesh* shape = engine::Mesh::named(named.asText())) return shape;
        const auto premise = premises_.find(own);
        // As Common/GameRoot.template opens them.
        for (const std::string& name :
             {own, std::string("packaged"), premise == premises_.end() ? "" : premise->second,
              std::string("sharedAssets"), std::string("pageAssets"), std::string("battleAssets"),
              std::string("gameSceneAssets"), std::string("layouterAssets")})
            if (const auto bundle = open_.find(name); bundle != open_.end())
                if (auto asset = bundle->second->load(named.asText(), type)) return asset.get();
        return nullptr;
    }

    // Loads a file from the bundle called like its folder, by its path below that folder with its
    // ending. Null where that bundle isn't open.
    template <class T>
    const T* load(const fs::path& file, const fs::path& folder) const {
        const auto bundle = open_.find(folder.filename());
        return bundle == open_.end() ? nullptr : bundle->second->load<T>(fs::relative(file, folder).string()).get();
    }

private:
    // By the names of their folders. The references hold the bundles for as long as this object
    // lives.
    std::map<std::string, engine::Ref<engine::Bundle>> open_;
    std::map<std::string, std::string> premises_; // of effects and parts
};

// Whether the game opens what premise_asset says before it opens this bundle.
bool canBorrow(const std::string& bundle) {
    // Decides only whether check adds the hint about premise_asset. "cut_Gacha_" also begins with
    // "cut_", so it has to be ruled out first.
    constexpr const char* kinds[] = {"eff1_", "stg1_", "gpup_", "cut_", "spa_"};
    return !bundle.starts_with("cut_Gacha_") &&
           std::ranges::any_of(kinds, [&](const char* kind) { return bundle.starts_with(kind); });
}

// Makes everything that one file describes and throws the first mistake. Mistakes arrive on two
// ways, through the log and through the reader's callback, and are kept until all that was made
// has been destroyed; only then is one thrown. Text that can't be read, and a missing shader, are
// thrown at once.
void check(const fs::path& file, const fs::path& folder, const Reachable& assets, Clips& clips) {
    TextForm::Node node = TextForm::read(textIn(file), theme);
    std::optional<ContentError> mistake;
    // What the engine only writes down while it plays ends the work here.
    base::LogListener listener([&](const base::LogLine& line) {
        // throwWithLine is used for the line it finds. Its error is caught on the spot, since it
        // must not fly through the engine code that is writing to the log. Later lines don't
        // replace the first mistake.
        if (line.type >= base::LogType::Warning && !mistake) try {
                throwWithLine(file, line.text);
            } catch (const ContentError& error) {
                mistake = error;
            }
    });
    bool isElsewhere = false;
    const auto find = [&](const base::Value& named, const std::type_info& type) {
        engine::Target* asset = assets.find(folder.filename(), named, type);
        // Remembers the latest lookup only. The hint below fits because it is asked for when the
        // reader reports the place, so a report must come before the next lookup.
        isElsewhere = !asset && engine::findAsset(named, type);
        return asset;
    };
    engine::TemplateReader reader(find, [&](const std::string& place, const std::string& what) {
        // The hint tells a name that exists nowhere from one that exists in a bundle which isn't
        // open for this one.
        std::string hint;
        if (isElsewhere) hint = "; another bundle has it, which isn't open then: copy it into this one";
        if (isElsewhere && canBorrow(folder.filename())) hint += ", or name that one in premise_asset";
        if (!mistake) mistake = ContentError(file, place + ": " + what + hint, lineOf(node, place));
    });
    {
        engine::World::MakingTemplates making;
        if (file.extension() == ".mat") {
            const auto* material = assets.load<engine::Material>(file, folder);
            // A plain shader is taken as the sign that the named one wasn't found. It is asked of
            // each material because the listener would hear the warning only for the first that
            // has the name.
            if (material && material->shader()->isPlain()) // the engine warns of each name once
                throwWithLine(file, "there is no shader \"" + material->shader()->name() + "\"");
        } else if (file.extension() == ".asset") {
            engine::destroyNow(reader.readData(dataTree(file, folder), file.stem()));
        } else {
            // A scene can give several objects, a template gives one; the vector lets one loop
            // serve both.
            for (engine::Object* made : file.extension() == ".scene" ? reader.readScene(node.toValue())
                                                                     : std::vector{reader.read(templateTree(file))}) {
                // Clips sees only objects that came out without a mistake, and must see them
                // before they are destroyed.
                if (made && !mistake) clips.look(*made);
                engine::destroyNow(made);
            }
        }
    }
    if (mistake) throw *mistake;
}

// The columns of both message tables. checkPackagedTables goes through the columns of such a
// struct and asks each row for them, so one that is added here must be written everywhere; only
// "en" may be missing.
struct Messages : TableColumns {
    Text jp{this, "jp"}, en{this, "en"};
};
struct Sounds : TableColumns {
    Text path{this, "path"}, cueName{this, "cueName"};
    Int type{this, "type"};
    Float volume{this, "volume"};
};
struct Constants : TableColumns {
    Any value{this, "value"};
};
struct Titles : TableColumns {
    Date startAt{this, "startAt"}, endAt{this, "endAt"};
    Texts modelNames{this, "modelNames"}, seIds{this, "seIds"};
};

// The message serves twice, as what is told and as what lineOf seeks the line by. Messages that
// come here should therefore carry names in quotes, as the file writes them.
[[noreturn]] void refuse(const fs::path& file, const std::string& text, const std::string& what) {
    throw ContentError(file, what, TableContent::lineOf(text, what));
}

}

void checkDefines(const fs::path& content, const base::Bytes& table) {
    // The table may be spread over several files, while the check runs on the packed bytes. So the
    // file of each mistake has to be found afterwards.
    const std::vector<fs::path> files = TableContent::filesOf(content / "tables", "defines");
    if (files.empty()) return; // a small world for tests
    // The accessor gets its table from here. Only defines.json is answered, with the bytes given;
    // other names get nothing.
    TableResources::setTableAssets(
        [&](const std::string& name) { return name == "defines.json" ? std::optional(table) : std::nullopt; });
    {
        base::LogListener listener([&](const base::LogLine& line) {
            if (line.type < base::LogType::Warning || !line.text.starts_with("defines: ")) return;
            // "defines: a is missing (b)" is cut to "defines: a is missing". Without a " (" rfind
            // gives npos and the text stays whole.
            const std::string what = line.text.substr(0, line.text.rfind(" (")); // without the place in our code
            const auto lineIn = [&](const fs::path& file) { return TableContent::lineOf(textIn(file), what); };
            // A line above 1 is taken as the sign that the file has what the message names. If
            // none has it, the first file is told.
            const auto file = std::ranges::find_if(files, [&](const fs::path& each) { return lineIn(each) > 1; });
            const fs::path& its = file == files.end() ? files.front() : *file;
            attempt([&] { throw ContentError(its, what, lineIn(its)); });
        });
        // Made only for what it logs meanwhile. The listener has to be there before it, and both
        // end with this block.
        const DefinesTableAccessor defines;
    }
    // Takes back the table and the singletons, so that what runs next doesn't meet this one's
    // data.
    TableResources::clear();
    SingletonClassCollection::release();
}

// What the title calls and shows, before anything else is there.
static void checkTitle(const fs::path& folder, const std::set<std::string>& bundles) {
    std::set<std::string> sounds;
    for (auto [id, row] : TableContent::rowsOf(folder, "pregame_sound").asMap()) sounds.insert(id.string());
    // Tells each name of a list that known lacks. A cell that is no list is passed over here.
    const auto look = [&](const char* table, const std::string& row, const char* column, const base::Value& names,
                          const std::set<std::string>& known, const char* kind) {
        for (const base::Value& each : names.isList() ? names.asList() : std::span<const base::Value>())
            if (const std::string name(each.asText()); !known.contains(name))
                refuseAt(folder / (std::string(table) + ".json"), "\"" + row + "\" \"" + column + "\"",
                         "there is no \"" + name + "\" " + kind + base::nearestNames(name, known));
    };
    for (auto [id, row] : TableContent::rowsOf(folder, "pregame_title_base").asMap()) {
        if (const base::Value* names = row.find("seIds"))
            look("pregame_title_base", id.string(), "seIds", *names, sounds, "in pregame_sound");
        if (const base::Value* names = row.find("modelNames"))
            look("pregame_title_base", id.string(), "modelNames", *names, bundles, "among the bundles");
    }
    const base::Value constants = TableContent::rowsOf(folder, "pregame_defines");
    // Either the row or its value may be missing; then names stays null and nothing is looked up.
    if (const base::Value *resume = constants.find("resume_ids"), *names = resume ? resume->find("value") : nullptr;
        names)
        look("pregame_defines", "resume_ids", "value", *names, bundles, "among the bundles");
}

void checkPackagedTables(const fs::path& content, const std::set<std::string>& bundles) {
    const Messages messages;
    const Sounds sounds;
    const Constants constants;
    const Titles titles;
    // Which columns each packaged table has. The map holds pointers to the objects above, so these
    // must be declared before it and outlive it.
    const std::map<std::string, const TableColumns*> known{{"pregame_message", &messages},
                                                           {"error_message", &messages},
                                                           {"pregame_sound", &sounds},
                                                           {"pregame_defines", &constants},
                                                           {"pregame_title_base", &titles}};
    const auto look = [&](const fs::path& file) {
        auto table = known.find(file.stem());
        if (table == known.end()) throw ContentError(file, "no table of the client has this name");
        const std::string text = textIn(file);
        try {
            // Packed only to see whether it can be: the result is dropped. What pack throws and
            // what the loop below throws both end in refuse, which adds file and line.
            TableContent::pack(table->first, text, *table->second);
            for (auto [row, cells] : base::readJson(text)[table->first].asMap())
                for (auto* column = table->second->firstColumn(); column; column = column->next)
                    if (column->name != std::string_view("en") && !cells.contains(column->name))
                        throw std::runtime_error("row \"" + row.string() + "\" has no \"" + column->name + "\"");
        } catch (const std::runtime_error& error) {
            refuse(file, text, error.what());
        }
    };
    for (const fs::path& file : base::entriesIn(content / "packaged/tables")) attempt([&] { look(file); });
    checkTitle(content / "packaged/tables", bundles);
}

// Gives a parser's error its file and line. refuse doesn't return, so no value is needed after the
// catch.
static base::Value jsonOf(const fs::path& file, const std::string& text) {
    try {
        return base::readJson(text);
    } catch (const std::runtime_error& error) {
        refuse(file, text, error.what());
    }
}

// `all`: with what the file leaves as another one has it.
static void checkAccount(const fs::path& content, const fs::path& file, const std::string& text,
                         const base::Value& all) {
    using base::Value;
    // The server gives it away as it is.
    const Value answer = Value::map({{"result_code", 0}, {"server_time", 1}, {"result", all}});
    // The schema describes the whole answer, so the account is wrapped as one before it is
    // checked.
    std::vector<std::string> faults = WebApi::Schema::check("api/v2/user/get_property", answer);
    // Only the first fault is told, so the "unknown" ones go to the front, with the order kept
    // otherwise. A misspelt key can give two faults, one unknown and one missing, and only the
    // unknown one stands in the file.
    std::stable_partition(faults.begin(), faults.end(), [](auto& fault) { return fault.ends_with("unknown"); });
    if (!faults.empty()) { // "result.units[1].level: missing"
        const size_t colon = faults.front().find(':');
        std::istringstream names(faults.front().substr(0, colon));
        std::string keys;
        // Here that becomes "units" "level", each in quotes, followed by ": missing". "result" is
        // dropped because it belongs to the wrapping and isn't in the file, and the index is cut
        // off for the same reason.
        for (std::string name; std::getline(names, name, '.');)
            if (name != "result") keys += (keys.empty() ? "\"" : " \"") + name.substr(0, name.find('[')) + "\"";
        refuse(file, text, keys + faults.front().substr(colon));
    }
    // For each block of the account: the field with the id, and the table that must have a row of
    // that name.
    static constexpr const char* owned[][3] = {{"units", "unit_id", "chara_base"},
                                               {"actresses", "actress_id", "actress"},
                                               {"weapons", "weapon_id", "weapon_base"},
                                               {"equipments", "equipment_id", "equipment_base"}};
    for (auto [block, id, table] : owned) {
        const Value* list = all.find(block);
        if (!list) continue;
        const Value rows = TableContent::rowsOf(content / "tables", table);
        for (const Value& one : list->asList()) {
            const Value* name = one.find(id);
            if (!name || !name->isText() || rows.contains(name->asText())) continue;
            const std::string quoted = "\"" + std::string(name->asText()) + "\"";
            const size_t place = text.find(quoted);
            throw ContentError(file, "the table " + std::string(table) + " has no row " + quoted,
                               1 + int(std::count(text.begin(), text.begin() + ptrdiff_t(place), '\n')));
        }
    }
}

void checkNewcomer(const fs::path& content) {
    using base::Value;
    const fs::path file = content / "server/newcomer.json", other = content / "server/tutorial.json";
    const std::string text = textIn(file);
    Value all = jsonOf(file, text);
    // The newcomer's account has to hold by itself, before the tutorial's differences are laid
    // over it below.
    checkAccount(content, file, text, all);
    // Home asks for these, and each victory raises them.
    for (const char* block :
         {"actresses", "capacities", "max_resource", "profile", "resource", "tutorial_progress", "units"})
        if (!all.contains(block))
            throw ContentError(file, "\"" + std::string(block) + "\" is missing: nobody could play");
    if (!exists(other)) return;
    // The merged account is checked, but with the tutorial's file and text, so what is wrong in it
    // is told there.
    checkAccount(content, other, textIn(other), strangersAccount(content));
}

// The newcomer's account with the differences that tutorial.json keeps under "account". Without
// that file, or without a map of that name in it, the newcomer's account comes back as it is.
base::Value strangersAccount(const fs::path& content) {
    using base::Value;
    const fs::path file = content / "server/newcomer.json", other = content / "server/tutorial.json";
    Value all = jsonOf(file, textIn(file));
    if (!exists(other)) return all;
    const Value tutorial = jsonOf(other, textIn(other)), *account = tutorial.find("account");
    if (!account || !account->isMap()) return all;
    for (auto [block, members] : account->asMap()) { // it differs in these
        const Value* first = all.find(block);
        if (!first) continue; // only the server has it
        // Maps are merged one level deep, all else is replaced whole. {"a": 1, "b": 2} with {"a":
        // 5} over it gives {"a": 5, "b": 2}; a list takes the place of the old one.
        Value own = first->isMap() && members.isMap() ? *first : members;
        if (members.isMap())
            for (auto [name, value] : members.asMap()) own = own.with(name, value);
        all = all.with(block, own);
    }
    return all;
}

static std::vector<fs::path> foldersIn(const fs::path& content) { // of bundles
    // "packaged" stands outside of bundles/ but is treated as one of them.
    std::vector<fs::path> folders{content / "packaged"};
    for (const fs::path& bundle : base::foldersIn(content / "bundles")) folders.push_back(bundle);
    return folders;
}

namespace {

// Finds templates that include themselves, directly or through others, by walking the inclusions
// in depth. All files must be added before check, since names are looked up only among those
// added.
class Inclusions {
public:
    void add(const fs::path& file, const fs::path& folder) {
        // "UI/Panel.template" is kept as "ui/panel". collect puts the included names in small
        // letters too, so that case makes no difference.
        const std::string path = base::toLower((file.parent_path() / file.stem()).lexically_relative(folder).string());
        try {
            collect(TextForm::read(textIn(file), theme), files_.emplace(path, File{file}).first->second);
        } catch (const TextForm::Error&) { // it has been told
        }
    }
    void check() {
        for (auto& [path, file] : files_) follow(file);
    }

private:
    struct File {
        fs::path file;
        std::vector<std::pair<std::string, int>> included = {}; // with their lines
        // New hasn't been walked, Open lies on the way that is being walked now, Done is finished
        // with all below it.
        enum { New, Open, Done } state = New;
    };

    static void collect(const TextForm::Node& node, File& file) {
        if (auto* field = node.fields.find("template"); field && field->value.isText())
            file.included.emplace_back(base::toLower(field->value.asText()), field->line);
        for (const TextForm::Node& child : node.children) collect(child, file);
    }
    // Walks a file once: one that is Done or Open already is left at once, which also ends the
    // recursion where there is a circle.
    void follow(File& file) {
        if (file.state != File::New) return;
        file.state = File::Open;
        for (const auto& [name, line] : file.included)
            for (auto& [path, other] : files_) {
                if (!path.ends_with(name)) continue; // nearly all
                // A name may be the end of a path, but only from a '/' on: "panel" meets
                // "ui/panel" and not "ui/sidepanel". The cheaper test above sorts out most paths
                // before a string has to be built. Each path that matches is followed.
                if (path != name && !path.ends_with("/" + name)) continue;
                // An Open file lies above this one on the way, so the circle is closed. If a
                // includes b and b includes a, the walk from a reaches b, finds a Open, and tells
                // the line in b.
                if (other.state == File::Open)
                    attempt([&] {
                        throw ContentError(file.file, "\"" + name + "\" includes this template: it would never end",
                                           line);
                    });
                else
                    follow(other);
            }
        file.state = File::Done;
    }

    std::map<std::string, File> files_; // by their paths within their bundles
};

}

void checkInclusions(const fs::path& content) {
    Inclusions inclusions;
    for (const fs::path& folder : foldersIn(content))
        for (const fs::path& file : base::filesBelow(folder))
            if (file.extension() == ".template") inclusions.add(file, folder);
    inclusions.check();
}

void checkTemplates(const fs::path& content, const std::vector<std::pair<std::string, fs::path>>& bundles) {
    // Declared first and therefore ended last, after the bundles and Clips are gone.
    engine::World world;
    engine::setReadAhead(false);
    const Reachable assets(content, bundles);
    Clips clips;
    for (const fs::path& file : base::filesBelow(content / "bundles"))
        if (file.extension() == ".shader") engine::Shader::read(textIn(file));
    // Checks the files with these endings in all bundles, each in an attempt of its own.
    const auto checkAll = [&](const std::set<fs::path>& kinds) {
        for (const fs::path& folder : foldersIn(content))
            for (const fs::path& file : base::filesBelow(folder))
                if (kinds.contains(file.extension()))
                    attempt([&] { told(file, [&] { check(file, folder, assets, clips); }); });
    };
    checkAll({".mat"}); // what is wrong there would be told of the first template that has it
    checkAll({".template", ".scene", ".asset"});
    // Controllers come last: clips.tell needs what clips.look saw while check went through the
    // templates and scenes. A controller that can't be loaded is passed over.
    for (const fs::path& folder : foldersIn(content))
        for (const fs::path& file : base::filesBelow(folder))
            if (file.extension() == ".controller")
                if (const auto* controller = assets.load<engine::AnimatorController>(file, folder))
                    clips.tell(file, *controller);
}

}
