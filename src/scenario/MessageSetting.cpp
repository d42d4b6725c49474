/*
 * Hands settings on from line to line: a copy for lines shown alongside, a partial reset once one
 * is over.
 */
#include "scenario/MessageSetting.h"

namespace Scenario {

std::shared_ptr<MessageSetting> MessageSetting::copyForAdditional() const {
    auto copy = std::make_shared<MessageSetting>(*this);
    copy->iconNoize.clear();
    copy->avatarFace.clear();
    // The copy starts without additional lines of its own.
    copy->addMsgList = {};
    return copy;
}

void MessageSetting::endLine() {
    voice = {};
    lipSync.reset();
    animationList.clear();
    emotionList.clear();
    iconNoize.clear();
    avatarCheek.clear();
    avatarFace.clear();
    msgSetting.autoPosition.reset();
}

}
