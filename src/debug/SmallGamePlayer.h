#pragma once
#include "engine/Math.h"
#include <map>
#include <optional>
#include <string>

namespace Defense {
class GameManager;
}
namespace Shooting {
class GameManager;
}

// Plays the small games as somebody who is good at them, for walks: she sees what is on the screen, and no more.
class SmallGamePlayer {
public:
    // Which tile of a mixed-up picture goes to whose place, "T5 T0". "": there is none, or it is whole.
    std::string next() const;

    // How her finger moves on, in pixels: it steers the ship, or flicks at what comes down on the radar's cities. It
    // begins so far beside the middle of the screen. None: she lifts it.
    std::optional<engine::Vector2> steer();

private:
    using Vector2 = engine::Vector2;
    static float costOf(const Shooting::GameManager& game, Vector2 from, Vector2 to);

    std::optional<Vector2> flick(const Defense::GameManager& game);
    std::optional<Vector2> aim(const Defense::GameManager& game);

    const void* ship_ = nullptr; // the last one, and where the finger wants it
    Vector2 wanted_;

    struct Falling {
        Vector2 at, speed;
        float due = 0; // when the shot that flies at it has arrived
    };
    std::map<int, Falling> falling_;
    float clock_ = 0;
    int flickFrame_ = 0;
    Vector2 flick_;
};
