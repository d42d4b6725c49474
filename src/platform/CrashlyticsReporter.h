#pragma once
#include <string>

// Sends crash reports. It stays switched off until the platform's back ends are here.
class CrashlyticsReporter {
public:
    static bool IsEnable() { return false; }
    static void ReportException(const std::string& log, const std::string& stack);
};
