#pragma once
#include <atomic>
#include <initializer_list>
#include <string>

namespace Vell::Library {

// The library's own log. The library itself writes nothing: it is for those who use it.
class Logger {
public:
    enum Level : int { VERBOSE, DEBUG, INFO, WARN, ERROR, FATAL };
    using Values = std::initializer_list<std::string>;

    static void Enable() { isOff_g = false; }
    static void Disable() { isOff_g = true; }
    static void SetLevel(Level level) { level_g = level; } // what lies below isn't written
    static void Verbose(Values values) { write(VERBOSE, values); }
    static void Debug(Values values) { write(DEBUG, values); }
    static void Info(Values values) { write(INFO, values); }
    static void Warn(Values values) { write(WARN, values); }
    static void Error(Values values) { write(ERROR, values); }
    static void Fatal(Values values) { write(FATAL, values); }

private:
    static void write(Level level, Values values);
    static inline std::atomic<bool> isOff_g = true;
    static inline std::atomic<int> level_g = VERBOSE;
};

}
