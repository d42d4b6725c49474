#pragma once
#include <string>

namespace Hvc {

// Whether the device's own game services can be used.
struct GooglePlayServiceChecker {
    static int checkDetail(); // 0: they can. Throws where the platform can't tell
    static bool check() { return checkDetail() == 0; }
    static std::string getErrorDetail(int code);
};

}
