#include "screens/options/BirthdayInputWin.h"

namespace Common::BirthdayInputWin {

void Body::create(std::function<void(bool isStored)> closeAction, engine::RectTransform*) {
    if (closeAction) closeAction(false);
}

}
