#pragma once
#include <cstdint>
#include <string>

// The standard folders of the phone. This machine has one for all of them: that of the player's data.
class AndroidPath {
public:
    enum class Dir {
        ActivityFiles,
        ActivityCache,
        ActivityExternalFiles,
        ActivityExternalCache,
        EnvData,
        EnvDownloadCache,
        EnvExternalStorage,
        EnvtRoot
    };
    static std::string getDir(Dir kind);
};
