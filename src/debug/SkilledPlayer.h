#pragma once
#include "engine/Math.h"
#include <optional>
#include <string>

class BulletBase;
class UnitBase;

// Plays a battle as somebody who has learned it, for walks and benches: steps aside 0.2 s after a warning, uses all
// buttons, strikes who is near and shoots at all others. Knows no enemy by name, only what can be seen of all of them.
class SkilledPlayer {
public:
    // What she does now: "left" or "right" is a step to that side, all else the name of a button. "": she shoots.
    std::string next();

private:
    using Vector3 = engine::Vector3;

    std::string step(UnitBase& girl);
    std::string skill(UnitBase& girl);
    static std::optional<Vector3> findDanger(UnitBase& girl); // where it comes from; zero: any side is good
    static std::optional<Vector3> aheadOf(const BulletBase& bullet, Vector3 place);

    double noticed_ = -1; // when she saw the danger; -1: there is none
    double stepped_ = 0, skilled_ = 0;
    bool isLeft_ = false;
};
