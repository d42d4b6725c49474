#pragma once
#include "base/Value.h"
#include "engine/Stream.h"

// Installs by the asset server's file lists: one check, then the installation of what it has found.
class Installer {
public:
    bool isUpdateParameterAssets() const; // tables or scripts have a new version

    // Whether something is to be installed. Without the external list only the game's own files count.
    engine::Stream<bool> isUpdateAssets(bool isIgnoreExternal);
    // Progress from 0 to 1. After an error nothing counts as installed.
    engine::Stream<float> installAssets();

private:
    static constexpr const char* INTERNAL_ASSETS_FILE_NAME = "localAssets.json.txt.gz";
    static constexpr const char* EXTERNAL_ASSETS_FILE_NAME = "externalAssets.json.txt.gz";
    static constexpr const char* TABLE_VERSION_KEY = "TABLE_VERSION_KEY";
    static constexpr const char* SCRIPT_VERSION_KEY = "SCRIPT_VERSION_KEY";

    // What check and installation share with their routines, which may outlive this object.
    struct State {
        base::Value installFiles_; // null before the first check
        bool isIgnoreExternal_ = false;
        std::string externalJSON_, internalJSON_; // the lists that were fetched
    };
    using StatePtr = std::shared_ptr<State>;

    static bool isTableUpdate();
    static bool isScriptUpdate();
    static engine::Routine check(StatePtr state, bool isIgnoreExternal, engine::Observer<bool> observer,
                                 engine::CancelFlag cancel);
    static engine::Routine compare(bool isInternal, std::shared_ptr<base::Value> files,
                                   std::shared_ptr<std::string> text, engine::CancelFlag cancel);
    static engine::Routine install(StatePtr state, engine::Observer<float> observer, engine::CancelFlag cancel);
    static void store(const State& state);

    StatePtr state_ = std::make_shared<State>();
};
