#include "base/Log.h"
#include <cstdio>
#include <mutex>

namespace base {

struct LogListener::Entry {
    std::function<void(const LogLine&)> hear;
    bool hearing = false, ended = false;
};

namespace {

struct Listeners {
    std::recursive_mutex lock;
    std::vector<std::shared_ptr<LogListener::Entry>> all;
};

// Never destroyed: other threads and static objects may write until the very end.
Listeners& listeners() {
    static auto* all = new Listeners;
    return *all;
}

}

void log(std::string_view text) { writeLog({LogType::Log, std::string(text), {}}); }
void logWarning(std::string_view text) { writeLog({LogType::Warning, std::string(text), {}}); }
void logError(std::string_view text) { writeLog({LogType::Error, std::string(text), {}}); }

void writeLog(LogLine line) {
    static constexpr const char* marks[] = {"", "warning: ", "error: ", "assertion: ", "exception: "};
    auto& [lock, all] = listeners();
    std::lock_guard guard(lock);
    std::string out = marks[static_cast<int>(line.type)] + line.text + "\n";
    if (!line.stack.empty()) out += line.stack + "\n";
    std::fwrite(out.data(), 1, out.size(), stderr);
    for (auto& entry : std::vector(all)) { // a listener may end itself or others
        if (entry->hearing || entry->ended) continue;
        entry->hearing = true;
        try {
            entry->hear(line);
        } catch (...) {
            std::fputs("error: a listener of the log threw\n", stderr);
        }
        entry->hearing = false;
    }
}

LogListener::LogListener(std::function<void(const LogLine&)> hear) : entry_(new Entry{std::move(hear)}) {
    std::lock_guard guard(listeners().lock);
    listeners().all.push_back(entry_);
}

LogListener::~LogListener() {
    std::lock_guard guard(listeners().lock);
    entry_->ended = true;
    std::erase(listeners().all, entry_);
}

}
