/*
 * Finds the bundle for an asset name and turns failed loads into reports that carry the
 * exception's text.
 */
#include "scenario/Loads.h"
#include "app/Configs.h"

namespace Scenario {

std::string bundleOf(const std::string& name) {
    const auto* paths = Configs::AssetPathConverter();
    // An empty result means no bundle, which loadOwnBundle turns into throwMissing.
    if (!paths || name.empty()) return "";
    // What all figures share lies together.
    return paths->convertAssetBundlePath(name.starts_with("avatar") ? "allStatesAnimationController" : name);
}

void throwMissing(const std::string& name) { throw std::runtime_error("there is no \"" + name + "\""); }

void reportFailure(const char* what, std::exception_ptr error) {
    std::string reason = "unknown";
    try {
        // Only throwing it again shows its type, so error must not be null.
        std::rethrow_exception(error);
    } catch (const std::exception& e) {
        reason = e.what();
    } catch (...) {
    }
    Diagnostics::Error::stop(std::string(what) + "\n" + reason);
}

}
