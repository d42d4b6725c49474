#pragma once
#include "engine/Math.h"
#include <functional>
#include <map>
#include <string>
#include <vector>

namespace engine {

enum class TouchPhase;

// Plays steps that come over a line from the walk player, as a player would: it looks at what can be seen, and feeds
// the input. Between two steps the game stands still, so that a walk always runs alike; it goes on where others play
// too.
class Walk {
public:
    // Something on the screen that a step can name.
    struct Sight {
        std::string text; // what is written there, or an object's name
        bool isName = false;
        Vector2 middle;              // pixels from the bottom left
        bool isHiddenButton = false; // it may come
    };
    struct Game {
        std::function<std::vector<Sight>()> look;
        std::function<void(const std::string& file)> picture; // keeps what the last frame has drawn
        // What somebody skilled does now: "left" and "right" are flicks, "A B" drags A to B, all else names what she
        // taps. "": the field.
        std::function<std::string()> advise = {};
        std::function<std::optional<Vector2>()> steer = {}; // how her finger moves on; none: it leaves the screen
        std::function<std::string(int least)> heads = {};   // what is wrong with the heads of figures, if anything
        // How that picture differs from its copy, if at all; then what would be the next copy is kept, too.
        std::function<std::string(const std::string& file, const std::string& copy, const std::string& next)> compare =
            {};
    };

    Walk(int line, Game game);
    ~Walk();
    static bool IsPlaying(); // one does, in whatever time

    // Before the input of each frame. False when the walk is over.
    bool update(double gameTime);
    void report(const std::string& error); // from any thread

private:
    struct Step {
        std::string word;
        std::vector<std::string> arguments;
        double since = 0; // game time
        int frames = 0;
        Sight target = {};
        Vector2 way = {};
        int moving = 0, staying = 1;               // frames of the way, and at its end
        int count = 0;                             // how often it was done
        std::map<std::string, double> tapped = {}; // when last
        double restsUntil = 0;                     // while the game answers a tap
        double pressed = 0;                        // game time
    };

    bool isWaiting() const; // for the next step, while the game goes on
    bool next(double gameTime);
    bool take(double gameTime); // true when the step is done; throws what has failed
    const Sight* find(const std::vector<Sight>& sights, const std::string& text) const;
    Sight mustSee(const std::string& text) const;
    bool pressInTurn(double passed);
    bool repeat(double gameTime, double passed);
    bool fight(const std::vector<Sight>& sights, double gameTime);
    bool steer(const std::vector<Sight>& sights);
    bool press(const Sight& sight, int frames);
    bool slide(const Sight& from, Vector2 way, int moving, int lifted);
    void point(TouchPhase phase, Vector2 at);
    void say(std::string text);

    int line_;
    Game game_;
    std::string received_;
    Step step_;
    double windowTime_ = 0, lastFrame_ = 0; // the first goes by as it does for windows, slowly where frames are slow
    bool hasStep_ = false, mouse_ = false;
    bool isHanging_ = false; // until the next step
};

}
