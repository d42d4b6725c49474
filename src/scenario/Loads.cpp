#include "scenario/Loads.h"
#include "app/Configs.h"
#include "assets/AssetDataBase.h"
#include "assets/FileDataBase.h"
#include "assets/Loader.h"
#include "core/Singleton.h"

namespace Scenario {

std::string bundleOf(const std::string& name) {
    const auto* paths = Configs::AssetPathConverter();
    if (!paths || name.empty()) return "";
    const std::string path = // what all figures share lies together
        paths->convertAssetBundlePath(name.starts_with("avatar") ? "allStatesAnimationController" : name);
    const std::string packaged = IO::Loader::combineURL(Configs::Language(), path);
    const bool isThere = Singleton<IO::FileDataBase>::Instance()->isExist(packaged) ||
                         Singleton<IO::AssetDataBase>::Instance()->getParam(IO::Loader::getHashFileName(path));
    return isThere ? path : "";
}

void throwMissing(const std::string& name) { throw std::runtime_error("there is no \"" + name + "\""); }

void reportFailure(const char* what, std::exception_ptr error) {
    std::string reason = "unknown";
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        reason = e.what();
    } catch (...) {
    }
    Diagnostics::Error::stop(std::string(what) + "\n" + reason);
}

}
