/*
 * Sends messages to the log with the caller's place and passes serious ones on to the crash
 * report. `stop` logs and reports but returns to its caller, while `assert_` does the same and
 * then throws. Reports are made on the main thread: other threads post theirs to it, so the
 * reporter's state is touched from one thread only.
 */
#include "core/Diagnostics.h"
#include "base/Log.h"
#include "core/CrashlyticsReporter.h"
#include "engine/Report.h"
#include "engine/Stream.h"

namespace Diagnostics {

// "no such row (tables/Tables.cpp:12)"
static std::string withPlace(std::string_view message, const Error::Place& place) {
    std::string_view file = place.file_name();
    // Takes "../src/tables/Tables.cpp" to "src/tables/Tables.cpp", and the next line to
    // "tables/Tables.cpp".
    file.remove_prefix(file.find_first_not_of("./")); // the compiler may see it from the build's folder
    if (file.starts_with("src/")) file.remove_prefix(4);
    std::string text(message);
    if (!text.empty()) text += ' ';
    return text.append("(").append(file).append(":").append(std::to_string(place.line())).append(")");
}

void Error::stop(std::string_view message, Place place) {
    const std::string text = withPlace(message, place);
    base::logError(text);
    logErrorMsgAndStackTrace(text, true);
}

void Error::warn(std::string_view message, Place place) { base::logWarning(withPlace(message, place)); }
void Error::log(std::string_view message) { base::log(message); }

void Error::assert_(bool condition, std::string_view message, Place place) {
    if (condition) return;
    stop(message, place);
    throw SystemError();
}

// Where no report is sent nobody reads the stack, and building it is what costs.
void Error::logErrorMsgAndStackTrace(std::string_view message, bool isReportException) {
    if (!isReportException) return;
    // Owns a copy of the message, as the view may be gone by the time a posted report runs.
    auto report = [message = std::string(message)](const std::string& stack) {
        CrashlyticsReporter::ReportException(message, stack);
    };
    if (engine::Dispatcher::isMainThread()) {
        if (CrashlyticsReporter::IsEnable()) report(engine::callStack());
        return;
    }
    // The stack is taken here, on the thread that failed; inside the task it would be the main
    // thread's. Whether reporting is on is asked only when the task runs.
    engine::Dispatcher::postToMain([report, stack = engine::callStack()] {
        if (CrashlyticsReporter::IsEnable()) report(stack);
    });
}

}
