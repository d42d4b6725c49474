#pragma once
#include "engine/Component.h"
#include "engine/Ref.h"
#include <string>

namespace BattleUI {

// Writes one message where a player fights alone, and another one in a room.
class UITextAutoMsgLoaderBattle : public engine::Component {
public:
    void started() override;
    void fields(engine::Fields& f) override;

private:
    std::string singleId_, multiId_;
};

}
