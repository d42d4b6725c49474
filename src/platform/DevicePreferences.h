#pragma once
#include <string>

// "cfg.dat": a few texts and numbers, enciphered for this device and written at once. Whenever the program is killed,
// the next start reads the old content or the new one. No operation throws; what goes wrong is logged.
namespace Hvc {

class DevicePreferences {
public:
    static bool saveString(const std::string& key, const std::string& value); // false: it couldn't be written
    static std::string loadString(const std::string& key);                    // "" where there is none
    static bool saveInteger(const std::string& key, int value);
    static int loadInteger(const std::string& key); // 0
    static void clearAllPrefs();                    // the files; what is in memory stays
    static bool IsError();                          // the last write or deletion has failed

    static void forget(); // for tests: the next operation reads the file again
};

}
