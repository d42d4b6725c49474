#pragma once

namespace FunctionUtil {
class FunctionBinder;
}

namespace Scenario {

// What scripts can ask of the player: her level, what she owns, how her characters are dressed.
struct UserDataBinder {
    static void bind(FunctionUtil::FunctionBinder& binder);
};

}
