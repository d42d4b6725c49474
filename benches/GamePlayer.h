#pragma once
#include "engine/World.h"
#include "engine/machine/Walk.h"
#include "launcher/LocalServer.h"
#include <optional>

// The whole game in this process, at home, for what walks can't measure or bring about.
class GamePlayer {
public:
    // `server`: what its accounts begin with, as "weapons 3000".
    explicit GamePlayer(std::initializer_list<const char*> server = {});
    // At the start of the program, on a device that has played on that server before.
    explicit GamePlayer(LocalServer server);

    // Steps of a walk. Of the frames on the way only some are drawn, and nobody waits for the clock. Gives the seconds
    // that the main thread needed for the longest of the others.
    double play(std::initializer_list<const char*> steps);
    // The same steps, with a picture of each frame or of none.
    struct Frames {
        static constexpr double Slow = 0.008;
        double longest = 0; // seconds of the main thread
        int slow = 0;       // how many took longer than that
    };
    Frames measure(bool isDrawn, std::initializer_list<const char*> steps);
    void frame() { world_->frame(); }
    // Before a window, until that is so or those steps are taken. Gives the seconds.
    double watch(const std::function<bool()>& isSo);
    double watch(std::initializer_list<const char*> steps);

private:
    void showFrame(double& before);
    static std::vector<engine::Walk::Sight> look();
    void take(std::initializer_list<const char*> steps, const std::function<void(int number)>& frame);
    LocalServer server_;
    std::optional<engine::World> world_;
};
