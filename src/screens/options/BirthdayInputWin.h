#pragma once
#include <functional>

namespace engine {
class RectTransform;
}

// Where the player tells the month in which she was born: chats and the shop depend on her age.
namespace Common::BirthdayInputWin {

struct Body {
    // `closeAction` runs once, when the window is gone; with true if the server has stored the birthday.
    static void create(std::function<void(bool isStored)> closeAction, engine::RectTransform* parent = nullptr);
};

}
