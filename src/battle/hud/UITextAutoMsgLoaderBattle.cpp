#include "battle/hud/UITextAutoMsgLoaderBattle.h"
#include "app/Configs.h"
#include "battle/Battle.h"
#include "ui/text/UITextEx.h"

COMPONENT(BattleUI::UITextAutoMsgLoaderBattle)

namespace BattleUI {

void UITextAutoMsgLoaderBattle::fields(engine::Fields& f) {
    f("singleId_", singleId_);
    f("multiId_", multiId_);
}

void UITextAutoMsgLoaderBattle::started() {
    const Battle* battle = Battle::Instance();
    auto* text = get<engine::Text>();
    if (battle && text) text->setText(Configs::getMessageStr(battle->IsOnlineMode() ? multiId_ : singleId_));
}

}
