/*
 * Asks the bridge for a status code and puts codes into words. LinuxBridge answers 1, so check()
 * is false there.
 */
#include "platform/GooglePlayServiceChecker.h"
#include "platform/Bridge.h"

namespace Hvc {

int GooglePlayServiceChecker::checkDetail() {
    return Platform::Bridge::Instance().call("net.inc.halvec.appinfo.GooglePlayServiceCheck", "check").asInt();
}

std::string GooglePlayServiceChecker::getErrorDetail(int code) {
    switch (code) {
    case -1: return "チェック中に何らかの例外が発生しました";
    case 0: return "正常に利用可能です";
    case 1: return "端末にGooglePlayServiceが存在しません";
    case 2: return "GooglePlayServiceのアップデートが必要です";
    case 3: return "GooglePlayServiceが停止しています";
    case 4: return "この端末ではGooglePlayServiceが無効です";
    case 5: return "GooglePlayServiceがアップデート中です";
    // Any code outside -1 to 5 ends here, so there is always a text to show.
    default: return "管理外のエラーです";
    }
}

}
