#include "tests/tools/LocalServer.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <random>
#include <regex>
#include <set>
#include <sstream>
#include <stdexcept>
#include <sys/stat.h>
#include <thread>
#include <unistd.h>
#include <utility>

// Starts the local server and the client, and plays walks: journeys through the real client, written down in text
// files. Without a walk it lets a person play. Several walks run side by side, each in a walker of its own.
//
// walker --bin FOLDER --world FOLDER [--data FOLDER] [--server FOLDER] [--played FOLDER] [--headless] [--picture FILE]
// [--scene NAME] [--walk FILE]…
namespace {

namespace fs = std::filesystem;

using Clock = std::chrono::steady_clock;

constexpr const char* Ordinals[] = {"second", "third", "fourth", "fifth"}; // devices beside the first one
constexpr double StepTime = 300; // real seconds after which a step hangs; the client itself counts game time

struct Options {
    std::string bin, world, data, server, picture, scene;
    std::string played; // where walks have their data and pictures, unless it is told
    bool headless = false;
    std::vector<std::string> walks;
};

double secondsSince(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

std::string unescaped(std::string text) {
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos;) text.replace(at, 2, "\n");
    return text;
}

std::string lastLines(const std::string& file, size_t count) {
    std::vector<std::string> lines;
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);) lines.push_back(line);
    std::string text;
    for (size_t i = lines.size() > count ? lines.size() - count : 0; i < lines.size(); i++)
        text += "    " + lines[i] + "\n";
    return text;
}

size_t devicesIn(const std::string& file) {
    std::ifstream in(file);
    size_t last = 0;
    for (std::string line; std::getline(in, line);)
        for (size_t i = last; i < std::size(Ordinals); i++)
            if (line.rfind(std::string(Ordinals[i]) + " ", 0) == 0) last = i + 1;
    return last + 1;
}

// One walk with a client and a server of its own.
class Walk {
public:
    Walk(const Options& options, const std::string& data)
        : options_(options),
          data_(data),
          server_(options.bin + "/server", options.world, options.server.empty() ? data + "/server" : options.server) {
        for (size_t i = 0; i < others_.size(); ++i) others_[i].data = data + "/" + Ordinals[i];
    }

    void play(const std::string& file) {
        readSteps(file);
        devices_ = devicesIn(file);
        fs::create_directories(data_);
        if (options_.server.empty()) {
            server_.up();
            // The header's radio has another line every five minutes, which could hold the words that a walk looks for.
            server_.command("with {\"operational_message\": \"屋上ラジオ：きょうは南の風。\"} 1000000 times on "
                            "maintenance_status");
        } else { // others may play there, too
            joined_ = LocalServer::join(options_.bin + "/server", options_.world, options_.server);
        }
        startClient();
        for (const Step& step : steps_) {
            line_ = step.line;
            take(step.text);
        }
        line_ = 0;
        if (client_.running()) endClient();
        for (size_t i = 0; i < others_.size(); ++i)
            if (others_[i].client.running()) take(Ordinals[i] + std::string(" quit"));
        for (const std::string& error : server_.errors()) report("server: " + error);
        for (const Expected& e : expected_)
            if (!e.seen) throw std::runtime_error("\"" + e.text + "\" was never reported");
    }

    ~Walk() { awaitPictures(); } // also of a walk that has failed

    int line() const { return line_; }

private:
    struct Step {
        int line;
        std::string text;
    };
    struct Expected {
        std::string text;
        bool seen = false;
    };

    void readSteps(const std::string& file) {
        std::ifstream in(file);
        if (!in) throw std::runtime_error("can't read it");
        int number = 0;
        for (std::string line; std::getline(in, line);) {
            number++;
            size_t begin = line.find_first_not_of(" \t");
            if (begin == std::string::npos || line[begin] == '#') continue;
            line.erase(0, begin);
            if (line.rfind("scene ", 0) == 0)
                scene_ = line.substr(6);
            else if (line.rfind("expect error ", 0) == 0)
                expected_.push_back({quoted(line.substr(13))});
            else
                steps_.push_back({number, line});
        }
    }

    static std::string quoted(const std::string& text) {
        size_t end = text.rfind('"');
        return text.size() > 1 && text[0] == '"' && end > 0 ? text.substr(1, end - 1) : text;
    }

    void take(const std::string& step) {
        // Another device on the same server: "second start", "third tap …".
        for (size_t i = 0; i < others_.size(); ++i)
            if (const std::string ordinal = std::string(Ordinals[i]) + " "; step.rfind(ordinal, 0) == 0)
                return as(i + 1, [&] { take(step.substr(ordinal.size())); });
        if (step.rfind("all ", 0) == 0) return takeTogether(step.substr(4));
        if (step.rfind("kills ", 0) == 0)
            killOften(step.substr(6));
        else if (step == "kill") {
            awaitPictures();
            client_.kill();
        } else if (step.rfind("picture ", 0) == 0)
            takePicture(step);
        else if (step == "quit")
            endClient();
        else if (step.rfind("ends ", 0) == 0)
            endBy(step.substr(5));
        else if (step == "start")
            startClient();
        else if (step.rfind("forget ", 0) == 0) // a file in the data folder
            fs::remove(data_ + "/" + step.substr(7));
        else if (step.rfind("edit ", 0) == 0)
            edit(step.substr(5));
        else if (step == "server down")
            server_.down();
        else if (step == "server up")
            server_.up();
        else if (step.rfind("server saw in order ", 0) == 0)
            findRequests(step.substr(20));
        else if (step.rfind("server saw ", 0) == 0)
            countRequests(step.substr(11));
        else if (step.rfind("server sent under ", 0) == 0)
            weighDownloads(std::stod(step.substr(18)));
        else if (step.rfind("server ", 0) == 0)
            server_.command(step.substr(7));
        else
            ask(step);
    }

    void takePicture(const std::string& step) {
        const std::string file = data_ + "/" + step.substr(8);
        fs::remove(file);
        ask(step);
        pictures_.push_back(file);
    }

    // The client goes on while it writes them, and each is there once it is whole.
    void awaitPictures() {
        const Clock::time_point start = Clock::now();
        for (const std::string& file : std::exchange(pictures_, {}))
            while (!fs::exists(file) && secondsSince(start) < 5 && client_.waitFor(0.01)) continue;
    }

    // What `act` does to the client is done to that one; 0 is the first.
    template <class F>
    void as(size_t device, F&& act) {
        const auto change = [&] {
            if (device == 0) return;
            std::swap(client_, others_[device - 1].client);
            std::swap(data_, others_[device - 1].data);
        };
        change();
        act();
        change();
    }

    // "start": all devices of the walk that don't run. Else all that do; none waits for another one.
    void takeTogether(const std::string& step) {
        std::vector<size_t> asked;
        for (size_t i = 0; i < devices_; ++i)
            as(i, [&] {
                if (client_.running() == (step == "start")) return;
                if (step == "start") return startClient();
                client_.send(step);
                asked.push_back(i);
            });
        for (size_t i : asked) as(i, [&] { hear(); });
    }

    // "FILE PATTERN => TEXT": changes the first place in a file of the data folder that the regular expression fits.
    void edit(const std::string& words) {
        const size_t space = words.find(' '), arrow = words.find(" => ");
        if (arrow == std::string::npos) throw std::runtime_error("what becomes of it?");
        const std::string file = data_ + "/" + words.substr(0, space);
        std::ostringstream content;
        content << std::ifstream(file, std::ios::binary).rdbuf();
        const std::regex pattern(words.substr(space + 1, arrow - space - 1));
        if (!std::regex_search(content.str(), pattern)) throw std::runtime_error("there is no such text in " + file);
        std::ofstream(file, std::ios::binary) << std::regex_replace(content.str(), pattern, words.substr(arrow + 4),
                                                                    std::regex_constants::format_first_only);
    }

    // "20 until Game tap Yes": one device takes this step in peace. Others are killed that often in all, at any moment
    // that the first one needed for it; whenever one gets there, the next begins. Each has one account in the end.
    void killOften(const std::string& countAndStep) {
        size_t space = countAndStep.find(' ');
        const std::string step = countAndStep.substr(space + 1), first = data_;
        unsigned seed = std::random_device()();
        std::cout << "the moments of the kills come from " << seed << std::endl;
        std::mt19937 random(seed);
        int devices = 0;
        auto nextDevice = [&] {
            server_.command("accounts " + std::to_string(devices));
            client_.kill();
            data_ = first + "/device" + std::to_string(++devices);
        };
        const Clock::time_point start = Clock::now();
        nextDevice();
        startClient();
        ask(step);
        const double whole = secondsSince(start);
        nextDevice();
        for (int left = std::stoi(countAndStep); left > 0;) {
            if (!client_.running()) startClient();
            client_.send(step);
            std::string answer;
            if (client_.receive(answer, std::uniform_real_distribution(0.0, whole)(random))) {
                if (answer != "ok") throw std::runtime_error(unescaped(answer));
                nextDevice();
            } else {
                client_.kill();
                left--;
            }
        }
        startClient();
        ask(step);
        server_.command("accounts " + std::to_string(devices));
    }

    // "3 times PATH": that many requests have come whose line contains this, since the client was last started.
    void countRequests(const std::string& countAndPath) {
        const std::string word = " times ";
        size_t space = countAndPath.find(word);
        if (space == std::string::npos) throw std::runtime_error("how many times?");
        const std::string path = countAndPath.substr(space + word.size());
        const int wanted = std::stoi(countAndPath);
        std::string found;
        int count = 0;
        for (const Clock::time_point start = Clock::now();;) { // the last one may be on its way
            const std::vector<std::string> requests = server_.requests();
            found.clear();
            count = 0;
            for (size_t i = std::min(requestsBefore_, requests.size()); i < requests.size(); i++)
                if (requests[i].find(path) != std::string::npos) {
                    found += "\n    " + requests[i];
                    count++;
                }
            if (count >= wanted || secondsSince(start) > 5) break;
            usleep(50'000);
        }
        if (count != wanted)
            throw std::runtime_error((count > wanted ? "too often: " : "the server saw ") + path + " " +
                                     std::to_string(count) + " times:" + found);
    }

    // All files that have been fetched since the client was last started are smaller than so many megabytes.
    void weighDownloads(double most) {
        const std::vector<std::string> requests = server_.requests();
        std::vector<std::pair<double, std::string>> files;
        double all = 0;
        for (size_t i = std::min(requestsBefore_, requests.size()); i < requests.size(); i++) {
            if (requests[i].rfind("GET ", 0) != 0) continue;
            const std::string path = requests[i].substr(4, requests[i].find_first_of(" ?", 4) - 4);
            std::error_code gone;
            const auto size = fs::file_size(options_.world + "/assets" + path, gone);
            if (!gone) all += files.emplace_back(double(size) / 1e6, path).first;
        }
        if (all > 0 && all < most) return;
        std::sort(files.rbegin(), files.rend());
        std::string largest;
        for (size_t i = 0; i < std::min<size_t>(files.size(), 20); i++)
            largest += "\n    " + std::to_string(files[i].first) + " " + files[i].second;
        throw std::runtime_error("the server sent " + std::to_string(all) + " MB:" + largest);
    }

    // "A B C": such requests have come since the client was last started, one after the other, whatever else there was.
    void findRequests(const std::string& parts) {
        std::istringstream wanted(parts);
        const std::vector<std::string> requests = server_.requests();
        size_t at = requestsBefore_;
        for (std::string part; wanted >> part; at++) {
            while (at < requests.size() && requests[at].find(part) == std::string::npos) at++;
            if (at >= requests.size()) throw std::runtime_error("the server hasn't seen " + part + " in its turn");
        }
    }

    void startClient() {
        fs::create_directories(data_);
        requestsBefore_ = server_.requests().size();
        std::vector<std::string> arguments{
            options_.bin + "/client", "--world", options_.world, "--data", data_, "--server",
            server_.folder(),         "--walk",  "{line}"};
        if (options_.headless) arguments.push_back("--headless");
        if (!options_.picture.empty()) arguments.insert(arguments.end(), {"--picture", options_.picture});
        if (!scene_.empty()) arguments.insert(arguments.end(), {"--scene", scene_});
        client_.start(arguments, data_ + "/client.log");
        if (const char* screen = std::getenv("WALK_SCREEN")) ask(std::string("resize ") + screen);
    }

    void endClient() {
        ask("quit");
        int code = client_.wait();
        if (code != 0) crashed(code);
    }

    void endBy(const std::string& step) { // something that the player does
        awaitPictures();
        client_.send(step);
        std::string answer;
        while (client_.receive(answer, StepTime))
            if (answer != "ok") throw std::runtime_error(unescaped(answer));
        if (answer.rfind("it has ended", 0) != 0) throw std::runtime_error("the game goes on");
        if (const int code = client_.wait()) crashed(code);
    }

    void ask(const std::string& step) {
        if (!client_.running()) throw std::runtime_error("the client isn't running: write \"start\" first");
        client_.send(step);
        hear();
    }

    // The client answers "ok" or "failed …"; before that it may report errors.
    void hear() {
        for (std::string answer;;) {
            if (!client_.receive(answer, StepTime)) {
                if (answer.rfind("it has ended", 0) == 0) crashed(client_.wait());
                throw std::runtime_error("the client hangs: " + answer);
            }
            if (answer == "ok") return;
            if (answer.rfind("error ", 0) == 0)
                report(unescaped(answer.substr(6)));
            else
                throw std::runtime_error(unescaped(answer));
        }
    }

    void report(const std::string& error) {
        bool known = false;
        for (Expected& e : expected_)
            if (error.find(e.text) != std::string::npos) known = e.seen = true;
        if (!known) throw std::runtime_error("reported: " + error);
    }

    [[noreturn]] void crashed(int code) {
        throw std::runtime_error("the client has ended with code " + std::to_string(code) + "\n" +
                                 lastLines(data_ + "/client.log", 60));
    }

    const Options& options_;
    struct Device {
        Process client;
        std::string data;
    };
    std::string data_;
    std::array<Device, std::size(Ordinals)> others_;
    LocalServer server_;
    std::shared_ptr<void> joined_; // in its place
    Process client_;
    std::string scene_;
    std::vector<Step> steps_;
    std::vector<Expected> expected_;
    std::vector<std::string> pictures_; // that were asked for
    int line_ = 0;
    size_t devices_ = 1;
    size_t requestsBefore_ = 0; // of the present client's start
};

// "shop/buy" for tests/walks/shop/buy.walk.
std::string nameOf(const std::string& file) {
    const fs::path path = fs::absolute(file).replace_extension();
    const std::string below = path.string();
    const size_t walks = below.rfind("/walks/");
    return walks == below.npos ? path.filename().string() : below.substr(walks + 7);
}

bool playWalk(const Options& options, const std::string& file) {
    std::string name = nameOf(file);
    std::string data = options.data;
    if (data.empty()) { // a fresh device each time
        data = options.played + "/" + name;
        fs::remove_all(data);
    }
    fs::create_directories(data);
    data = fs::canonical(data);
    const Clock::time_point start = Clock::now();
    Walk walk(options, data);
    try {
        walk.play(file);
    } catch (const std::exception& error) {
        std::cout << "failed " << name << (walk.line() ? ":" + std::to_string(walk.line()) : "") << ": " << error.what()
                  << std::endl;
        return false;
    }
    std::cout << "ok " << name << " (" << std::lround(secondsSince(start)) << " s)" << std::endl;
    return true;
}

// --- several walks

// A client alone needs a core, and its server and drawing some more: so there are three places for each four cores. Two
// devices of one walk wait for each other most of the time, and share one. The widest begin first.
class SideBySide {
public:
    SideBySide(const Options& options, const std::vector<std::string>& arguments)
        : arguments_(arguments), logs_(options.played + "/logs." + std::to_string(getpid())) {
        for (const std::string& file : options.walks)
            waiting_.push_back({file, std::min((devicesIn(file) + 1) / 2, places_)});
        std::stable_sort(waiting_.begin(), waiting_.end(),
                         [](const One& a, const One& b) { return a.places > b.places; });
        fs::create_directories(logs_);
    }
    ~SideBySide() { fs::remove_all(logs_); }

    bool play() {
        while (!waiting_.empty() || !playing_.empty()) {
            for (size_t i = 0; i < waiting_.size() && free_ > 0;) waiting_[i].places <= free_ ? begin(i) : void(i++);
            usleep(50'000);
            for (size_t i = 0; i < playing_.size();) playing_[i].process.waitFor(0.001) ? void(i++) : end(i);
            if (waiting_.empty() && playing_.empty()) std::swap(waiting_, again_);
        }
        tellSlowest();
        return failed_ == 0;
    }

private:
    struct One {
        std::string file;
        size_t places;
        bool isLastTry = false;
        Process process = {};
        Clock::time_point since = {};
    };

    std::string logOf(const One& one) const {
        std::string name = nameOf(one.file);
        std::replace(name.begin(), name.end(), '/', '.');
        return logs_ / name;
    }

    void begin(size_t index) {
        One& one = playing_.emplace_back(std::move(waiting_[index]));
        waiting_.erase(waiting_.begin() + ptrdiff_t(index));
        free_ -= one.places;
        one.since = Clock::now();
        std::vector<std::string> arguments = arguments_;
        arguments.insert(arguments.end(), {"--walk", one.file});
        one.process.start(arguments, logOf(one));
    }

    void end(size_t index) {
        One one = std::move(playing_[index]);
        playing_.erase(playing_.begin() + ptrdiff_t(index));
        free_ += one.places;
        const int code = one.process.wait();
        std::ostringstream said;
        said << std::ifstream(logOf(one)).rdbuf();
        if (code != 0 && !one.isLastTry && waitedInVain(said.str())) {
            std::cout << "once more, with nothing beside it, since it " << said.str() << std::flush;
            fs::remove(logOf(one));
            again_.push_back({one.file, places_, true});
            return;
        }
        std::cout << said.str();
        if (code != 0 && ("\n" + said.str()).find("\nfailed ") == std::string::npos)
            std::cout << "failed " << nameOf(one.file) << ": the walk player has ended with code " << code << "\n";
        std::cout << std::flush;
        failed_ += code != 0;
        took_.emplace_back(secondsSince(one.since), nameOf(one.file));
    }

    // On a full machine something may come too late. A crash, a hang or a reported error counts at once.
    static bool waitedInVain(const std::string& said) {
        const auto tells = [&](const char* what) { return said.find(what) != said.npos; };
        return said.rfind("failed ", 0) == 0 && !tells(": reported: ") &&
               (tells("\" isn't on the screen") || tells("\" is still there") || tells("there are still ") ||
                tells("\" wasn't heard") || tells(": the server saw ") || tells(": the server hasn't seen "));
    }

    void tellSlowest() {
        std::sort(took_.rbegin(), took_.rend());
        std::cout << "The slowest walks:";
        for (size_t i = 0; i < std::min<size_t>(took_.size(), 5); i++)
            std::cout << (i ? ", " : " ") << took_[i].second << " " << std::lround(took_[i].first) << " s";
        std::cout << std::endl;
    }

    const std::vector<std::string> arguments_;
    const fs::path logs_;
    const size_t places_ = std::max(1u, std::thread::hardware_concurrency() * 3 / 4);
    size_t free_ = places_;
    std::vector<One> waiting_, playing_, again_;
    std::vector<std::pair<double, std::string>> took_;
    int failed_ = 0;
};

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

int letPlay(const Options& options) {
    std::string data = options.data.empty() ? "data" : options.data;
    if (std::error_code error; fs::create_directories(data, error), error)
        throw std::runtime_error("can't write into " + data + ": " + error.message());
    data = fs::canonical(data);
    const std::string folder = options.server.empty() ? data + "/server" : options.server;
    auto server = LocalServer::join(options.bin + "/server", options.world, folder);
    ServerErrors errors(folder + "/log");
    std::vector<std::string> arguments{
        options.bin + "/client", "--world", options.world, "--data", data, "--server", folder};
    if (options.headless) arguments.push_back("--headless");
    if (!options.picture.empty()) arguments.insert(arguments.end(), {"--picture", options.picture});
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
        try {
            server = LocalServer::join(options.bin + "/server", options.world, folder);
        } catch (const std::exception& error) {
            std::cerr << error.what() << std::endl;
            tenths = 100;
        }
    }
    client.terminate();
    return client.wait();
}

}

int main(int argc, char** argv) {
    umask(077); // what a player has belongs to her alone
    Options options;
    bool isScene = false;
    std::vector<std::string> common{fs::canonical("/proc/self/exe")}; // all arguments but the walks
    for (int i = 1; i < argc; i++) {
        std::string name = argv[i];
        const int first = i;
        auto value = [&]() -> std::string {
            if (i + 1 >= argc) throw std::runtime_error(name + " needs a value");
            return argv[++i];
        };
        try {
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
            if (name != "--walk") common.insert(common.end(), argv + first, argv + i + 1);
        } catch (const std::exception& error) {
            std::cerr << error.what() << "\n";
            return 2;
        }
    }
    try {
        if (isScene) checkScene(options);
        if (options.walks.empty()) return letPlay(options);
        if (options.played.empty() && options.data.empty())
            common.insert(common.end(), {"--played", options.played = folderOfWalks(options.bin)});
        // A person who watches, or data that all of them play with, takes one after the other.
        if (options.walks.size() > 1 && options.headless && options.data.empty() && options.server.empty())
            return SideBySide(options, common).play() ? 0 : 1;
        bool good = true;
        for (const std::string& walk : options.walks) good = playWalk(options, walk) && good;
        return good ? 0 : 1;
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
}
