#pragma once

// What the next scene "install" does. The title and the options decide it; a restart of the game keeps it.
struct NextInstall {
    enum class InstallType {
        First,    // offers to download more than the least
        Diff,     // offers all that is missing
        Internal, // the least, without a question
        Update    // offers what has become new
    };
    static void setInstallType(InstallType type) { installType_g = type; }
    static inline InstallType installType_g = InstallType::Internal;
};
