#include "tables/AllTables.h"
#include "tests/packer/ContentPacker.h"
#include <algorithm>
#include <fnmatch.h>
#include <regex>

namespace fs = std::filesystem;
using base::Value;

// What the documents say is tried and looked up, as nobody notices otherwise when it goes wrong.
namespace {

std::string read(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    return {std::istreambuf_iterator<char>(in), {}};
}

const fs::path& root() {
    static const fs::path folder = fs::weakly_canonical(LocalServer::world() / "../../..");
    return folder;
}

std::vector<fs::path> documents() {
    std::vector<fs::path> all{root() / "README.md"};
    for (const auto& entry : fs::directory_iterator(root() / "docs")) all.push_back(entry.path());
    std::ranges::sort(all);
    return all;
}

struct Example {
    std::string place, language, file, text;
};

std::vector<Example> examples() {
    std::vector<Example> all;
    for (const fs::path& document : documents()) {
        std::istringstream lines(read(document));
        bool isInside = false;
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            if (line.starts_with("```")) {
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
        if (example.language == "json" && fs::exists(file))
            text = base::writeJson(joined(base::readJson(textIn(file)), base::readJson(text)));
        std::ofstream(file) << text;
        count++;
    }
    EXPECT_GT(count, 20);
    EXPECT_EQ(pack(), "");
}

// --- names in backticks

namespace {

using Words = std::set<std::string, std::less<>>;

bool isPart(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }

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

class Names {
public:
    Names() {
        for (const char* folder : {"content", "docs", "src", "server", "packer", "tests", "benches", "cmake"})
            for (auto at = fs::recursive_directory_iterator(root() / folder); at != fs::end(at); ++at) {
                enter(fs::relative(at->path(), root()));
                if (at->is_regular_file()) read(folder, at->path());
            }
        for (const char* file : {"run", "test", "bench", "setup", ".ci/run", "README.md"}) enter(file);
        for (const TableEntry& table : allTables()) {
            content_.insert(fs::path(table.file).stem());
            const auto columns = table.columns();
            for (const auto* column = columns->firstColumn(); column; column = column->next)
                content_.insert(column->name);
        }
    }

    // `isCode`: the page is about the program, so that members count, too.
    bool has(std::string_view word, bool isCode) const {
        return content_.contains(word) || functions_.contains(word) || (isCode && code_.contains(word)) ||
               (std::isupper(static_cast<unsigned char>(word[0])) && code_.contains(word));
    }
    bool hasBeginning(const std::string& word) const {
        const auto at = content_.lower_bound(word);
        return at != content_.end() && at->starts_with(word);
    }
    // From any folder on, with or without its ending; "…" and names in capital letters stand for anything.
    bool hasPath(std::string pattern) const {
        while (pattern.ends_with('/')) pattern.pop_back();
        static const std::regex anything("…|\\b(NAME|FILE|MAP|X)\\b");
        pattern = std::regex_replace(pattern, anything, "*");
        if (pattern.find('*') == pattern.npos) return paths_.contains(pattern);
        return std::ranges::any_of(
            paths_, [&](const std::string& path) { return fnmatch(pattern.c_str(), path.c_str(), 0) == 0; });
    }

private:
    void enter(const fs::path& path) {
        for (const std::string& whole : {path.string(), fs::path(path).replace_extension().string()})
            for (size_t at = 0; at != whole.npos; at = whole.find('/', at + 1))
                paths_.insert(whole.substr(at ? at + 1 : 0));
    }
    void read(std::string_view folder, const fs::path& file) {
        const std::string ending = file.extension();
        const bool isContent = folder == "content" || ending == ".scene";
        content_.insert(file.stem());
        if (isContent) {
            for (const char* known : {".json", ".template", ".asset", ".txt", ".scene", ".controller", ".anim", ".py"})
                if (ending == known)
                    eachWord(::read(file), [&](std::string_view word, size_t) { content_.emplace(word); });
        } else if (ending == ".cpp" || ending == ".h" || ending == ".def") {
            const std::string text = ::read(file);
            eachWord(text, [&](std::string_view word, size_t end) {
                code_.emplace(word);
                if (end < text.size() && text[end] == '(') functions_.emplace(word);
                // f("speed_", speed_) in fields()
                const size_t begin = end - word.size();
                if (begin > 2 && text.compare(begin - 2, 2, "(\"") == 0) content_.emplace(word);
            });
        }
    }

    Words paths_, content_, functions_, code_;
};

}

TEST(Documents, NameWhatIsThere) {
    const Names names;
    const Words programmers{"assets", "core", "engine", "house", "pages", "server", "together", "walks"};
    static const std::regex path(
        R"((\.{0,2}[\w…*.-]*/)*[\w…*.-]+(/|\.(json|template|asset|txt|py|cpp|h|def|md|walk|scene|svg|glb|anim|controller|acb|bundle))|(content|src|tests|server|docs|packer)/[\w…*./-]+)");
    static const std::regex own("(data|build|persistent|binaries)/.*"); // made while one plays
    static const std::regex scene(R"(--scene ([\w/]+))"), walk(R"(--walk ([\w/.-]+))");
    int count = 0;
    for (const fs::path& document : documents()) {
        const bool isCode = programmers.contains(document.stem().string());
        std::istringstream lines(read(document));
        bool isExample = false;
        int number = 0;
        for (std::string line; std::getline(lines, line);) {
            number++;
            if (line.starts_with("```")) isExample = !isExample;
            if (isExample) continue;
            for (size_t at = line.find('`'), end; at != line.npos; at = line.find('`', end + 1)) {
                if ((end = line.find('`', at + 1)) == line.npos) break;
                const std::string said = line.substr(at + 1, end - at - 1);
                const std::string place =
                    document.filename().string() + ":" + std::to_string(number) + " `" + said + "`";
                count++;
                std::smatch found;
                if (std::regex_search(said, found, scene))
                    EXPECT_TRUE(found[1] == "NAME" || found[1] == "sandbox/NAME" ||
                                names.hasPath("tests/scenes/" + found[1].str() + ".scene") ||
                                names.hasPath("src/debug/" + found[1].str() + ".cpp"))
                        << place << ": no such scene";
                if (std::regex_search(said, found, walk) && found[1] != "FILE")
                    EXPECT_TRUE(names.hasPath(found[1])) << place << ": no such walk";
                if (said.starts_with("./") || std::regex_match(said, own)) continue;
                if (std::regex_match(said, path)) {
                    EXPECT_TRUE(names.hasPath(said)) << place << ": no such file or folder";
                    continue;
                }
                // What stands in round brackets behind a name are the names of its values.
                const std::string bare = std::regex_replace(said, std::regex(R"((\w)\([^"]*\))"), "$1()");
                eachWord(bare, [&](std::string_view word, size_t behind) {
                    static const std::regex placeholder("[A-Z]+");
                    if (std::regex_match(std::string(word), placeholder)) return;
                    const bool isBeginning = bare.compare(behind, 3, "…") == 0;
                    EXPECT_TRUE(isBeginning ? names.hasBeginning(std::string(word)) : names.has(word, isCode))
                        << place << ": nothing is called " << word;
                });
            }
        }
    }
    EXPECT_GT(count, 1500);
}
