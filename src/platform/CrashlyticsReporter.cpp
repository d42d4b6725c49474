/*
 * Drops the report and its stack, and logs only that reporting is off.
 */
#include "platform/CrashlyticsReporter.h"
#include "base/Log.h"

void CrashlyticsReporter::ReportException(const std::string&, const std::string&) {
    base::log("Crashlytics is disable.");
}
