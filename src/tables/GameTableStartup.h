#pragma once

namespace engine {
template <class T>
class Stream;
}

// Opens the tables that a game always needs before it needs them, one in each frame. Devices with little memory open
// them when they are asked for.
class GameTableStartup {
public:
    engine::Stream<float> setupAsync(); // progress to 1; one 1 where it has been done
    bool IsValid = false;
};
