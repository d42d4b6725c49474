#pragma once

namespace Common::Avatar {

// Where a model is shown. All but the battle, the hangar and none at all are homes.
enum class AvatarModelMode : int {
    Invalid = -1,
    Battle,
    Home,
    Organization,
    NoAlpha_Home,
    Custom_Home1,
    Custom_Home2,
    Custom_Home3,
    Custom_Home4
};

}
