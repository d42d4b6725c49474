#pragma once
#include "engine/animation/ControllerData.h"

namespace Common::Avatar {

// A motion of the body, as a row of "mirel_state_list" tells it.
struct BodyState {
    std::string id, category;
    bool loop = false;
};

// Motions that are mixed by the way the body moves, "DirectionX" and "DirectionY" from -1 to 1.
struct MoveBlend {
    std::string name;
    struct Way {
        std::string state;
        float x = 0, y = 0;
    };
    std::vector<Way> ways;
};

// Those of battle and home. Where a body stands still, it is in the first state of its kind; the next four lead ahead,
// back, left and right.
std::vector<MoveBlend> moveBlends();

// The one controller of all bodies. Its clips are placeholders, "anim_<state>_<region>", in whose place each body puts
// its own: layers 0 to 2 move body, arms and legs in the same states, layer 3 the face.
engine::ControllerData bodyController(const std::vector<BodyState>& states, const std::vector<MoveBlend>& blends);

}
