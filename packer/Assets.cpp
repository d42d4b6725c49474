#include "packer/Assets.h"
#include "base/Codec.h"
#include "base/File.h"
#include "base/Folder.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "engine/animation/MotionFile.h"
#include "engine/files/BundleFile.h"
#include "engine/files/DataLines.h"
#include "engine/sound/CueSheet.h"
#include "packer/Proof.h"
#include "packer/SmallPng.h"
#include "packer/Stubs.h"
#include <atomic>
#include <fstream>
#include <mutex>
#include <set>
#include <spawn.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

namespace packer {

namespace fs = std::filesystem;

engine::TextForm::Theme theme;

static std::vector<std::string> mistakes;

void attempt(const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& mistake) {
        if (std::find(mistakes.begin(), mistakes.end(), mistake.what()) == mistakes.end())
            mistakes.emplace_back(mistake.what());
    }
}

void endIfWrong() {
    std::string all;
    for (const std::string& mistake : std::exchange(mistakes, {})) all += (all.empty() ? "" : "\n") + mistake;
    if (!all.empty()) throw std::runtime_error(all);
}

std::string textIn(const fs::path& file) {
    std::optional<std::string> text = base::readFile(file);
    if (!text) throw ContentError(file, "can't be read");
    return *std::move(text);
}

static std::mutex writing; // pictures are drawn in threads
static std::set<fs::path> written;

bool write(const fs::path& file, base::ByteView bytes) {
    {
        std::lock_guard lock(writing);
        written.insert(file.lexically_normal());
    }
    std::error_code error;
    if (fs::file_size(file, error) == bytes.size() && base::readFile(file) == base::textOf(bytes)) return false;
    fs::create_directories(file.parent_path());
    fs::path part = file.string() + ".part";
    std::ofstream out(part, std::ios::binary);
    out.write(reinterpret_cast<const char*>(bytes.data()), std::streamsize(bytes.size()));
    out.close();
    if (!out) throw std::runtime_error("can't write " + part.string());
    fs::rename(part, file);
    return true;
}

const std::set<fs::path>& writtenFiles() { return written; }

void removeUnwritten(const fs::path& folder, std::chrono::seconds age) {
    const fs::file_time_type latest = fs::file_time_type::clock::now() - age;
    std::vector<fs::path> old;
    for (const auto& entry : fs::recursive_directory_iterator(folder))
        if (entry.is_regular_file() && !written.contains(entry.path().lexically_normal()) &&
            entry.last_write_time() <= latest)
            old.push_back(entry.path());
    for (const fs::path& file : old) fs::remove(file);
}

bool isKept(const fs::path& file) {
    std::error_code missing;
    fs::last_write_time(file, fs::file_time_type::clock::now(), missing);
    return !missing;
}

void forgetOlder(const fs::path& cache, fs::file_time_type begin) {
    if (!fs::exists(cache)) return;
    std::vector<fs::path> old;
    for (const auto& entry : fs::directory_iterator(cache)) {
        std::error_code gone; // another packer may be at work here
        const fs::file_time_type used = entry.last_write_time(gone);
        if (!gone && used < begin - std::chrono::seconds(1)) old.push_back(entry); // new files have a coarser clock
    }
    for (const fs::path& file : old) fs::remove(file);
}

void readTheme(const fs::path& file) {
    try {
        for (const auto& [name, field] : engine::TextForm::read(wordsIn(file)).fields) theme.set(name, field.value);
    } catch (const engine::TextForm::Error& error) {
        throw ContentError(file, error.what(), error.line);
    }
}

base::Value dataTree(const fs::path& file, const fs::path& folder) {
    try {
        engine::TextForm::Node node = engine::TextForm::read(wordsIn(file), theme);
        const engine::DataLines::Read read = engine::DataLines::find(node.name);
        if (!read) return node.toValue();
        const std::string place = fs::relative(file.parent_path(), folder);
        return base::Value::map({{"name", node.name}, {"fields", read(node, place == "." ? "" : place + "/")}});
    } catch (const engine::TextForm::Error& error) {
        throw ContentError(file, error.what(), error.line);
    }
}

static std::multimap<std::string, FileKind::Make>& kinds() {
    static std::multimap<std::string, FileKind::Make> all;
    return all;
}

FileKind::FileKind(const char* extension, Make make) { kinds().emplace(extension, make); }

base::Value templateTree(const fs::path& file) {
    try {
        const engine::TextForm::Node node = engine::TextForm::read(wordsIn(file), theme);
        const auto* made = node.fields.find("made");
        if (!made) return node.toValue();
        if (node.fields.size() > 1 || !node.components.empty() || !node.children.empty())
            throw engine::TextForm::Error(made->line, "a template with \"made\" has nothing else in it");
        try {
            return stubOf(node.name, std::string(made->value.asText()));
        } catch (const std::runtime_error& error) {
            throw engine::TextForm::Error(made->line, error.what());
        }
    } catch (const engine::TextForm::Error& error) {
        throw ContentError(file, error.what(), error.line);
    }
}

namespace {

base::Bytes copyOf(std::string_view text) { return {text.begin(), text.end()}; }

// A drawing shows what was painted elsewhere: <image href="pictures/chara_ako.png" …/>, told from content/ on.
std::string withPictures(std::string svg, const fs::path& file) {
    static constexpr std::string_view link = "<image href=\"";
    for (size_t at = svg.find(link); at != svg.npos; at = svg.find(link, at + 1)) {
        const size_t from = at + link.size(), end = svg.find('"', from);
        const std::string name = svg.substr(from, end - from);
        fs::path folder = file.parent_path();
        while (!fs::is_regular_file(folder / name) && folder != folder.parent_path()) folder = folder.parent_path();
        if (!fs::is_regular_file(folder / name)) throw ContentError(file, "there is no picture " + name);
        svg.replace(from, name.size(), "data:image/png;base64," + base::toBase64(base::bytesOf(textIn(folder / name))));
    }
    return svg;
}

base::Bytes drawSvg(const fs::path& file, const fs::path& cache) {
    const std::string svg = withPictures(textIn(file), file);
    fs::path png = cache / (base::toHex(base::sha256(base::bytesOf(svg))) + ".slim.png");
    if (!isKept(png)) {
        fs::create_directories(cache);
        static std::atomic<int> drawn = 0; // another one, or another packer, may draw the same
        const std::string part = png.string() + "." + std::to_string(getpid()) + "-" + std::to_string(++drawn);
        std::string from = part + ".svg", to = part;
        write(from, base::bytesOf(svg));
        std::string program = "rsvg-convert", out = "-o";
        char* arguments[] = {program.data(), out.data(), to.data(), from.data(), nullptr};
        pid_t child;
        int status = 1;
        const bool isDrawn = posix_spawnp(&child, program.c_str(), nullptr, nullptr, arguments, environ) == 0 &&
                             waitpid(child, &status, 0) == child && status == 0;
        fs::remove(from);
        if (!isDrawn) throw ContentError(file, "can't be drawn");
        write(part, smallPng(base::bytesOf(textIn(part))));
        fs::rename(part, png);
    }
    return copyOf(textIn(png));
}

// Of a folder with one sound for each cue.
std::vector<engine::Cue> cuesIn(const fs::path& folder) {
    std::vector<engine::Cue> cues;
    for (const fs::path& file : base::entriesIn(folder)) {
        try {
            cues.push_back(
                {uint32_t(cues.size()), file.stem(), engine::SoundClip::fromOgg(base::bytesOf(textIn(file)))});
        } catch (const std::runtime_error& error) {
            throw ContentError(file, error.what());
        }
    }
    return cues;
}

base::Bytes textForm(const fs::path& file) {
    try {
        return MsgPack::JsonTablePacker::Pack(engine::TextForm::read(wordsIn(file), theme).toValue());
    } catch (const engine::TextForm::Error& error) {
        throw ContentError(file, error.what(), error.line);
    }
}

base::Value fieldsIn(const fs::path& file) {
    base::Value node = MsgPack::JsonTablePacker::UnpackHashtable(textForm(file));
    return node.contains("fields") ? node["fields"] : base::Value::map();
}

// Clips and controllers are read once here, so that what is wrong shows now and not in the game.
base::Bytes motion(const fs::path& file, bool isClip, const fs::path& folder) {
    return told(file, [&] {
        base::Value value = fieldsIn(file);
        if (isClip) return MsgPack::JsonTablePacker::Pack(engine::write(engine::readClip(value)));
        engine::readController(value, [&](std::string_view path) {
            return std::make_shared<engine::ClipData>(engine::readClip(fieldsIn(folder / path)));
        });
        return MsgPack::JsonTablePacker::Pack(value);
    });
}

// Finer ones show nothing more, and each player loads them. The head of a PNG tells both sides.
void proveSize(const fs::path& file, const Asset& asset) {
    constexpr uint32_t most = 2048;
    constexpr size_t place = 16;
    if (asset.kind != "texture" || !asset.path.ends_with(".png") || asset.bytes.size() < place + 8) return;
    for (const size_t at : {place, place + 4}) {
        uint32_t side = 0;
        for (size_t i = 0; i < 4; ++i) side = side << 8 | uint8_t(asset.bytes[at + i]);
        if (side > most)
            throw ContentError(file, "is " + std::to_string(side) + " pixels long: 2048 at most on each side");
    }
}

// Levels in each other are counted where they are read, fields and lists among them.
void proveDepth(const fs::path& file, const Asset& asset) {
    if (asset.kind != "template" && asset.kind != "scene" && asset.kind != "data" && asset.kind != "material") return;
    told(file, [&] { return MsgPack::JsonTablePacker::UnpackHashtable(asset.bytes); });
}

Asset make(const fs::path& file, const fs::path& folder, const fs::path& cache) {
    std::string path = fs::relative(file, folder);
    std::string extension = file.extension();
    auto renamed = [&](const char* to) { return path.substr(0, path.size() - extension.size()) + to; };
    if (extension == ".svg") return {renamed(".png"), "texture", drawSvg(file, cache)};
    if (extension == ".png") return {path, "texture", copyOf(textIn(file))};
    if (extension == ".tga") return {path, "texture", copyOf(textIn(file))};
    if (extension == ".ttf" || extension == ".otf") return {path, "font", copyOf(textIn(file))};
    if (extension == ".ogg") return {path, "audio", copyOf(textIn(file))};
    if (extension == ".template") return {path, "template", MsgPack::JsonTablePacker::Pack(templateTree(file))};
    if (extension == ".scene") return {path, "scene", textForm(file)};
    if (extension == ".asset") return {path, "data", MsgPack::JsonTablePacker::Pack(dataTree(file, folder))};
    if (extension == ".mat") return {path, "material", textForm(file)};
    if (extension == ".anim") return {path, "clip", motion(file, true, folder)};
    if (extension == ".controller") return {path, "controller", motion(file, false, folder)};
    if (extension == ".shader") return {path, "shader", copyOf(wordsIn(file))};
    if (extension == ".acb") return {path + ".bytes", "text", engine::CueSheet::write(cuesIn(file)).catalogue};
    if (extension == ".json") {
        jsonIn(file);
        return {path + ".bytes", "text", copyOf(textIn(file))}; // it is asked for as "X.json"
    }
    if (extension == ".txt" || extension == ".html" || extension == ".xml" || extension == ".csv" ||
        extension == ".yaml" || extension == ".fnt")
        return {path, "text", copyOf(wordsIn(file))};
    if (extension == ".bytes") return {path, "text", copyOf(textIn(file))};
    throw ContentError(file, "nothing is made of files that end in \"" + extension + "\"");
}

}

base::Bytes soundArchive(const fs::path& folder) {
    const auto [catalogue, waves] = engine::CueSheet::write(cuesIn(folder), true);
    return engine::SoundArchive::write(
        {{folder.stem().string() + ".acb", catalogue}, {folder.stem().string() + ".awb", waves}});
}

void drawAhead(const fs::path& folder, const fs::path& cache) {
    std::vector<fs::path> files = base::filesBelow(folder);
    std::erase_if(files, [](const fs::path& file) { return file.extension() != ".svg"; });
    std::atomic<size_t> next = 0;
    std::vector<std::jthread> threads;
    for (unsigned i = 0; i < std::max(1u, std::thread::hardware_concurrency()); ++i)
        threads.emplace_back([&] {
            for (size_t at; (at = next++) < files.size();) {
                try {
                    drawSvg(files[at], cache);
                } catch (const std::exception&) { // told when its turn comes
                }
            }
        });
}

static std::vector<Asset> makeAll(const fs::path& file, const fs::path& folder, const fs::path& cache) {
    auto [kind, end] = kinds().equal_range(file.extension());
    for (; kind != end; ++kind) {
        std::vector<Asset> made = kind->second(file, folder);
        if (!made.empty()) return made;
    }
    return {make(file, folder, cache)};
}

// All that assets are made of. An archive of sounds is one folder.
static void addSources(const fs::path& folder, std::vector<fs::path>& sources) {
    for (const fs::path& entry : base::entriesIn(folder))
        if (entry.extension() != ".acb" && fs::is_directory(entry))
            addSources(entry, sources);
        else if (entry.filename() != "settings")
            sources.push_back(entry);
}

std::vector<Asset> makeAssets(const fs::path& folder, const fs::path& cache) {
    std::vector<fs::path> files;
    addSources(folder, files);
    std::vector<Asset> assets;
    std::map<fs::path, base::Value> settings;
    for (const fs::path& file : files) {
        fs::path beside = file.parent_path() / "settings";
        auto [own, isNew] = settings.try_emplace(beside);
        if (isNew && fs::exists(beside)) attempt([&] { own->second = settingsIn(beside); });
        const base::Value* found = own->second.isMap() ? own->second.find(file.stem().string()) : nullptr;
        attempt([&] {
            if (fs::is_regular_file(file)) prove(file, textIn(file), cache);
            for (Asset& asset : makeAll(file, folder, cache)) {
                if (file.extension() == ".glb" && asset.kind == "texture")
                    prove(file / fs::path(asset.path).filename(), std::string(base::textOf(asset.bytes)), cache);
                proveDepth(file, asset);
                proveSize(file, asset);
                if (found) asset.settings = *found;
                assets.push_back(std::move(asset));
            }
        });
    }
    return assets;
}

base::Bytes bundleOf(const std::string& name, const std::vector<Asset>& assets) {
    std::vector<engine::BundleFile::Entry> entries;
    for (const Asset& asset : assets) entries.push_back({asset.path, asset.kind, asset.bytes, asset.settings});
    return engine::BundleFile::write(name, entries);
}

}
