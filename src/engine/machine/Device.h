#pragma once
#include "base/DateTime.h"
#include <functional>
#include <string>

// What the game asks of the machine that it runs on. Everything can be set: the window writes its size here, and tests
// make the device that they need.
namespace engine {

struct Device {
    enum class Reachability { None, Mobile, LocalNetwork };
    enum class Battery { Unknown, Unplugged, Charging, Full };
    struct Area {
        int x = 0, y = 0, width = 0, height = 0; // from the bottom left
    };

    Device(); // as this machine is

    std::function<Reachability()> reachability;
    std::function<base::DateTime()> now;                     // UTC
    std::function<int(base::DateTime instant)> minutesAhead; // of UTC, by the clock on the wall at that instant
    std::function<void(const std::string& address)> openLink;
    std::function<std::string()> clipboard;
    std::function<void(const std::string& text)> setClipboard;
    std::function<float()> batteryLevel; // 0 to 1; -1 = there is none
    std::function<Battery()> battery;

    base::DateTime localNow() const {
        base::DateTime utc = now();
        return utc.at(minutesAhead(utc));
    }

    std::string id;       // the same at each start with one data folder, and no other device's
    std::string language; // "ja", "en", …
    std::string name;     // what its owner calls it
    std::string model;
    std::string pictures; // the folder where its owner looks for them; none: they stay with the game's data
    std::string operatingSystem;
    std::string processor;
    std::string graphics;
    std::string appVersion = "1.0.0";
    int memoryMegabytes = 0;
    int graphicsMegabytes = 0;
    int processors = 1;
    float refreshRate = 60;
    int width = 720, height = 1280; // of its own screen, however coarse that is drawn: `Screen::setDeviceSize`
    Area safeArea{0, 0, 720, 1280};
    float dpi = 320;
    int sleepTimeout = 0; // seconds; -1 = the screen stays on
    bool onScreenKeyboard = false;
};

Device& device();

// The desktop's own folder for pictures, which may have any name. None where nobody is at home.
std::string desktopPictures();

}
