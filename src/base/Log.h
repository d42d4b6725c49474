#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

// The log of the program. Any thread may write. Listeners run on the thread that writes, one line at a time; the engine
// listens too and hands the lines on to the game on the main thread.
namespace base {

enum class LogType { Log, Warning, Error, Assertion, Exception };

struct LogLine {
    LogType type = LogType::Log;
    std::string text;
    std::string stack; // empty where nobody recorded one

    std::string toText() const; // as the terminal shows it
};

void log(std::string_view text);
void logWarning(std::string_view text);
void logError(std::string_view text);
void writeLog(LogLine line);

// Listens as long as it lives. Its function may write to the log itself, but isn't called for that line again.
class LogListener {
public:
    explicit LogListener(std::function<void(const LogLine&)> hear);
    LogListener(const LogListener&) = delete;
    LogListener& operator=(const LogListener&) = delete;
    ~LogListener();

    struct Entry;

private:
    std::shared_ptr<Entry> entry_;
};

}
