#include "base/Json.h"
#include <filesystem>
#include <fstream>
#include <iostream>

// packer CONTENT WORLD: makes what client and server read from what people write. A file that would stay the same isn't
// touched.
namespace {

namespace fs = std::filesystem;

std::string textIn(const fs::path& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) throw std::runtime_error("can't read " + file.string());
    return {std::istreambuf_iterator<char>(in), {}};
}

void write(const fs::path& file, const std::string& text) {
    if (fs::exists(file) && textIn(file) == text) return;
    fs::create_directories(file.parent_path());
    fs::path part = file.string() + ".part";
    std::ofstream(part, std::ios::binary) << text;
    fs::rename(part, file);
}

void copyAll(const fs::path& from, const fs::path& to) {
    for (const auto& entry : fs::recursive_directory_iterator(from))
        if (entry.is_regular_file()) write(to / fs::relative(entry.path(), from), textIn(entry.path()));
}

// Fails at the place where a text isn't JSON.
std::string checkedJson(const fs::path& file) {
    std::string text = textIn(file);
    try {
        base::readJson(text);
    } catch (const std::exception& error) {
        throw std::runtime_error(file.string() + ": " + error.what());
    }
    return text;
}

void pack(const fs::path& content, const fs::path& world) {
    write(world / "deployment.json", checkedJson(content / "deployment.json"));
    write(world / "newcomer.json", checkedJson(content / "server/newcomer.json"));
    copyAll(content / "pages", world / "pages");
    fs::create_directories(world / "assets");
    write(world / "revisions.json", R"({"sheet":1,"script":1,"ui":1,"common":1,"battle":1})");
}

}

int main(int argc, char** argv) {
    if (argc != 3) {
        std::cerr << "packer CONTENT WORLD\n";
        return 2;
    }
    try {
        pack(argv[1], argv[2]);
        return 0;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
