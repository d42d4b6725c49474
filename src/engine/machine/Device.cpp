#include "engine/machine/Device.h"
#include "base/Log.h"
#include "engine/files/Files.h"
#include "engine/machine/Http.h"
#include <chrono>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <ifaddrs.h>
#include <net/if.h>
#include <spawn.h>
#include <sys/random.h>
#include <sys/utsname.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

extern char** environ;

namespace engine {
namespace {

std::string firstLine(const std::string& path) {
    std::string text;
    try {
        text = Files::readText(path).value_or("");
    } catch (const Files::Error&) {
    }
    return text.substr(0, text.find_first_of(std::string_view("\n\0", 2))); // the kernel ends some with a zero
}

// After the word and a colon, as files under /proc have it.
std::string valueIn(const std::string& path, std::string_view word) {
    std::string text;
    try {
        text = Files::readText(path).value_or("");
    } catch (const Files::Error&) {
    }
    size_t at = text.find(word);
    if (at == std::string::npos) return "";
    size_t from = text.find_first_not_of(": \t", at + word.size());
    return from == std::string::npos ? "" : text.substr(from, text.find('\n', from) - from);
}

std::string idIn(const std::string& path) {
    std::string id = firstLine(path);
    if (id.size() == 32) return id;
    unsigned char bytes[16];
    if (getentropy(bytes, sizeof bytes) != 0) throw Files::Error("no random bytes for the device's id");
    id.clear();
    for (unsigned char byte : bytes) {
        id += "0123456789abcdef"[byte >> 4];
        id += "0123456789abcdef"[byte & 15];
    }
    Files::write(path, id + "\n");
    return id;
}

// Any network but the machine's own, looked for once a second at most. A server on this machine needs none.
Device::Reachability networkNow() {
    if (Http::Instance().usesLocalServer()) return Device::Reachability::LocalNetwork;
    using Clock = std::chrono::steady_clock;
    static Clock::time_point looked;
    static auto answer = Device::Reachability::None;
    if (looked != Clock::time_point() && Clock::now() - looked < std::chrono::seconds(1)) return answer;
    looked = Clock::now();
    ifaddrs* all = nullptr;
    if (getifaddrs(&all) != 0) return answer = Device::Reachability::LocalNetwork;
    answer = Device::Reachability::None;
    for (ifaddrs* one = all; one; one = one->ifa_next) {
        bool runs = (one->ifa_flags & (IFF_UP | IFF_RUNNING)) == (IFF_UP | IFF_RUNNING);
        int family = one->ifa_addr ? one->ifa_addr->sa_family : 0;
        if (runs && !(one->ifa_flags & IFF_LOOPBACK) && (family == AF_INET || family == AF_INET6)) {
            answer = Device::Reachability::LocalNetwork;
        }
    }
    freeifaddrs(all);
    return answer;
}

int offsetAt(base::DateTime instant) {
    time_t seconds = instant.unixSeconds();
    tm local{};
    return localtime_r(&seconds, &local) ? static_cast<int>(local.tm_gmtoff / 60) : 0;
}

// What the player has chosen for web pages and mails. The rest of an address may be private, so no log has it.
void openOutside(const std::string& address) {
    if (!address.starts_with("http://") && !address.starts_with("https://") && !address.starts_with("mailto:")) return;
    const auto tell = [kind = address.substr(0, address.find(':'))] {
        base::logWarning("no program has opened a link of the kind \"" + kind + "\"");
    };
    std::string program = "xdg-open", argument = address;
    char* words[] = {program.data(), argument.data(), nullptr};
    pid_t child = 0;
    if (posix_spawnp(&child, program.c_str(), nullptr, nullptr, words, environ) != 0) return tell();
    std::thread([child, tell] {
        int status = 0;
        if (waitpid(child, &status, 0) == child && status != 0) tell();
    }).detach();
}

std::string languageNow() {
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(name);
        if (value && *value) {
            std::string language(value, std::strcspn(value, "_.@"));
            return language == "C" || language == "POSIX" ? "en" : language;
        }
    }
    return "en";
}

}

Device::Device() {
#ifdef CORVANTHE_DEVELOPER_PANEL
    appVersion += ".dev";
#endif
    reachability = networkNow;
    now = [] { return base::DateTime::now(); };
    minutesAhead = offsetAt;
    openLink = openOutside;
    // Until a window offers the system's clipboard, the program has one of its own.
    auto copied = std::make_shared<std::string>();
    clipboard = [copied] { return *copied; };
    setClipboard = [copied](const std::string& text) { *copied = text; };
    const std::string power = "/sys/class/power_supply/BAT0/";
    batteryLevel = [power] {
        std::string percent = firstLine(power + "capacity");
        return percent.empty() ? -1.0f : static_cast<float>(std::atoi(percent.c_str())) / 100;
    };
    battery = [power] {
        std::string state = firstLine(power + "status");
        if (state == "Full") return Battery::Full;
        if (state == "Charging") return Battery::Charging;
        return state == "Discharging" ? Battery::Unplugged : Battery::Unknown;
    };

    id = idIn(Files::settingsPath() + "/device");
    language = languageNow();
    char host[256] = {};
    gethostname(host, sizeof host - 1);
    name = host;
    model = firstLine("/sys/devices/virtual/dmi/id/product_name");
    if (model.empty()) model = firstLine("/proc/device-tree/model"); // on ARM
    if (model.empty()) model = "PC";
    utsname system{};
    if (uname(&system) == 0) operatingSystem = std::string(system.sysname) + " " + system.release;
    processor = valueIn("/proc/cpuinfo", "model name");
    memoryMegabytes = static_cast<int>(sysconf(_SC_PHYS_PAGES) / 1024 * (sysconf(_SC_PAGESIZE) / 1024));
    processors = static_cast<int>(sysconf(_SC_NPROCESSORS_ONLN));
}

Device& device() {
    static Device device;
    return device;
}

std::string desktopPictures() {
    const auto setting = [](const char* name) {
        const char* value = std::getenv(name);
        return std::string(value ? value : "");
    };
    const std::string home = setting("HOME"), config = setting("XDG_CONFIG_HOME");
    if (home.empty()) return "";
    const std::string line =
        valueIn((config.empty() ? home + "/.config" : config) + "/user-dirs.dirs", "XDG_PICTURES_DIR=");
    const size_t from = line.find('"') + 1; // "$HOME/Pictures", or from the root on
    std::string folder = line.substr(from, line.find('"', from) - from);
    if (folder.starts_with("$HOME")) folder.replace(0, 5, home);
    return folder.starts_with("/") ? folder : home + "/Pictures";
}

}
