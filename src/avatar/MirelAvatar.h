#pragma once

namespace Common::Avatar {

// The figure of a character. Nobody has built it yet.
struct MirelAvatar {
    static inline bool IsUnloadBattleModeDisableObjectMeshData = false;
};

}
