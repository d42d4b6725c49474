#include "battle/hud/buttons/UISnapModeButton.h"
#include "app/OptionParameters.h"
#include "core/Singleton.h"
#include "engine/Transform.h"

COMPONENT(BattleUI::UISnapModeButton)

namespace BattleUI {

// The display switches the button itself on and off, so the option acts on what lies below it.
void UISnapModeButton::created() {
    Singleton<Config::OptionParameters>::Instance()->IsEnableBtlSnapMode.stream().bindTo(*this).subscribe(
        [this](bool isWanted) { transform()->setLocalScale(isWanted ? engine::Vector3::one() : engine::Vector3()); });
}

}
