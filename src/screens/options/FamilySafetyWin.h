#pragma once
#include <functional>
#include <string>

namespace engine {
class RectTransform;
}

// The password with which parents lock purchases. Only the server knows it.
namespace Common::FamilySafetyWin {

struct Body {
    // Gives back what was typed; the server judges it with the purchase. Nobody is called when the window is closed.
    static void createInput(std::function<void(const std::string& password)> action,
                            engine::RectTransform* parent = nullptr);
    // Sets a password or takes the lock away, and tells whether there is one now; nobody is called when that fails.
    static void createSetting(bool activate, std::function<void(bool isLocked)> action,
                              engine::RectTransform* parent = nullptr);
};

}
