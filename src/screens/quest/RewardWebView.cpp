/*
 * Builds the path of a reward page from the ids of a stage and opens it in a web view.
 */
#include "screens/quest/RewardWebView.h"
#include "app/Configs.h"
#include "ui/windows/WebViewManager.h"

namespace Pages::Frame::QuestTop {

static void openPage(const std::string& path) {
    WebView::Manager::create(path, Configs::getMessageStr("WEBVIEW_MSG_REWARD"), nullptr);
}

void RewardWebView::open(const std::string& secId, int questType, Difficulty difficulty) {
    // The page counts levels from 1: Normal, 0 here, is sent as 1 and Hard as 2.
    openPage("/web/quest/drop?section_id=" + secId + "&level=" + std::to_string(int(difficulty) + 1) +
             "&quest_type=" + std::to_string(questType));
}

void RewardWebView::open(const std::string& mapId, int64_t hexId) {
    openPage("/web/quest/frontier-drop?map_id=" + mapId + "&hex_id=" + std::to_string(hexId));
}

}
