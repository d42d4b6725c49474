#pragma once
#include "base/Bytes.h"
#include "engine/files/TextForm.h"
#include <chrono>
#include <filesystem>
#include <functional>
#include <map>
#include <set>

namespace packer {

// What is wrong in content/, and where: "content/packaged/jp/title/TermsWindow.template:12: …".
struct ContentError : std::runtime_error {
    ContentError(const std::filesystem::path& file, const std::string& what, int line = 0)
        : std::runtime_error(file.string() + (line ? ":" + std::to_string(line) : "") + ": " + what) {}
};

// All mistakes are told at once: each stage of the work goes on to its next file, and ends behind the last one.
void attempt(const std::function<void()>& work);
void endIfWrong(); // throws them

struct Asset {
    std::string path; // within its bundle
    std::string kind;
    base::Bytes bytes;
    base::Value settings = {}; // what the file "settings" of its folder says about it
};

// Colours, sizes and pictures that all screens share; templates name them with "$".
extern engine::TextForm::Theme theme;
void readTheme(const std::filesystem::path& file);

// A kind of file with a source file of its own registers what makes assets of it: one or several. Nothing: this file is
// none of them after all.
struct FileKind {
    using Make = std::vector<Asset> (*)(const std::filesystem::path& file, const std::filesystem::path& folder);
    FileKind(const char* extension, Make make);
};

// Makes assets of the files in a folder, each by its extension. What costs time is kept in `cache`. A file "settings"
// in the text form tells more about those beside it: "panel = {border = (20, 20, 20, 20)}".
std::vector<Asset> makeAssets(const std::filesystem::path& folder, const std::filesystem::path& cache);

// Whether the cache has this file. Those that a packing asked for stay for the next one, and the others go with it.
bool isKept(const std::filesystem::path& file);
void forgetOlder(const std::filesystem::path& cache, std::filesystem::file_time_type begin);

// Draws all pictures below the folder into `cache`, many at once: they take most of a first packing.
void drawAhead(const std::filesystem::path& folder, const std::filesystem::path& cache);

// A data asset in the folder of its bundle: "@Class" with its fields, or with the lines that its class makes them of.
base::Value dataTree(const std::filesystem::path& file, const std::filesystem::path& folder);

// An object template. One that nobody has written yet is the line "NAME  made=CLASS": it is made of the fields of that
// component, plain but complete.
base::Value templateTree(const std::filesystem::path& file);

// The bundle's file.
base::Bytes bundleOf(const std::string& name, const std::vector<Asset>& assets);

// Of a folder "bgm.cpk" with one sound for each cue: what the sound player opens.
base::Bytes soundArchive(const std::filesystem::path& folder);

std::string textIn(const std::filesystem::path& file);
bool write(const std::filesystem::path& file, base::ByteView bytes); // false where it is the same already
const std::set<std::filesystem::path>& writtenFiles();               // by this packing, also those that are gone
// All others in a folder, but for those that are younger.
void removeUnwritten(const std::filesystem::path& folder, std::chrono::seconds age = {});

}
