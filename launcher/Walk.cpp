#include "launcher/Walk.h"
#include "launcher/LocalServer.h"
#include "launcher/Options.h"
#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <map>
#include <random>
#include <regex>
#include <sstream>
#include <stdexcept>
#include <unistd.h>
#include <utility>

namespace {

namespace fs = std::filesystem;

using Clock = std::chrono::steady_clock;

constexpr const char* Ordinals[] = {"second", "third", "fourth", "fifth"}; // devices beside the first one

// Real seconds after which a step hangs. The client itself counts game time, which ends each "until", but a fight can
// last long on a busy machine.
double timeFor(const std::string& step) { return step.starts_with("until ") ? 900 : 300; }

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

// What a walk has in a folder with its name. Walks of tests/walks/NAME/ have theirs in there, too, and may play.
std::vector<fs::path> ownIn(const fs::path& folder, const std::string& file) {
    std::vector<fs::path> own;
    std::error_code isMissing;
    for (const fs::path& entry : fs::directory_iterator(folder, isMissing)) {
        const fs::path other = copiesOf(file) / entry.filename();
        if (!fs::exists(other.string() + ".walk") && !fs::is_directory(other)) own.push_back(entry);
    }
    return own;
}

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
        copies_ = copiesOf(file);
        changed_ = fs::absolute(options_.changed()) / nameOfWalk(file);
        for (const fs::path& old : ownIn(changed_, file)) fs::remove_all(old);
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
        for (const auto& [log, before] : logs_) lookForDrawingErrors(log, before);
        for (const Expected& e : expected_)
            if (!e.seen) throw std::runtime_error("\"" + e.text + "\" was never reported");
        if (!different_.empty()) throw std::runtime_error("it looks different:" + std::exchange(different_, ""));
    }

    ~Walk() { awaitPictures(); } // also of a walk that has failed

    int line() const { return line_; }
    const std::string& different() const { return different_; } // pictures, where it has failed for another reason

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
            takePicture(step.substr(8));
        else if (step.rfind("compare ", 0) == 0)
            compare(step.substr(8));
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

    void takePicture(const std::string& name) {
        const std::string file = data_ + "/" + name;
        fs::remove(file);
        ask("picture " + name);
        pictures_.push_back(file);
    }

    // A picture that looks like its copy beside the walk. Only without a window each frame takes as long as the other.
    void compare(const std::string& name) {
        const fs::path both = fs::path(data_) / ("compared-" + name);
        fs::remove(both); // of an earlier walk with this data
        if (!options_.headless || std::getenv("WALK_SCREEN")) return takePicture(name);
        ask("compare " + name + " \"" + (copies_ / name).string() + "\" \"" + (changed_ / name).string() + "\"");
        takePicture(name); // then: it waits until all is there
        if (difference_.empty()) return;
        const fs::path shown = fs::exists(both) ? both : data_ / fs::path(name); // a new one has nothing beside it
        different_ += "\n    " + fs::proximate(shown).string() + ": " + std::exchange(difference_, "") + " (line " +
                      std::to_string(line_) + ")";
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
        for (size_t i : asked) as(i, [&] { hear(timeFor(step)); });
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
        std::vector<std::string> arguments = options_.clientWith(data_, server_.folder());
        arguments.insert(arguments.end(), {"--walk", "{line}"});
        if (!scene_.empty()) arguments.insert(arguments.end(), {"--scene", scene_});
        const std::string log = data_ + "/client.log";
        logs_.emplace(log, fs::exists(log) ? fs::file_size(log) : 0); // of the first start
        client_.start(arguments, log);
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
        while (client_.receive(answer, timeFor(step)))
            if (answer != "ok") throw std::runtime_error(unescaped(answer));
        if (answer.rfind("it has ended", 0) != 0) throw std::runtime_error("the game goes on");
        if (const int code = client_.wait()) crashed(code);
    }

    void ask(const std::string& step) {
        if (!client_.running()) throw std::runtime_error("the client isn't running: write \"start\" first");
        client_.send(step);
        hear(timeFor(step));
    }

    // The client answers "ok" or "failed …"; before that it may report errors.
    void hear(double seconds) {
        for (std::string answer;;) {
            if (!client_.receive(answer, seconds)) {
                if (answer.rfind("it has ended", 0) == 0) crashed(client_.wait());
                throw std::runtime_error("the client hangs: " + answer);
            }
            if (answer == "ok") return;
            if (answer.rfind("error ", 0) == 0)
                report(unescaped(answer.substr(6)));
            else if (answer.rfind("different ", 0) == 0)
                difference_ = answer.substr(10);
            else
                throw std::runtime_error(unescaped(answer));
        }
    }

    // Of OpenGL, which only the driver tells.
    void lookForDrawingErrors(const std::string& log, std::streamoff before) {
        std::ifstream in(log);
        in.seekg(before);
        for (std::string line; std::getline(in, line);)
            if (line.find("Mesa: User error") != line.npos) report(line);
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
    std::vector<std::string> pictures_;          // that were asked for
    std::map<std::string, std::streamoff> logs_; // of all clients, and how long each was before
    fs::path copies_, changed_;                  // of pictures: as they were, and as they are where that differs
    std::string difference_, different_;         // of the last one; what is told of all
    int line_ = 0;
    size_t devices_ = 1;
    size_t requestsBefore_ = 0; // of the present client's start
};

}

size_t devicesIn(const std::string& file) {
    std::ifstream in(file);
    size_t last = 0;
    for (std::string line; std::getline(in, line);)
        for (size_t i = last; i < std::size(Ordinals); i++)
            if (line.rfind(std::string(Ordinals[i]) + " ", 0) == 0) last = i + 1;
    return last + 1;
}

std::string nameOfWalk(const std::string& file) {
    const fs::path path = fs::absolute(file).replace_extension();
    const std::string below = path.string();
    const size_t walks = below.rfind("/walks/");
    return walks == below.npos ? path.filename().string() : below.substr(walks + 7);
}

fs::path copiesOf(const std::string& file) { return fs::absolute(file).replace_extension(); }

bool playWalk(const Options& options, const std::string& file) {
    std::string name = nameOfWalk(file);
    std::string data = options.data;
    if (data.empty()) { // a fresh device each time
        data = options.played + "/" + name;
        for (const fs::path& old : ownIn(data, file)) fs::remove_all(old);
    }
    fs::create_directories(data);
    data = fs::canonical(data);
    setenv("MESA_DEBUG", "1", 0); // or its errors are never told
    setenv("TZ", "UTC", 1);       // the header has a clock
    const Clock::time_point start = Clock::now();
    Walk walk(options, data);
    try {
        walk.play(file);
    } catch (const std::exception& error) {
        std::cout << "failed " << name << (walk.line() ? ":" + std::to_string(walk.line()) : "") << ": "
                  << error.what();
        if (!walk.different().empty()) std::cout << "\nBefore that, it looked different:" << walk.different();
        std::cout << std::endl;
        return false;
    }
    if (options.data.empty()) { // what its devices have downloaded; who has failed keeps all
        fs::remove_all(data + "/persistent");
        for (const fs::path& device : ownIn(data, file))
            if (fs::is_directory(device)) fs::remove_all(device / "persistent");
    }
    std::cout << "ok " << name << " (" << std::lround(secondsSince(start)) << " s)" << std::endl;
    return true;
}
