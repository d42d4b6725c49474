#pragma once
#include <string>
#include <vector>

namespace BattleUI::Fx {

// What a full-screen effect is to show.
struct FxParam {
    std::vector<std::string> texts = {};
    virtual ~FxParam() = default;
};

}
