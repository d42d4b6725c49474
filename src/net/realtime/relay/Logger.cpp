/*
 * Joins a level and its values to one line and picks the output by severity; `ERROR` and `FATAL`
 * share one.
 */
#include "net/realtime/relay/Logger.h"
#include "base/Log.h"

namespace Vell::Library {

void Logger::write(Level level, Values values) {
    if (isOff_g || level < level_g) return;
    // Indexed by `Level`, so it has to keep that enum's order.
    static constexpr const char* names[] = {"VERBOSE", "DEBUG", "INFO", "WARN", "ERROR", "FATAL"};
    std::string line = std::string("[") + names[level] + "]";
    for (const std::string& value : values) line += " " + value;
    level >= ERROR ? base::logError(line) : level == WARN ? base::logWarning(line) : base::log(line);
}

}
