#pragma once
#include <string>

// Tells about internal errors, with what the game was doing at that moment. Switched on at each start and off again by
// the first report. Reports go to the log and to a file in the player's data; nothing leaves the machine.
class CrashlyticsReporter {
public:
    static bool IsEnable();
    static void EnableReport();
    static void SetUserInfo(int userId, const std::string& userName);
    static void SetAPIRequest(const std::string& url);
    static void SetAPIRequestStatus(bool requesting);
    static void SetLoadingBundle(const std::string& bundleName);
    static void SetQuestId(int questId);
    static void SetFieldId(int fieldId);
    static void SetScene(const std::string& sceneName);
    static void SetVersion(int table, int script, int inAsset, int exAsset, int inGameAsset);
    static void ReportException(const std::string& log, const std::string& stack);
};
