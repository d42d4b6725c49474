#include "core/Diagnostics.h"
#include "base/Log.h"
#include "platform/CrashlyticsReporter.h"
#include <execinfo.h>

namespace Diagnostics {
namespace {

std::string callStack() {
    void* frames[64];
    int count = backtrace(frames, 64);
    std::unique_ptr<char*, decltype(&free)> names(backtrace_symbols(frames, count), free);
    std::string out;
    for (int i = 2; names && i < count; ++i) out += std::string(names.get()[i]) + "\n"; // without the reporter's own
    return out;
}

}

void Error::stop(std::string_view message) {
    base::logError(message);
    logErrorMsgAndStackTrace(message, true);
}

void Error::warn(std::string_view message) { base::logWarning(message); }
void Error::log(std::string_view message) { base::log(message); }

void Error::assert_(bool condition, std::string_view message) {
    if (condition) return;
    base::logError(message);
    logErrorMsgAndStackTrace(message, true);
    throw SystemError();
}

// Where no report is sent nobody reads the stack, and building it is what costs.
void Error::logErrorMsgAndStackTrace(std::string_view message, bool isReportException) {
    if (isReportException && CrashlyticsReporter::IsEnable()) {
        CrashlyticsReporter::ReportException(std::string(message), callStack());
    }
}

}
