/*
 * Collects named values that describe what the game is doing and appends them, together with an
 * error, to crash.txt. Each setter overwrites its own keys, so a report shows the latest state and
 * no history. EnableReport has to come first: while the switch is off, setters drop their values
 * and leave only a line in the log.
 */
#include "core/CrashlyticsReporter.h"
#include "base/Log.h"
#include "base/OrderedMap.h"
#include "engine/files/Files.h"
#include <fstream>

namespace {

bool isEnable = false;
base::OrderedMap<std::string, std::string> keys;

bool isOn() {
    if (!isEnable) base::log("Crashlytics is disable.");
    return isEnable;
}
void set(const char* key, std::string value) {
    if (isOn()) keys[key] = std::move(value);
}

}

bool CrashlyticsReporter::IsEnable() { return isEnable; }
void CrashlyticsReporter::EnableReport() { isEnable = true; }

void CrashlyticsReporter::SetUserInfo(int userId, const std::string& userName) {
    if (!isOn()) return;
    keys["UserEmail"] = std::to_string(userId);
    keys["UserName"] = userName;
}
void CrashlyticsReporter::SetAPIRequest(const std::string& url) { set("APIRequestURL", url); }
void CrashlyticsReporter::SetAPIRequestStatus(bool on) { set("APIRequesting", on ? "true" : "false"); }
void CrashlyticsReporter::SetLoadingBundle(const std::string& name) { set("LoadingBundle", name); }
void CrashlyticsReporter::SetQuestId(int id) { set("QuestId", std::to_string(id)); }
void CrashlyticsReporter::SetFieldId(int id) { set("FieldId", std::to_string(id)); }
void CrashlyticsReporter::SetScene(const std::string& name) { set("Scene", name); }
void CrashlyticsReporter::SetVersion(int table, int script, int inAsset, int exAsset, int inGameAsset) {
    if (!isOn()) return;
    keys["TblVer"] = std::to_string(table);
    keys["ScrVer"] = std::to_string(script);
    keys["IntVer"] = std::to_string(inAsset);
    keys["ExtVer"] = std::to_string(exAsset);
    keys["InGVer"] = std::to_string(inGameAsset);
}

void CrashlyticsReporter::ReportException(const std::string& log, const std::string& stack) {
    if (!isOn()) return;
    // Off before anything is written, so an error raised meanwhile can't start a second report.
    // The keys survive and turn up again in the next report once EnableReport has been called.
    isEnable = false;
    std::string report = log + "\n" + stack;
    base::log("crash report: " + report);
    // Opened for appending, so reports of earlier runs stay in front of this one.
    std::ofstream file(engine::Files::persistentPath() + "/crash.txt", std::ios::app);
    for (auto& [key, value] : keys) file << key << ": " << value << "\n";
    file << report << "\n\n";
}
