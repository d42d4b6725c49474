#include "core/Diagnostics.h"
#include "base/Log.h"
#include "core/CrashlyticsReporter.h"
#include "engine/Report.h"
#include "engine/Stream.h"

namespace Diagnostics {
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
    if (!isReportException) return;
    auto report = [message = std::string(message)](const std::string& stack) {
        CrashlyticsReporter::ReportException(message, stack);
    };
    if (engine::Dispatcher::isMainThread()) {
        if (CrashlyticsReporter::IsEnable()) report(engine::callStack());
        return;
    }
    engine::Dispatcher::postToMain([report, stack = engine::callStack()] {
        if (CrashlyticsReporter::IsEnable()) report(stack);
    });
}

}
