#include "launcher/Game.h"
#include "launcher/LocalServer.h"
#include "launcher/Options.h"
#include <csignal>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <set>
#include <utility>

namespace fs = std::filesystem;

namespace {

volatile std::sig_atomic_t isAskedToEnd = 0;

// What the server couldn't do, such as a part of home whose table has a mistake: its author reads it here, each once.
class ServerErrors {
public:
    explicit ServerErrors(const std::string& log) : in_(log, std::ios::ate) {}
    void print() {
        in_.clear(); // it has grown
        for (std::string part; std::getline(in_, part);) {
            line_ += part;
            if (in_.eof()) return; // the rest is still to come
            if (line_.starts_with("error ") && told_.insert(line_).second)
                std::cerr << "server: " << line_ << std::endl;
            line_.clear();
        }
    }

private:
    std::ifstream in_;
    std::string line_;
    std::set<std::string> told_;
};

// A program that crashes writes into this file where it was.
class Crashes {
public:
    Crashes(std::string who, std::string file) : who_(std::move(who)), file_(std::move(file)), last_(time()) {}
    void print() {
        if (const fs::file_time_type now = time(); std::exchange(last_, now) != now)
            std::cerr << who_ << " has crashed; " << file_ << " tells where." << std::endl;
    }

private:
    fs::file_time_type time() const {
        std::error_code isMissing;
        return fs::last_write_time(file_, isMissing);
    }

    std::string who_, file_;
    fs::file_time_type last_;
};

}

int letPlay(const Options& options) {
    std::string data = options.data.empty() ? "data" : options.data;
    if (std::error_code error; fs::create_directories(data, error), error)
        throw std::runtime_error("can't write into " + data + ": " + error.message());
    data = fs::canonical(data);
    const std::string folder = options.server.empty() ? data + "/server" : options.server;
    auto server = LocalServer::join(options.bin + "/server", options.world, folder, true);
    ServerErrors errors(folder + "/log");
    Crashes ofGame("The game", data + "/crash.txt"), ofServer("The server", folder + "/crash.txt");
    std::vector<std::string> arguments = options.clientWith(data, folder);
    if (!options.scene.empty()) arguments.insert(arguments.end(), {"--scene", options.scene});
    // What ends us from outside ends the client first; a handler, since a started program would go on ignoring it.
    for (int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { isAskedToEnd = 1; });
    Process client;
    client.start(arguments, "");
    // Somebody may end the server, such as the system when memory is short: the next one goes on with its data.
    for (int tenths = 10; client.waitFor(0.1) && !isAskedToEnd;) {
        errors.print();
        if (--tenths > 0) continue;
        tenths = 10;
        ofServer.print();
        try {
            server = LocalServer::join(options.bin + "/server", options.world, folder);
        } catch (const std::exception& error) {
            std::cerr << error.what() << std::endl;
            tenths = 100;
        }
    }
    client.terminate();
    const int code = client.wait();
    ofGame.print();
    return code;
}
