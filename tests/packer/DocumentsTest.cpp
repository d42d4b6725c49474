/*
 * Holds the README and the pages in docs against the program and its content. One test writes
 * their fenced examples into a copy of the content and packs it. The other takes what stands in
 * backticks and looks it up among the paths and words that Names has gathered from the folders,
 * the tables and the examples. Both get the examples from examples(), so a name that an example
 * introduces may be used in the text as well.
 */
#include "tables/AllTables.h"
#include "tests/packer/ContentPacker.h"
#include <algorithm>
#include <fnmatch.h>
#include <regex>
#include <unordered_set>

namespace fs = std::filesystem;
using base::Value;

// What the documents say is tried and looked up, as nobody notices otherwise when it goes wrong.
namespace {

std::string textOf(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

// Worked out once. The ".." are resolved, so that paths relative to it come out clean in Names.
const fs::path& root() {
    static const fs::path folder = fs::weakly_canonical(LocalServer::world() / "../../..");
    return folder;
}

std::vector<fs::path> documents() {
    std::vector<fs::path> all{root() / "README.md"};
    for (const auto& entry : fs::directory_iterator(root() / "docs"))
        if (entry.is_regular_file()) all.push_back(entry.path());
    // A directory is listed in no certain order, but examples for the same file build on each
    // other, so the order has to be fixed.
    std::ranges::sort(all);
    return all;
}

struct Example {
    std::string place, language, file, text;
};

std::vector<Example> examples() {
    std::vector<Example> all;
    for (const fs::path& document : documents()) {
        std::istringstream lines(textOf(document));
        bool isInside = false;
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            if (line.starts_with("```")) {
                // A fence opens and closes in turn. The closing one adds no example.
                if (isInside = !isInside; !isInside) continue;
                std::istringstream words(line.substr(3));
                Example example{document.filename().string() + ":" + std::to_string(number), "", "", ""};
                words >> example.language >> example.file;
                all.push_back(example);
            } else if (isInside) {
                all.back().text += line + "\n";
            }
        }
    }
    return all;
}

// What a file has already is kept: members and entries come on top.
Value joined(const Value& old, const Value& more) {
    // Goes down through maps key by key and appends lists. For anything else, or when the kinds
    // differ, the new value wins: {"a": [1], "b": 2} and {"a": [3], "b": 4} give {"a": [1, 3],
    // "b": 4}.
    if (old.isMap() && more.isMap()) {
        Value all = old;
        for (auto [key, value] : more.asMap()) {
            const Value* known = old.find(key.string());
            all = all.with(key.string(), known ? joined(*known, value) : value);
        }
        return all;
    }
    if (!old.isList() || !more.isList()) return more;
    std::vector<Value> all(old.asList().begin(), old.asList().end());
    all.insert(all.end(), more.asList().begin(), more.asList().end());
    return all;
}

}

TEST_F(ContentPacker, PacksTheExamplesOfTheDocuments) {
    int count = 0;
    for (const Example& example : examples()) {
        if (example.language == "cpp" || example.language == "text") continue;
        ASSERT_FALSE(example.file.empty()) << example.place << " doesn't name the file that it belongs to";
        const fs::path file = folder / "content" / example.file;
        fs::create_directories(file.parent_path());
        std::string text = example.text;
        // The file may come from the sample or from an earlier example: both are added to. In a
        // language other than json and script, the example replaces the file.
        if (example.language == "json" && fs::exists(file))
            text = base::writeJson(joined(base::readJson(textIn(file)), base::readJson(text)));
        if (example.language == "script" && fs::exists(file)) { // more labels of a girl at home
            text = textIn(file);
            // The match begins at the line break before "*over", so end + 1 puts the new labels
            // right in front of that line.
            const size_t end = text.find("\n*over\n");
            ASSERT_NE(end, text.npos) << example.place << " has no place in " << example.file;
            text.insert(end + 1, example.text + "\n");
        }
        std::ofstream(file) << text;
        count++;
    }
    // Guards against a reader of fences that finds next to nothing, with which the test would pass
    // without trying anything.
    EXPECT_GT(count, 20);
    // Has to come before the pages are read: the copied world starts with nothing but its cache,
    // so they are made by this run.
    EXPECT_EQ(pack(), "");

    // A festa, a stage and a gacha are new in them. Players read about these without anybody writing a page.
    const auto expectSaid = [&](const char* page, std::initializer_list<const char*> words) {
        const std::string text = textIn(folder / "world/pages/web" / page);
        for (const char* word : words) EXPECT_NE(text.find(word), text.npos) << page << " doesn't say " << word;
    };
    expectSaid("festa/detail", {"id=\"festa_003\"", "「火花まつり」のクエスト", "火花 100"});
    expectSaid("festa/top", {"<td>500<td>ジェム 20"});
    expectSaid("quest/drop", {"id=\"section_trial-1\"", "ためしの夜"});
    expectSaid("gacha/detail3", {"衣装ガチャ"});
}

// --- names in backticks

namespace {

// Together with std::equal_to<> this lets a set be searched with a string_view, without making a
// string first.
struct Hash : std::hash<std::string_view> {
    using is_transparent = void;
};
using Words = std::unordered_set<std::string, Hash, std::equal_to<>>;

// The same words come again and again, so a string is made only for a new one.
void keep(Words& words, std::string_view word) {
    if (!words.contains(word)) words.emplace(word);
}

// The cast matters for the bytes of UTF-8 letters, which can be negative as char and which
// isalnum() must not be given.
bool isPart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

// Calls f with a word and the position right behind it. What begins with a digit is skipped as a
// whole: "2x speed_1" gives just "speed_1" and 10.
template <class F>
void eachWord(std::string_view text, F&& f) {
    for (size_t at = 0; at < text.size(); at++) {
        if (!isPart(text[at])) continue;
        size_t end = at;
        while (end < text.size() && isPart(text[end])) end++;
        if (!std::isdigit(static_cast<unsigned char>(text[at]))) f(text.substr(at, end - at), end);
        at = end;
    }
}

// Knows what a page may name. The constructor gathers it once, and has(), hasBeginning() and
// hasPath() only look it up.
class Names {
public:
    Names() {
        for (const char* folder :
             {"content", "docs", "src", "server", "packer", "launcher", "tests", "benches", "cmake"}) {
            // The walk below yields what is in the folder but not the folder itself.
            enter(folder);
            for (auto at = fs::recursive_directory_iterator(root() / folder); at != fs::end(at); ++at) {
                enter(fs::relative(at->path(), root()));
                if (at->is_regular_file()) read(folder, at->path());
            }
        }
        for (const Example& example : examples()) { // what one page makes others can name
            if (example.file.empty()) continue;
            // Enters the file and the folders above it, as they needn't exist: for
            // "content/tables/q/a.json" also "content/tables/q" and "content/tables". It stops at
            // "content", which has no parent and is entered above.
            for (fs::path path = "content/" + example.file; path.has_parent_path(); path = path.parent_path())
                enter(path);
            eachWord(example.text, [&](std::string_view word, size_t) { keep(content_, word); });
        }
        for (const char* file : {"run", "test", "bench", "setup", ".ci/run", "README.md"}) enter(file);
        for (const TableEntry& table : allTables()) {
            content_.insert(fs::path(table.file).stem());
            const auto columns = table.columns();
            for (const auto* column = columns->firstColumn(); column; column = column->next)
                content_.insert(column->name);
        }
    }

    // `isCode`: the page is about the program, so that members count, too. Shots are called by their rows without the
    // last number.
    bool has(const std::string& word, bool isCode) const {
        // A type in capitals counts on any page, a member just where isCode is set. The search for
        // beginnings comes last, as it goes through the whole set: "shot_a" is found through
        // "shot_a_1".
        return content_.contains(word) || functions_.contains(word) || (isCode && code_.contains(word)) ||
               (std::isupper(static_cast<unsigned char>(word[0])) && code_.contains(word)) ||
               hasBeginning(word.ends_with('_') ? word : word + "_");
    }
    bool hasBeginning(const std::string& word) const {
        return std::ranges::any_of(content_, [&](const std::string& one) { return one.starts_with(word); });
    }
    // From any folder on, with or without its ending; "…" and names in capital letters stand for anything.
    bool hasPath(std::string pattern) const {
        while (pattern.ends_with('/')) pattern.pop_back();
        static const std::regex anything("…|\\b(NAME|FILE|MAP|X)\\b");
        pattern = std::regex_replace(pattern, anything, "*");
        // Without a star a lookup is enough, as paths_ holds the tails of paths, too. With one,
        // fnmatch() gets no flags, so a star also reaches across slashes.
        if (pattern.find('*') == pattern.npos) return paths_.contains(pattern);
        return std::ranges::any_of(
            paths_, [&](const std::string& path) { return fnmatch(pattern.c_str(), path.c_str(), 0) == 0; });
    }

private:
    void enter(const fs::path& path) {
        // Enters the path with and without its ending, and what follows each slash.
        // "src/net/Http.cpp" gives "net/Http.cpp" and "Http.cpp" besides, and the same three
        // without ".cpp".
        for (const std::string& whole : {path.string(), fs::path(path).replace_extension().string()})
            for (size_t at = 0; at != whole.npos; at = whole.find('/', at + 1))
                paths_.insert(whole.substr(at ? at + 1 : 0));
    }
    void read(std::string_view folder, const fs::path& file) {
        const std::string ending = file.extension();
        // A scene is data wherever it lies, so those among the tests count as content.
        const bool isContent = folder == "content" || ending == ".scene";
        content_.insert(file.stem());
        if (isContent) {
            // Of a file with another ending just the name is kept, not what is in it.
            for (const char* known : {".json", ".template", ".asset", ".txt", ".scene", ".controller", ".py"})
                if (ending == known)
                    eachWord(textOf(file), [&](std::string_view word, size_t) { keep(content_, word); });
        } else if (ending == ".cpp" || ending == ".h" || ending == ".def") {
            const std::string text = textOf(file);
            eachWord(text, [&](std::string_view word, size_t end) {
                keep(code_, word);
                // A bracket right behind a word marks a function, whether it is declared or called
                // there. Pages that aren't about the program may name these, too.
                if (end < text.size() && text[end] == '(') keep(functions_, word);
                // Alone in quotes it is a name of data: f("speed_", speed_) in fields()
                const size_t begin = end - word.size();
                if (begin > 0 && text[begin - 1] == '"' && text[end] == '"') keep(content_, word);
            });
        }
    }

    // paths_ has whole paths and their tails, content_ the names of data, files and columns,
    // functions_ the words before a round bracket, and code_ all words of the sources.
    Words paths_, content_, functions_, code_;
};

}

TEST(Documents, NameWhatIsThere) {
    const Names names;
    // The pages about the program, where has() takes any word of the sources.
    const Words programmers{"assets", "core", "engine", "house", "pages", "server", "together", "walks"};
    // A path ends in a slash or a known ending, or begins with one of the main folders:
    // "tables/q/" and "content/server/login" both match. Anything else is looked up word by word.
    static const std::regex path(
        R"((\.{0,2}[\w…*.-]*/)*[\w…*.-]+(/|\.(json|template|asset|txt|py|cpp|h|def|md|walk|scene|svg|glb|anim|controller|acb|bundle))|(content|src|tests|server|docs|packer)/[\w…*./-]+)");
    static const std::regex own("(data|build|persistent|binaries)/.*");          // made while one plays
    // The word between the option and the next space, or up to the end: "./run --scene home" gives
    // "home" for "--scene". Without the option it is empty, and nothing is checked.
    const auto behind = [](const std::string& said, const std::string& option) { // what a command is told
        const size_t at = said.find(option + " ");
        return at == said.npos ? ""
                               : said.substr(at + option.size() + 1,
                                             said.find(' ', at + option.size() + 1) - at - option.size() - 1);
    };
    int count = 0;
    for (const fs::path& document : documents()) {
        if (document.stem() == "orders") continue; // ListsTest compares it
        const bool isCode = programmers.contains(document.stem().string());
        std::istringstream lines(textOf(document));
        bool isExample = false;
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            if (line.starts_with("```")) isExample = !isExample;
            if (isExample) continue;
            if (document.stem() == "functions" && line.starts_with("| `"))
                line.erase(0, line.find(" | ")); // ListsTest compares the functions themselves
            for (size_t at = line.find('`'), end; at != line.npos; at = line.find('`', end + 1)) {
                // A pair has to close in the same line. A single backtick ends the search there.
                if ((end = line.find('`', at + 1)) == line.npos) break;
                const std::string said = line.substr(at + 1, end - at - 1);
                const std::string place =
                    document.filename().string() + ":" + std::to_string(number) + " `" + said + "`";
                count++;
                // Scenes and walks are checked before commands with "./" are left out, since it is
                // in those that they are named.
                if (const std::string scene = behind(said, "--scene"); !scene.empty())
                    EXPECT_TRUE(names.hasPath("tests/scenes/" + scene + ".scene")) << place << ": no such scene";
                if (const std::string walk = behind(said, "--walk"); !walk.empty())
                    EXPECT_TRUE(names.hasPath(walk)) << place << ": no such walk";
                if (said.starts_with("./") || std::regex_match(said, own)) continue;
                if (std::regex_match(said, path)) {
                    EXPECT_TRUE(names.hasPath(said)) << place << ": no such file or folder";
                    continue;
                }
                // What stands in round brackets behind a name, or is given to a component's field, has any name.
                static const std::regex values(R"((\w)\([^"]*\))"), fields(R"(=\S.*?(?=  |$))");
                // "reward(gem, 5)" becomes "reward()", so the arguments needn't be known. Brackets
                // with a quote in them stay as they are.
                std::string bare = std::regex_replace(said, values, "$1()");
                // A field's value runs up to two spaces or the end: "@Some size=3 4  color=red"
                // becomes "@Some size=  color=".
                if (said[0] == '@') bare = std::regex_replace(bare, fields, "=");
                eachWord(bare, [&](std::string_view part, size_t end) {
                    const std::string word(part);
                    // Capital letters alone: a name such as MAX_SIZE has an underscore and is
                    // still looked up.
                    if (std::ranges::all_of(word, [](char c) { return c >= 'A' && c <= 'Z'; })) return; // a placeholder
                    if (bare[end] == '-' || (end > word.size() && bare[end - word.size() - 1] == '-'))
                        return; // a package
                    // "…" takes three bytes in UTF-8, hence the 3. Before it, a beginning is
                    // enough: "speed_…" needs some name of data that starts with "speed_".
                    EXPECT_TRUE(bare.compare(end, 3, "…") == 0 ? names.hasBeginning(word) : names.has(word, isCode))
                        << place << ": nothing is called " << word;
                });
            }
        }
    }
    // Guards against a search that has stopped finding backticks, which would let the test pass.
    EXPECT_GT(count, 1500);
}
