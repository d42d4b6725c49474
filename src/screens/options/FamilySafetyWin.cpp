#include "screens/options/FamilySafetyWin.h"

namespace Common::FamilySafetyWin {

void Body::createInput(std::function<void(const std::string& password)>, engine::RectTransform*) {}
void Body::createSetting(bool, std::function<void(bool isLocked)>, engine::RectTransform*) {}

}
