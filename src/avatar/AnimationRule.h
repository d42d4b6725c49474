#pragma once
#include "base/Hash.h"
#include <string>

namespace Common::Avatar {

// Which motion stands for what a character does. For now that of her equipment's skills alone.
struct AnimationRule {
    static std::string getArmSkillState(base::Hash equipmentId); // "": none
    static std::string getLegSkillState(base::Hash equipmentId);
};

}
