/*
 * Loads one script into a player and runs it frame by frame for its owner. `setup` makes or reuses
 * the player and awaits its loading; functions and the message callback go straight to that
 * player, so they are dropped if there is none yet. `update` and `setup` hold the player
 * themselves, which lets `stop` be called in the middle of either.
 */
#include "script/MirelFennicPlayerWrapper.h"
#include "app/Configs.h"
#include "core/Diagnostics.h"
#include "script/player/MirelFennicPlayer.h"

namespace Common::FennicScript {

namespace {

// The text of a_b_c lies in a/b/a_b_c.txt.
class FileFinder : public Fennic::FennicPlayer::FileFinder {
public:
    explicit FileFinder(bool isLocal)
        : scriptRootPath_(isLocal ? Configs::ApplicationDataPath() + "/../../../content/bundles/scriptAssets/"
                                  : "/AssetBundle/jp/scriptAssets/") {}

    bool getPath(const std::string& scriptName, std::string& scriptPath) const override {
        if (scriptName.find_first_of("/\\") != std::string::npos || scriptName.find("..") != std::string::npos)
            return false;
        // For "a_b_c" this is "a_b_", which becomes "a/b/" and then "a/b/a_b_c". Without an
        // underscore, `npos` + 1 wraps to 0 and the file lies in the root.
        std::string folders = scriptName.substr(0, scriptName.rfind('_') + 1);
        std::replace(folders.begin(), folders.end(), '_', '/');
        scriptPath = scriptRootPath_ + folders + scriptName;
        return true;
    }

private:
    std::string scriptRootPath_;
};

}

// The load target is asked for only once the configuration is ready; before that, scripts come
// from the assets. The choice holds for the wrapper's lifetime.
MirelFennicPlayerWrapper::MirelFennicPlayerWrapper()
    : isLocalLoad_(Configs::IsInitialized() && Configs::ScriptLoadTarget() == Configs::LoadTarget::Local) {}
MirelFennicPlayerWrapper::~MirelFennicPlayerWrapper() = default;

engine::Routine MirelFennicPlayerWrapper::setup(std::string scriptName, bool useCache,
                                                Fennic::ConstValues constValues) {
    // A new player starts without the functions and message callback given to the old one, so they
    // have to be added again.
    if (!player_ || player_->ScriptName() != scriptName || !useCache) player_ = std::make_shared<MirelFennicPlayer>();
    auto player = player_; // a stop while it loads lets that come to its end
    player->LoadingMode(isLocalLoad_ ? Fennic::FennicPlayer::ScriptLoadingModeFromFile
                                     : Fennic::FennicPlayer::ScriptLoadingModeFromAsset);
    player->ErrorMessageCallback([](const std::string& message) { Diagnostics::Error::stop(message); });
    co_await player->setup(scriptName, std::make_shared<FileFinder>(isLocalLoad_), std::move(constValues));
}

void MirelFennicPlayerWrapper::addFunction(const std::string& subBinderName,
                                           const FunctionUtil::FunctionBinder& binder) {
    if (player_) player_->addFunctionBinder(subBinderName, binder);
}

void MirelFennicPlayerWrapper::removeFunction(const std::string& subBinderName) {
    if (player_) player_->removeFunctionBinder(subBinderName);
}

void MirelFennicPlayerWrapper::setRenderMessageCallback(MessageCallback callback) {
    if (player_) player_->setRenderMessageCallback(std::move(callback));
}

bool MirelFennicPlayerWrapper::update() {
    auto player = player_; // a function of the game may stop it
    if (!player) return false;
    if (player->update()) return true;
    // This runs after a normal end too, as `update` gives false for both.
    player->reportError(); // now: its owner may not ask again
    return false;
}

// Drops only the wrapper's own hold; a running `update` or `setup` keeps the player until it
// returns.
void MirelFennicPlayerWrapper::stop() { player_.reset(); }

}
