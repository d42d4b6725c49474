#include "launcher/Cores.h"
#include <fstream>
#include <numeric>
#include <sstream>
#include <string>
#include <utility>

namespace {

double freeMemory() { // as a part of all
    std::ifstream file("/proc/meminfo");
    double total = 0, available = 0, kilobytes = 0;
    for (std::string name, unit; file >> name >> kilobytes && std::getline(file, unit);) {
        if (name == "MemTotal:") total = kilobytes;
        if (name == "MemAvailable:") available = kilobytes;
    }
    return total > 0 ? available / total : 0;
}

}

Cores::Cores() {
    CPU_ZERO(&own_);
    sched_getaffinity(0, sizeof own_, &own_);
    time_ = time();
}

Cores::Time Cores::time() const {
    Time sum;
    std::ifstream file("/proc/stat");
    for (std::string line; std::getline(file, line) && line.rfind("cpu", 0) == 0;) {
        std::istringstream words(line.substr(3));
        size_t core = 0;
        if (line[3] == ' ' || !(words >> core) || !CPU_ISSET(core, &own_)) continue; // the first line has their sum
        double times[8] = {}; // user, nice, system, idle, waiting for a disk, …
        for (double& time : times) words >> time;
        sum.idle += times[3] + times[4];
        sum.all = std::accumulate(std::begin(times), std::end(times), sum.all);
    }
    return sum;
}

bool Cores::haveRoom() {
    const auto now = std::chrono::steady_clock::now();
    if (now - looked_ < std::chrono::milliseconds(500)) return false;
    looked_ = now;
    const Time before = std::exchange(time_, time());
    return (time_.idle - before.idle) * count() > (time_.all - before.all) * 1.3 && freeMemory() > 1.0 / 3;
}
