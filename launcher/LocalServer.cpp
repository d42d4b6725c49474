#include "launcher/LocalServer.h"
#include <cstdlib>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <sys/file.h>
#include <unistd.h>

namespace {

std::vector<std::string> linesOf(const std::string& file, const std::string& beginning) {
    std::vector<std::string> lines;
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);)
        if (line.compare(0, beginning.size(), beginning) == 0) lines.push_back(line.substr(beginning.size()));
    return lines;
}

}

LocalServer::LocalServer(std::string program, std::string world, std::string folder, bool takesFaults)
    : program_(std::move(program)), world_(std::move(world)), folder_(std::move(folder)), takesFaults_(takesFaults) {}

std::filesystem::path LocalServer::world() {
    return std::filesystem::canonical("/proc/self/exe").parent_path().parent_path() / "world";
}

// A folder whose files are links to those of another one.
static void linkAll(const std::filesystem::path& from, const std::filesystem::path& folder) {
    std::filesystem::create_directory(folder);
    for (const auto& entry : std::filesystem::directory_iterator(from))
        std::filesystem::create_symlink(entry, folder / entry.path().filename());
}

LocalServer LocalServer::beside(const std::map<std::string, std::string>& others) {
    std::string folder = std::filesystem::temp_directory_path() / "corvanthe-server-XXXXXX";
    if (!mkdtemp(folder.data())) throw std::runtime_error("no temporary folder");
    linkAll(world(), folder + "/world");
    LocalServer server(world().parent_path() / "bin/server", folder + "/world", folder);
    server.isTemporary_ = true;
    for (const auto& [name, text] : others) server.replace(name, text);
    server.up();
    return server;
}

void LocalServer::replace(const std::string& name, const std::string& text) {
    const std::filesystem::path file = std::filesystem::path(world_) / name, folder = file.parent_path();
    if (!isTemporary_) throw std::runtime_error(world_ + " belongs to others, too");
    if (std::filesystem::is_symlink(folder)) {
        const std::filesystem::path shared = std::filesystem::read_symlink(folder);
        std::filesystem::remove(folder);
        linkAll(shared, folder);
    }
    std::filesystem::remove(file);
    std::ofstream(file) << text;
}

std::shared_ptr<void> LocalServer::join(const std::string& program, const std::string& world, const std::string& folder,
                                        bool withNewLog) {
    auto locked = [&](const char* name, int how) {
        auto closed = [](int* file) {
            close(*file);
            delete file;
        };
        std::shared_ptr<int> file(new int(open((folder + "/" + name).c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)),
                                  closed);
        return *file >= 0 && flock(*file, how) == 0 ? file : nullptr;
    };
    std::error_code ignored; // a folder that can't be made can't be written into either
    std::filesystem::create_directories(folder, ignored);
    const auto player = locked("players", LOCK_SH); // waits for a server that is just ending
    const auto start = locked("start", LOCK_EX);    // one of us starts it
    if (!player || !start) throw std::runtime_error("can't write into " + folder);
    if (!locked("lock", LOCK_EX | LOCK_NB)) return player;

    if (withNewLog) std::filesystem::rename(folder + "/log", folder + "/log.old", ignored);
    Process server;
    server.start({program, "--folder", folder, "--world", world, "--line", "{line}", "--players"}, folder + "/log");
    std::string answer;
    if (!server.receive(answer, 60) || answer != "ready")
        throw std::runtime_error("the server doesn't start (" + answer + "), see " + folder + "/log");
    server.release();
    return player;
}

LocalServer::~LocalServer() {
    process_.kill();
    std::error_code ignored;
    if (isTemporary_ && !folder_.empty()) std::filesystem::remove_all(folder_, ignored);
}

int LocalServer::port(const std::string& name) const {
    std::ifstream in(folder_ + "/ports");
    int port = 0;
    for (std::string which; in >> which >> port;)
        if (which == name) return port;
    throw std::runtime_error("the server has no port \"" + name + "\"");
}

void LocalServer::up(const std::vector<std::string>& options) {
    std::filesystem::create_directories(folder_);
    std::vector<std::string> arguments{program_, "--folder", folder_, "--world", world_, "--line", "{line}"};
    if (takesFaults_) arguments.push_back("--tests");
    arguments.insert(arguments.end(), options.begin(), options.end());
    process_.start(arguments, folder_ + "/log");
    std::string answer;
    if (!process_.receive(answer, 60) || answer != "ready")
        throw std::runtime_error("the server doesn't start (" + answer + "), see " + folder_ + "/log");
}

void LocalServer::down() { process_.kill(); }

void LocalServer::command(const std::string& words) {
    process_.send(words);
    std::string answer;
    if (!process_.receive(answer, 60) || answer != "ok")
        throw std::runtime_error("the server refuses \"" + words + "\": " + answer);
}

std::vector<std::string> LocalServer::requests() const { return linesOf(folder_ + "/log", "request "); }

std::vector<std::string> LocalServer::errors() const { return linesOf(folder_ + "/log", "error "); }
