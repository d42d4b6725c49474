#pragma once
#include "engine/Math.h"
#include <optional>
#include <string>

namespace Shooting {
class GameManager;
}

// Plays the small games as somebody who is good at them, for walks: she sees what is on the screen, and no more.
class SmallGamePlayer {
public:
    // Which tile of a mixed-up picture goes to whose place, "T5 T0". "": there is none, or it is whole.
    std::string next() const;

    // Where the finger goes on that steers the ship, in pixels; none: there is no ship to steer.
    std::optional<engine::Vector2> steer();

private:
    using Vector2 = engine::Vector2;
    static float costOf(const Shooting::GameManager& game, Vector2 from, Vector2 to);

    const void* ship_ = nullptr; // the last one, and where the finger wants it
    Vector2 wanted_;
};
