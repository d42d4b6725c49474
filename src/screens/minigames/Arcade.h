#pragma once
#include "engine/Object.h"
#include "engine/Stream.h"

namespace Scenario::MiniGame {

// What surrounds a game that takes the whole screen: it comes from a bundle, there is one at a time, the pages are
// hidden and their sounds silent while it is there, and who has asked for it hears when it ends.
class Arcade {
public:
    using Callback = std::function<void()>;

    // `hasGame` says whether the new object holds the game. Who asks while there is one already hears at once of its
    // end.
    engine::Subscription load(const std::string& asset, std::function<bool(const engine::Object&)> hasGame,
                              Callback onFinish, Callback onRequest);
    void begin();
    void tellRequest(); // the player wants to leave
    void end();
    bool isExist() const { return isExist_; } // it is there, or on its way

private:
    void giveUp();

    bool isExist_ = false, isThere_ = false;
    Callback onFinish_, onRequest_;
};

}
