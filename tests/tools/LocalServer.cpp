#include "tests/tools/LocalServer.h"
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace {

std::vector<std::string> linesOf(const std::string& file, const std::string& beginning) {
    std::vector<std::string> lines;
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);)
        if (line.compare(0, beginning.size(), beginning) == 0)
            lines.push_back(line.substr(beginning.size()));
    return lines;
}

}

LocalServer::LocalServer(std::string program, std::string world, std::string folder)
    : program_(std::move(program)), world_(std::move(world)), folder_(std::move(folder)) {}

void LocalServer::up() {
    std::filesystem::create_directories(folder_);
    process_.start({program_, "--folder", folder_, "--world", world_, "--line", "{line}"}, folder_ + "/log");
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
