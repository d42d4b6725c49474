#include "battle/hud/UIOptionParam.h"
#include "app/OptionParameters.h"
#include "core/Singleton.h"

namespace BattleUI {

void UIOptionParam::updateFromOption() {
    const auto options = Singleton<Config::OptionParameters>::Instance();
    flags_ = 0;
    if (options->IsCompleteBattleOperation) {
        isCompleteBattleOperationMode_ = true;
        flags_ = int(Flag::OutLockArrow) | int(Flag::InLockChange);
    } else if (!options->IsBattleOperationAssistance) {
        flags_ = int(Flag::Manual);
    } else {
        setFlag(Flag::InLockChange, options->IsBattleEnableTargetChangeButton);
    }
}

}
