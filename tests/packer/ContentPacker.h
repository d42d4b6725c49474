/*
 * Gives a test a temporary folder with a copy of the content and the cache, runs the packer on it
 * as a process of its own and hands back its log. A test writes files there and calls pack(), or
 * leaves a list of mistakes to expectTold(), which plants them, packs, looks for the messages and
 * puts the files back.
 */
#pragma once
#include "base/Json.h"
#include "launcher/LocalServer.h"
#include "launcher/Process.h"
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <map>
#include <set>

// A copy of the sample world that a test can spoil.
class ContentPacker : public testing::Test {
protected:
    // A file that doesn't exist reads as an empty text, which expectTold() uses to know the files
    // that weren't there before.
    static std::string textIn(const std::filesystem::path& file) {
        std::ifstream in(file, std::ios::binary);
        return {std::istreambuf_iterator<char>(in), {}};
    }

    ContentPacker() {
        // mkdtemp() writes the chosen name over the six X, so it needs a buffer that it may
        // change.
        std::string name = std::filesystem::temp_directory_path() / "corvanthe-packer-XXXXXX";
        folder = mkdtemp(name.data());
        std::filesystem::copy(LocalServer::world() / "../../../content", folder / "content",
                              std::filesystem::copy_options::recursive);
        std::filesystem::create_directories(folder / "world");
        std::filesystem::copy(LocalServer::world() / "cache", folder / "world/cache",
                              std::filesystem::copy_options::recursive);
    }
    ~ContentPacker() override { std::filesystem::remove_all(folder); }

    // What it says; nothing when all went well.
    std::string pack() {
        Process packer;
        std::filesystem::remove(folder / "log");
        packer.start({program, folder / "content", folder / "world"}, folder / "log");
        int code = packer.wait(300);
        std::string said = textIn(folder / "log");
        // The exit code and the log must agree: a failure has to say something, and a success has
        // to be silent.
        EXPECT_EQ(code != 0, !said.empty()) << said;
        return said;
    }

    struct Mistake {
        std::string file, text, place, what; // "~" stands for the mistake's own number
    };

    // Makes all of them at once, and those again that others have hidden, until each has been told.
    void expectTold(std::vector<Mistake> mistakes) {
        // Numbered once before the rounds, so a mistake keeps its number when the list shrinks. In
        // the fourth one "q~/" becomes "q3/".
        for (size_t i = 0; i < mistakes.size(); i++)
            for (std::string Mistake::* field : {&Mistake::file, &Mistake::text, &Mistake::place})
                for (size_t at; (at = (mistakes[i].*field).find('~')) != std::string::npos;)
                    (mistakes[i].*field).replace(at, 1, std::to_string(i));
        while (!mistakes.empty()) {
            std::map<std::filesystem::path, std::string> before;
            // Points into `mistakes`, so it is good for one round only: the list is replaced at
            // the end.
            std::set<const Mistake*> made;
            for (const Mistake& m : mistakes) {
                const std::filesystem::path file = folder / "content" / m.file;
                // A second mistake with another text for the same file waits for a later round.
                if (before.contains(file)) { // several of one text are made together
                    if (textIn(file) == m.text) made.insert(&m);
                    continue;
                }
                before[file] = textIn(file);
                made.insert(&m);
                std::filesystem::create_directories(file.parent_path());
                std::ofstream(file) << m.text;
            }
            const std::string said = pack();
            // `what` has to stand behind `place` in the same line of the log. A mistake that
            // wasn't planted in this round counts as not told, even if its place turns up.
            const auto isTold = [&](const Mistake& m) {
                for (size_t at = made.contains(&m) ? said.find(m.place) : said.npos; at != said.npos;
                     at = said.find(m.place, at + 1))
                    if (said.substr(at, said.find('\n', at) - at).find(m.what) != said.npos) return true;
                return false;
            };
            std::vector<Mistake> left;
            std::copy_if(mistakes.begin(), mistakes.end(), std::back_inserter(left),
                         [&](const Mistake& m) { return !isTold(m); });
            // Put back before the check below, which can leave the function. New files vanish, but
            // their folders stay.
            for (const auto& [file, text] : before) {
                std::filesystem::remove(file);
                if (!text.empty()) std::ofstream(file) << text;
            }
            // A round has to get at least one mistake told, or the loop would go on for ever with
            // the same list.
            ASSERT_LT(left.size(), mistakes.size()) << left[0].place << " (" << left[0].what << ") isn't told:\n"
                                                    << said;
            mistakes = std::move(left);
        }
    }

    base::Value revisions() { return base::readJson(textIn(folder / "world/revisions.json")); }

    std::filesystem::path folder, program = LocalServer::world().parent_path() / "bin/packer";
};
