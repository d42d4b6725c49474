#include "base/Crash.h"
#include "base/Deployment.h"
#include "base/File.h"
#include "base/Json.h"
#include "server/AssetFiles.h"
#include "server/Certificates.h"
#include "server/Command.h"
#include "server/Connections.h"
#include "server/Faults.h"
#include "server/GameApi.h"
#include "server/Log.h"
#include "server/Relay.h"
#include "server/Tables.h"
#include "server/rules/Tutorial.h"
#include <atomic>
#include <csignal>
#include <cstring>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <httplib.h>
#include <iostream>
#include <malloc.h>
#include <poll.h>
#include <sys/file.h>
#include <sys/prctl.h>
#include <sys/signalfd.h>
#include <sys/stat.h>
#include <unistd.h>

// server --folder FOLDER --world FOLDER [--line NUMBER] [--tests] [--developers]
//
// FOLDER holds its accounts, certificates and ports, for one server at a time; the world is what the packer has made.
// Over the line, an open file of that number, it says "ready", and with --tests it takes the words of Faults.h and
// Command.h. It ends with that line; with --players when nobody holds the folder's file "players" locked any more. With
// --developers it also takes requests that aren't enciphered, and opens any account by its player's name.
namespace server {
namespace {

constexpr size_t LargestBody = 16 << 20; // unpacked

std::atomic<bool> ending = false;

// The ports of the last time where they are still free, so that a client outlives the server's restart.
class Ports {
public:
    explicit Ports(std::string file) : file_(std::move(file)) {
        std::ifstream in(file_);
        for (std::string name, port; in >> name >> port;) old_[name] = std::stoi(port);
    }

    void bind(httplib::Server& server, const std::string& name) {
        int port = old_[name];
        if (!port || !server.bind_to_port("127.0.0.1", port)) port = 0;
        // A server that starts at the same moment may be given the same one, and listen first.
        for (int i = 0; port <= 0 && i < 10; ++i) {
            server.stop(); // the library's newer versions take no other port after a refused one without it
            port = server.bind_to_any_port("127.0.0.1");
        }
        if (port <= 0) throw std::runtime_error("no free port");
        text_ += name + " " + std::to_string(port) + "\n";
    }

    // What isn't the library's opens its port itself: the old one, if it can.
    void add(const std::string& name, const std::function<int(int)>& open) {
        text_ += name + " " + std::to_string(open(old_[name])) + "\n";
    }

    void save() {
        std::ofstream out(file_ + ".part");
        out << text_;
        out.close();
        if (!out) throw std::runtime_error("can't write " + file_ + ", perhaps since the disk is full");
        std::filesystem::rename(file_ + ".part", file_);
    }

private:
    std::string file_, text_;
    std::map<std::string, int> old_;
};

// Closed again when the process ends, however it does.
bool lock(const std::string& file, int how) {
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle >= 0 && flock(handle, how | LOCK_NB) == 0) return true;
    close(handle);
    return false;
}

// What is left of the request's body would be read as the next request, so the connection ends with this answer.
void refuse(httplib::Response& response, int status) {
    response.status = status;
    response.set_header("Connection", "close");
    response.set_content_provider(1, "text/plain", [](size_t, size_t, httplib::DataSink& sink) {
        sink.write("\n", 1);
        return false; // the library closes what breaks off
    });
}

// The library keeps the body of any method in memory, however large, unless somebody refuses it first.
httplib::Server::HandlerWithResponse only(std::vector<std::string> methods) {
    return [methods = std::move(methods)](const httplib::Request& request, httplib::Response& response) {
        if (std::ranges::count(methods, request.method)) return httplib::Server::HandlerResponse::Unhandled;
        refuse(response, 405);
        return httplib::Server::HandlerResponse::Handled;
    };
}

void prepare(httplib::Server& server) {
    // Every open connection holds a thread until it has been idle for a while.
    server.new_task_queue = [] { return new httplib::ThreadPool(256); };
    server.set_keep_alive_max_count(1'000'000);
    server.set_tcp_nodelay(true);
    // Without SO_REUSEPORT, which the library would set: two servers could share a port, and each other's clients.
    server.set_socket_options([](int socket) {
        int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
}

void giveAnswer(GameApi& api, Faults& faults, const httplib::Request& request, httplib::Response& response,
                const httplib::ContentReader& content) {
    std::string body; // read by ourselves, since the library refuses a form of more than 8 KB
    const bool isWhole = content([&](const char* data, size_t size) {
        if (body.size() + size > LargestBody) return false; // a few zipped bytes can unfold to gigabytes
        body.append(data, size);
        return true;
    });
    if (!isWhole) return refuse(response, 413);
    GameApi::Answer answer = api.answer({request.path.substr(1), request.get_header_value("X-TREVOK-APP-SET-PT"),
                                         request.get_header_value("X-TREVOK-APP-SET-SID"),
                                         request.get_header_value("X-TREVOK-APP-SET-SHEETV"), std::move(body),
                                         request.get_header_value("debug") == "dontEncrypt"});
    response.status = answer.status;
    for (auto& [name, value] : answer.headers) response.set_header(name, value);
    for (int i = 0; answer.silent && !ending && i < 6000; i++)
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
    const char* type = "application/octet-stream";
    if (!faults.take("cut", request.path)) return response.set_content(answer.body, type);
    response.set_content_provider(answer.body.size(), type,
                                  [body = answer.body](size_t at, size_t, httplib::DataSink& sink) {
                                      return at == 0 && sink.write(body.data(), body.size() / 2);
                                  });
}

struct Options {
    std::string folder, world;
    int line = -1;
    bool tests = false, forDevelopers = false, forPlayers = false;
};

// What a test says. Until its line ends, or somebody ends us.
void listen(const Options& options, Accounts& accounts, Faults& faults, int signals) {
    auto say = [&](const std::string& text) { return write(options.line, (text + "\n").c_str(), text.size() + 1); };
    say("ready");
    std::string words;
    pollfd ends[] = {{options.line, POLLIN, 0}, {signals, POLLIN, 0}};
    while (poll(ends, 2, -1) >= 0 && !ends[1].revents) {
        char c;
        if (read(options.line, &c, 1) != 1) return;
        if (c != '\n') {
            words += c;
            continue;
        }
        try {
            if (!options.tests) throw std::runtime_error("it wasn't started for tests");
            if (!Command::carryOut(accounts, words)) faults.set(words);
            say("ok");
        } catch (const std::exception& error) {
            say(error.what());
        }
        words.clear();
    }
}

int run(Options& options) {
    const auto& [folder, world, line, tests, forDevelopers, forPlayers] = options;
    std::filesystem::create_directories(folder);
    std::filesystem::permissions(folder, std::filesystem::perms::owner_all);
    if (!lock(folder + "/lock", LOCK_EX)) throw std::runtime_error("another server runs on " + folder);
    base::tellCrashes(folder + "/crash.txt");
    base::Deployment deployment = base::Deployment::read(world + "/deployment.json");
    Certificates certificates =
        certificatesIn(folder, deployment.hosts(), deployment.root.value_or("root.crt"), deployment.pins.front());

    Faults faults;
    if (!base::readFile(world + "/newcomer.json")) throw std::runtime_error("can't read " + world + "/newcomer.json");
    Accounts accounts(folder + "/accounts");
    Tables::open(world, accounts.firstDay());
    if (forPlayers || line < 0) accounts.beginWithLessons();
    GameApi api(accounts, faults, {deployment.networkHash, deployment.iv128}, world + "/revisions.json", forDevelopers);
    AssetFiles assets(world + "/assets", faults);

    httplib::SSLServer game(certificates.certificate.c_str(), certificates.key.c_str());
    if (!game.is_valid()) throw std::runtime_error("the certificate can't be used");
    prepare(game);
    limitHeads(game, only({"GET", "HEAD", "POST"}));
    game.Post(".*", [&](const httplib::Request& q, httplib::Response& a, const httplib::ContentReader& content) {
        giveAnswer(api, faults, q, a, content);
    });
    game.Get(".*", [&](const httplib::Request& q, httplib::Response& a) { assets.answer(q, a); });

    // No browser trusts our root, so pages come without TLS.
    httplib::Server pages;
    prepare(pages);
    pages.set_pre_routing_handler(only({"GET", "HEAD"}));
    pages.set_mount_point("/", world + "/pages");
    game.set_mount_point("/", world + "/pages");                    // the game reads them, too
    pages.set_file_extension_and_mimetype_mapping("", "text/html"); // of those that the game asks for

    Ports ports(folder + "/ports");
    ports.bind(game, "https");
    ports.bind(pages, "http");
    Relay relay;
    ports.add("relay", [&](int port) { return relay.open(port); });
    ports.save();
    std::thread gameThread([&] { game.listen_after_bind(); });
    std::thread pagesThread([&] { pages.listen_after_bind(); });
    while (!game.is_running() || !pages.is_running()) usleep(1000); // before that they can't be stopped

    sigset_t signals;
    sigemptyset(&signals);
    if (forPlayers) {
        setsid(); // it belongs to the folder, not to the window or the terminal that came first
        prctl(PR_SET_PDEATHSIG, 0);
        write(line, "ready\n", 6);
        close(std::exchange(options.line, -1));
        sigaddset(&signals, SIGTERM);
        for (timespec second{1, 0}; sigtimedwait(&signals, nullptr, &second) < 0;)
            if (lock(folder + "/players", LOCK_EX) || !std::filesystem::exists(folder)) break;
    } else if (line < 0) {
        std::cout << "The server runs. Play on it with ./run --server " << folder << std::endl;
        sigaddset(&signals, SIGINT);
        sigaddset(&signals, SIGTERM);
        int which;
        sigwait(&signals, &which);
    } else {
        sigaddset(&signals, SIGTERM);
        listen(options, accounts, faults, signalfd(-1, &signals, SFD_CLOEXEC));
    }
    ending = true;
    relay.close();
    game.stop();
    pages.stop();
    gameThread.join();
    pagesThread.join();
    return 0;
}

}
}

int main(int argc, char** argv) {
    server::Options options;
    for (int i = 1; i < argc; i++) {
        auto value = [&] { return i + 1 < argc ? argv[++i] : ""; };
        if (!strcmp(argv[i], "--folder"))
            options.folder = value();
        else if (!strcmp(argv[i], "--world"))
            options.world = value();
        else if (!strcmp(argv[i], "--line"))
            options.line = atoi(value());
        else if (!strcmp(argv[i], "--tests"))
            options.tests = true;
        else if (!strcmp(argv[i], "--developers"))
            options.forDevelopers = true;
        else if (!strcmp(argv[i], "--players"))
            options.forPlayers = true;
    }
    if (options.folder.empty() || options.world.empty()) {
        std::cerr << "server --folder FOLDER --world FOLDER\n";
        return 2;
    }
    umask(077);              // accounts and keys belong to their owner
    mallopt(M_ARENA_MAX, 2); // the hundreds of threads would each keep what they once needed
    // Blocked in all threads, so that only the one that waits for them is told.
    sigset_t signals;
    sigemptyset(&signals);
    for (int signal : {SIGPIPE, SIGINT, SIGTERM}) sigaddset(&signals, signal);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
    try {
        return server::run(options);
    } catch (const std::exception& error) {
        server::logError(error.what());
        if (options.line >= 0) // whoever waits for "ready"
            dprintf(options.line, "%s\n", error.what());
        return 1;
    }
}
