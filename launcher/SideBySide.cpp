#include "launcher/SideBySide.h"
#include "launcher/Cores.h"
#include "launcher/Options.h"
#include "launcher/Process.h"
#include "launcher/Walk.h"
#include <algorithm>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <sstream>
#include <unistd.h>

namespace {

namespace fs = std::filesystem;

using Clock = std::chrono::steady_clock;

// A client alone needs a core, and its server and drawing some more: so there are three places for each four cores. Two
// devices of one walk wait for each other most of the time, and share one. The widest begin first. While those that
// play wait for what only real time shows, others take their turn.
class SideBySide {
public:
    explicit SideBySide(const Options& options)
        : options_(options), logs_(options.played + "/logs." + std::to_string(getpid())) {
        for (const std::string& file : options.walks)
            waiting_.push_back({file, std::min(int(devicesIn(file) + 1) / 2, places_)});
        std::stable_sort(waiting_.begin(), waiting_.end(),
                         [](const One& a, const One& b) { return a.places > b.places; });
        fs::create_directories(logs_);
    }
    ~SideBySide() { fs::remove_all(logs_); }

    bool play() {
        while (!waiting_.empty() || !playing_.empty()) {
            for (size_t i = 0; i < waiting_.size() && free_ > 0;) waiting_[i].places <= free_ ? begin(i) : void(i++);
            if (!waiting_.empty() && !waiting_[0].isLastTry && playing_.size() < size_t(places_) * 3 &&
                cores_.haveRoom())
                begin(0);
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
        int places;
        bool isLastTry = false;
        Process process = {};
        Clock::time_point since = {};
    };

    std::string logOf(const One& one) const {
        std::string name = nameOfWalk(one.file);
        std::replace(name.begin(), name.end(), '/', '.');
        return logs_ / name;
    }

    void begin(size_t index) {
        One& one = playing_.emplace_back(std::move(waiting_[index]));
        waiting_.erase(waiting_.begin() + ptrdiff_t(index));
        free_ -= one.places;
        one.since = Clock::now();
        std::vector<std::string> arguments{fs::canonical("/proc/self/exe"), "--headless"};
        arguments.insert(arguments.end(), {"--bin", options_.bin, "--world", options_.world, "--played",
                                           options_.played, "--walk", one.file});
        if (!options_.picture.empty()) arguments.insert(arguments.end(), {"--picture", options_.picture});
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
            std::cout << "failed " << nameOfWalk(one.file) << ": the walk player has ended with code " << code << "\n";
        std::cout << std::flush;
        failed_ += code != 0;
        took_.emplace_back(std::chrono::duration<double>(Clock::now() - one.since).count(), nameOfWalk(one.file));
    }

    // On a full machine something may come too late, also into a picture. A crash, a hang or a reported error counts at
    // once.
    static bool waitedInVain(const std::string& said) {
        const auto tells = [&](const char* what) { return said.find(what) != said.npos; };
        return said.rfind("failed ", 0) == 0 && !tells(": reported: ") &&
               (tells("\" isn't on the screen") || tells("\" is still there") || tells("there are still ") ||
                tells("\" wasn't heard") || tells(": the server saw ") || tells(": it looks different:") ||
                tells(": the server hasn't seen "));
    }

    void tellSlowest() {
        std::sort(took_.rbegin(), took_.rend());
        std::cout << "The slowest walks:";
        for (size_t i = 0; i < std::min<size_t>(took_.size(), 5); i++)
            std::cout << (i ? ", " : " ") << took_[i].second << " " << std::lround(took_[i].first) << " s";
        std::cout << std::endl;
    }

    const Options& options_;
    const fs::path logs_;
    Cores cores_;
    const int places_ = std::max(1, cores_.count() * 3 / 4);
    int free_ = places_; // less than none while more play than have a place
    std::vector<One> waiting_, playing_, again_;
    std::vector<std::pair<double, std::string>> took_;
    int failed_ = 0;
};

}

bool playSideBySide(const Options& options) { return SideBySide(options).play(); }
