#include "engine/ClassInfo.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <set>
#include <sstream>

namespace fs = std::filesystem;
using engine::ClassInfo;

namespace {

const std::vector<const ClassInfo*> ofTheGame = ClassInfo::all(); // tests have components, too, which aren't there yet

template <class F>
void eachFile(const fs::path& folder, const std::set<std::string>& endings, F&& f) {
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file() || !endings.contains(entry.path().extension())) continue;
        std::ostringstream text;
        text << "\n"; // marks can stand at the beginning of a line
        text << std::ifstream(entry.path()).rdbuf();
        f(entry.path().string(), text.str());
    }
}

// Each name behind `mark`, with its namespaces.
template <class F>
void eachName(const std::string& text, std::string_view mark, F&& f) {
    const auto isPart = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; };
    for (size_t at = text.find(mark); at != std::string::npos; at = text.find(mark, at + 1)) {
        if (isPart(mark.front()) && at > 0 && isPart(text[at - 1])) continue; // the end of another word
        const size_t begin = at + mark.size();
        size_t end = begin;
        while (end < text.size() && (isPart(text[end]) || text[end] == '.' || text[end] == ':')) end++;
        if (end > begin) f(text.substr(begin, end - begin));
    }
}

std::string simple(const std::string& name) {
    std::string last = name.substr(name.find_last_of(".:") + 1);
    while (last.ends_with('_')) last.pop_back();
    return last;
}

}

// Each component of the game has a place in a template or a scene, or is made by code; a document tells authors what
// the others do. Those for developers don't count.
TEST(House, NoComponentIsForgotten) {
    const fs::path own = __FILE__;
    const fs::path root = own.is_absolute() ? own.parent_path().parent_path() : fs::path(".");

    std::set<const ClassInfo*> met;
    for (const char* folder : {"content", "tests/scenes"})
        eachFile(root / folder, {".template", ".scene", ".asset"}, [&](const std::string&, const std::string& text) {
            for (const char* mark : {" @", "\n@", "made="})
                eachName(text, mark, [&](const std::string& name) { met.insert(ClassInfo::find(name)); });
        });
    for (const ClassInfo* info : ClassInfo::all()) // others are built upon these
        for (const std::type_info* base : info->bases()) met.insert(ClassInfo::find(*base));

    std::set<std::string> ours, known;
    const auto know = [&](const std::string& name) { known.insert(simple(name)); };
    eachFile(root / "src", {".cpp", ".h"}, [&](const std::string& file, const std::string& text) {
        if (file.find("/debug/") == std::string::npos)
            eachName(text, "\nCOMPONENT(", [&](const std::string& name) { ours.insert(simple(name)); });
        for (const char* maker : {"add<", "getOrAdd<", "create<", "createObj<", "open<", "ServiceLocator<", "Needs<"})
            eachName(text, maker, know);
    });
    eachFile(root / "docs", {".md"}, [&](const std::string&, const std::string& text) {
        for (const char* mark : {"`", "`@"}) eachName(text, mark, know);
    });

    EXPECT_GT(met.size(), 500u);
    EXPECT_GT(ours.size(), 800u);
    EXPECT_GT(ofTheGame.size(), 800u);
    std::string forgotten;
    for (const ClassInfo* info : ofTheGame)
        if (info->make && ours.contains(info->simpleName) && !known.contains(info->simpleName) && !met.contains(info))
            forgotten += info->name + "\n";
    EXPECT_EQ(forgotten, "");
}
