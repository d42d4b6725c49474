#include "launcher/Game.h"
#include "launcher/Options.h"
#include "launcher/SideBySide.h"
#include "launcher/Walk.h"
#include <algorithm>
#include <filesystem>
#include <iostream>
#include <set>
#include <stdexcept>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>
#include <vector>

// What ./run starts: the local server, then the client. A person plays (Game.cpp), or walks do (Walk.cpp,
// SideBySide.cpp).
//
// launcher --bin FOLDER --world FOLDER [--data FOLDER] [--server FOLDER] [--played FOLDER] [--headless]
//          [--picture FILE] [--scene NAME] [--walk FILE]…
namespace {

namespace fs = std::filesystem;

// Beside the programs; who can't write there, since somebody else has built them, gets a new folder.
std::string folderOfWalks(const std::string& bin) {
    const std::string beside = bin + "/../walks";
    std::error_code ignored;
    fs::create_directories(beside, ignored);
    if (access(beside.c_str(), W_OK) == 0) return beside;
    std::string folder = fs::temp_directory_path() / "corvanthe-walks-XXXXXX";
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder");
    std::cout << "Pictures and logs lie in " << folder << std::endl;
    return folder;
}

// Of the checkout in which the world was packed.
void checkScene(const Options& options) {
    const fs::path scenes = options.world + "/../../../tests/scenes";
    if (!options.scene.empty() && fs::exists(scenes / (options.scene + ".scene"))) return;
    std::vector<std::string> names;
    for (const auto& entry : fs::recursive_directory_iterator(scenes))
        if (entry.path().extension() == ".scene")
            names.push_back(fs::relative(entry.path(), scenes).replace_extension());
    std::sort(names.begin(), names.end());
    std::string all;
    for (const std::string& name : names) all += "\n    " + name;
    throw std::runtime_error((options.scene.empty() ? "" : "There is no scene \"" + options.scene + "\". ") +
                             "The scenes are:" + all);
}

Options read(int argc, char** argv) {
    Options options;
    bool isScene = false;
    for (int i = 1; i < argc; i++) {
        const std::string name = argv[i];
        auto value = [&]() -> std::string {
            if (i + 1 >= argc) throw std::runtime_error(name + " needs a value");
            return argv[++i];
        };
        if (name == "--bin")
            options.bin = value();
        else if (name == "--world")
            options.world = value();
        else if (name == "--data")
            options.data = value();
        else if (name == "--server")
            options.server = value();
        else if (name == "--played")
            options.played = value();
        else if (name == "--picture")
            options.picture = value();
        else if (name == "--scene") {
            isScene = true;
            if (i + 1 < argc && argv[i + 1][0] != '-') options.scene = value();
        } else if (name == "--headless")
            options.headless = true;
        else if (name == "--walk")
            options.walks.push_back(value());
        else
            throw std::runtime_error(name + " isn't known");
    }
    if (isScene) checkScene(options);
    return options;
}

// One command takes over all pictures that look different: whoever changes a colour changes many.
void tellChanged(const Options& options) {
    const fs::path changed = fs::weakly_canonical(options.changed());
    std::set<fs::path> folders;                       // where walks lie
    std::vector<std::pair<fs::path, fs::path>> taken; // a walk's new copies, and where they belong
    for (const std::string& walk : options.walks) {
        const std::string name = nameOfWalk(walk), copies = copiesOf(walk);
        folders.insert(copies.substr(0, copies.size() - name.size()));
        if (fs::exists(changed / name)) taken.emplace_back(changed / name, copies);
    }
    if (taken.empty()) return;
    if (folders.size() == 1) taken = {{changed, *folders.begin()}};
    std::cout << "Where the new pictures are right, this takes them over:\n";
    for (const auto& [from, to] : taken)
        std::cout << "    cp -r " << fs::proximate(from) / "." << " " << fs::proximate(to) << std::endl; // in quotes
}

bool playWalks(Options& options) {
    const bool isFirst = options.played.empty(); // it may start others
    if (isFirst && options.data.empty()) options.played = folderOfWalks(options.bin);
    if (isFirst) fs::remove_all(options.changed());
    // A person who watches, or data that all of them play with, takes one after the other.
    const bool isSideBySide =
        options.walks.size() > 1 && options.headless && options.data.empty() && options.server.empty();
    bool good = true;
    if (isSideBySide)
        good = playSideBySide(options);
    else
        for (const std::string& walk : options.walks) good = playWalk(options, walk) && good;
    if (isFirst) tellChanged(options);
    return good;
}

}

int main(int argc, char** argv) {
    umask(077); // what a player has belongs to her alone
    try {
        Options options = read(argc, argv);
        if (options.walks.empty()) return letPlay(options);
        return playWalks(options) ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
