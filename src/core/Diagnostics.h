#pragma once
#include <memory>
#include <set>
#include <source_location>
#include <stdexcept>
#include <string>
#include <string_view>

namespace Diagnostics {

// What a caller gets who can't go on. Often there is nothing more to say than that.
struct SystemError : std::runtime_error {
    explicit SystemError(const std::string& message = "system error") : std::runtime_error(message) {}
};

// A broken assumption that the game survives is reported here, and its finder goes on with a harmless default. Every
// line also stands in the log, with the caller's file and line: where there is nothing to explain, "" will do. Any
// thread may report.
class Error {
public:
    using Place = std::source_location;
    static void stop(std::string_view message, Place place = Place::current());
    static void warn(std::string_view message, Place place = Place::current());
    static void log(std::string_view message);
    // Throws SystemError where it doesn't hold.
    static void assert_(bool condition, std::string_view message, Place place = Place::current());
    static void logErrorMsgAndStackTrace(std::string_view message, bool isReportException);
};

// Reports a section that is entered again before it was left. Keys of different T are apart.
template <typename T>
class CriticalSectionAssert {
public:
    class Section {
    public:
        explicit Section(const T* key) : Key(key) {}
        ~Section() { sections().erase(Key); }
        Section(const Section&) = delete;
        const T* const Key;
    };

    // Null where the section is open already.
    static std::unique_ptr<Section> enter(const T& key, Error::Place place = Error::Place::current()) {
        if (sections().insert(&key).second) return std::make_unique<Section>(&key);
        Error::stop("クリティカルセクションエラー", place);
        return nullptr;
    }

private:
    static std::set<const T*>& sections() {
        static std::set<const T*> open;
        return open;
    }
};

}
