/*
 * Writes each line to stderr and then to the listeners, all under one lock, so lines of different
 * threads don't mix. The lock is recursive because a listener may itself log, or end listeners, on
 * the same thread.
 */
#include "base/Log.h"
#include "base/LogPlace.h"
#include <cstdio>
#include <mutex>
#include <utility>

namespace base {

// While hearing is set, lines that the listener itself causes pass it by, which prevents endless
// recursion.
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

// Points to the caller's function, which must outlive its LogPlace. Places nest per thread, and
// each restores the one before.
static thread_local const std::function<std::string()>* place_g = nullptr;

LogPlace::LogPlace(const std::function<std::string()>& tell) : before_(std::exchange(place_g, &tell)) {}
LogPlace::~LogPlace() { place_g = before_; }

static std::string withPlace(std::string_view text) {
    return std::string(text) + (place_g ? " [" + (*place_g)() + "]" : "");
}

void log(std::string_view text) { writeLog({LogType::Log, std::string(text), {}}); }
void logWarning(std::string_view text) { writeLog({LogType::Warning, withPlace(text), {}}); }
void logError(std::string_view text) { writeLog({LogType::Error, withPlace(text), {}}); }

std::string LogLine::toText() const {
    static constexpr const char* marks[] = {"", "warning: ", "error: ", "assertion: ", "exception: "};
    return marks[static_cast<int>(type)] + text + "\n" + (stack.empty() ? "" : stack + "\n");
}

void writeLog(LogLine line) {
    auto& [lock, all] = listeners();
    std::lock_guard guard(lock);
    const std::string out = line.toText();
    std::fwrite(out.data(), 1, out.size(), stderr);
    // The copy also keeps the entries alive until the round is over.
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

// Waits for a round on another thread. In a round on this one, ended keeps the copied list from
// calling the entry again.
LogListener::~LogListener() {
    std::lock_guard guard(listeners().lock);
    entry_->ended = true;
    std::erase(listeners().all, entry_);
}

}
