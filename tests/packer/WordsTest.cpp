/*
 * Reads a table of replaced words from a Markdown page, then searches the text files below content
 * for them, line by line. Both paths are relative, so the test depends on the working directory.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include <sstream>

namespace {

namespace fs = std::filesystem;

// The second column of the table of words in docs/world.md.
std::vector<std::string> replacedWords() {
    // A file that can't be opened gives no lines and so an empty list, which the size check in the
    // test catches.
    std::ifstream in("docs/world.md");
    std::vector<std::string> words;
    bool isTable = false;
    for (std::string line; std::getline(in, line);) {
        if (!line.starts_with("|")) isTable = false;
        if (line.starts_with("| Say | and not |")) isTable = true;
        if (!isTable || line.starts_with("| Say") || line.starts_with("|--")) continue;
        std::istringstream cells(line);
        std::string cell;
        // The text before the first bar is an empty cell, so the third read gets the second
        // column: "| a | b, c |" gives "", " a ", " b, c ", and then the words b and c.
        for (int i = 0; i < 3; i++) std::getline(cells, cell, '|');
        std::istringstream names(cell);
        for (std::string name; names >> name;) words.push_back(name.substr(0, name.find(',')));
    }
    return words;
}

bool isText(const fs::path& file) {
    // The empty string admits files without an extension.
    for (const char* extension : {".json", ".template", ".txt", ".html", ".asset", ".svg", ""})
        if (file.extension() == extension) return true;
    return false;
}

}

TEST(Words, OneThingHasOneName) {
    const std::vector<std::string> words = replacedWords();
    ASSERT_GE(words.size(), 6u) << "docs/world.md lists the words that were replaced; run it in the checkout";
    int files = 0;
    for (const auto& entry : fs::recursive_directory_iterator("content")) {
        if (!entry.is_regular_file() || !isText(entry.path())) continue;
        files++;
        std::ifstream in(entry.path());
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            number++;
            // This finds parts of words too, and case counts: "old" is found in "folder" but not
            // in "Old".
            for (const std::string& word : words)
                EXPECT_EQ(line.find(word), std::string::npos)
                    << entry.path().string() << ":" << number << " says " << word << "; docs/world.md tells the word";
        }
    }
    EXPECT_GT(files, 1000);
}
