#include "engine/machine/Walk.h"
#include "engine/Pace.h"
#include "engine/World.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/sound/Sound.h"
#include "engine/widgets/EventSystem.h"
#include <algorithm>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

namespace engine {
namespace {

constexpr double Patience = 60;    // seconds of game time that something may take to appear
constexpr int FadeIn = 30;         // frames in which a picture comes that has been loaded
constexpr double Moment = 3;       // what should be there is given so long, since an answer can come late
constexpr double TapPatience = 20; // a player who is about to tap something waits so long for it
constexpr int TapFrames = 3, DragFrames = 12, FlickFrames = 4;
constexpr double SlowestFrame = 1 / 30.0; // windows open and close by no more in one
constexpr double Answer = 0.35;           // in which a window opens

// Words, and texts in quotes.
std::vector<std::string> split(const std::string& line) {
    std::vector<std::string> words;
    for (size_t at = 0; at < line.size();) {
        if (line[at] == ' ') {
            at++;
            continue;
        }
        std::string word;
        if (line[at] == '"') {
            for (at++; at < line.size() && line[at] != '"'; at++) {
                if (line[at] == '\\' && at + 1 < line.size() && line[at + 1] == 'n')
                    word += '\n', at++;
                else
                    word += line[at];
            }
            at++;
        } else {
            while (at < line.size() && line[at] != ' ') word += line[at++];
        }
        words.push_back(word);
    }
    return words;
}

// Walks count so that a step does the same on each screen. The ways of fingers are 720ths of its short side, and what
// lies beside something lies there as on a page, which is laid out for 720 × 1280.
Vector2 wayOnScreen(float x, float y) {
    return Vector2(x, y) * (float(std::min(Screen::width(), Screen::height())) / 720);
}
Vector2 besideOnScreen(float x, float y) {
    return Vector2(x, y) * std::min(float(Screen::width()) / 720, float(Screen::height()) / 1280);
}

Key keyNamed(const std::string& name) {
    for (int key = 1; key < int(Key::COUNT); key++)
        if (keyName(Key(key)) == name) return Key(key);
    throw std::runtime_error("no key is called \"" + name + "\"");
}

bool isPlaying_g = false;

}

Walk::Walk(int line, Game game) : line_(line), game_(std::move(game)) {
    Input::setMode(false);
    isPlaying_g = true;
}

Walk::~Walk() {
    isPlaying_g = false;
    close(line_);
}

bool Walk::IsPlaying() { return isPlaying_g; }

void Walk::say(std::string text) {
    for (size_t at = 0; (at = text.find('\n', at)) != text.npos;) text.replace(at, 1, "\\n");
    text += '\n';
    // In one piece: other threads report errors on the same line.
    if (send(line_, text.data(), text.size(), MSG_NOSIGNAL) < 0) return;
}

void Walk::report(const std::string& error) { say("error " + error); }

bool Walk::next(double gameTime) {
    size_t newline;
    while ((newline = received_.find('\n')) == received_.npos) {
        char buffer[1024];
        ssize_t size = read(line_, buffer, sizeof buffer);
        if (size <= 0) return false;
        received_.append(buffer, size_t(size));
    }
    std::vector<std::string> words = split(received_.substr(0, newline));
    received_.erase(0, newline + 1);
    isHanging_ = false;
    if (words.empty()) words.emplace_back();
    if (words.front() != "heard") Sound::heard().clear();
    step_ = {words.front(), {words.begin() + 1, words.end()}, gameTime};
    return hasStep_ = true;
}

// Others play on meanwhile.
bool Walk::isWaiting() const {
    pollfd line{line_, POLLIN, 0};
    return Pace::isRealTime() && !isHanging_ && received_.find('\n') == received_.npos && ::poll(&line, 1, 0) == 0;
}

bool Walk::update(double gameTime) {
    windowTime_ += std::min(gameTime - std::exchange(lastFrame_, gameTime), SlowestFrame);
    for (;;) {
        if (!hasStep_ && isWaiting()) return true;
        if (!hasStep_ && !next(gameTime)) return false;
        if (step_.word == "quit") {
            say("ok");
            return false;
        }
        try {
            if (!take(gameTime)) return true;
            say("ok");
        } catch (const std::exception& error) {
            say(error.what());
        }
        hasStep_ = false;
    }
}

const Walk::Sight* Walk::find(const std::vector<Sight>& sights, const std::string& text) const {
    for (bool isName : {false, true})
        for (const Sight& sight : sights)
            if (sight.isName == isName && sight.text == text) return &sight;
    for (const Sight& sight : sights)
        if (!sight.isName && sight.text.find(text) != text.npos) return &sight;
    return nullptr;
}

Walk::Sight Walk::mustSee(const std::string& text) const {
    std::vector<Sight> sights = game_.look();
    if (const Sight* sight = find(sights, text)) return *sight;
    std::string others;
    for (const Sight& sight : sights)
        if (!sight.isName) others += "\n    \"" + sight.text + "\"";
    throw std::runtime_error("\"" + text + "\" isn't on the screen" +
                             (others.empty() ? ", nor is any other text" : ". There is:" + others));
}

// The first finger, or the mouse where a walk has taken it up.
void Walk::point(TouchPhase phase, Vector2 at) {
    if (!mouse_) return Input::feedFinger(0, phase, at);
    Input::feedMouse(at);
    if (phase != TouchPhase::Moved) Input::feedMouseButton(0, phase == TouchPhase::Began);
}

// Stays for so many 60ths of a second, at least one frame; true one frame after it has left.
bool Walk::press(const Sight& sight, int frames) {
    if (step_.frames == 0) {
        point(TouchPhase::Began, sight.middle);
        step_.pressed = lastFrame_;
    } else if (lastFrame_ - step_.pressed > (frames - 0.5) / 60) {
        step_.frames = std::max(step_.frames, frames); // before a window they can take longer
    }
    if (step_.frames == frames) point(TouchPhase::Ended, sight.middle);
    return step_.frames++ > frames;
}

// Moves for so many frames, and leaves in a later one.
bool Walk::slide(const Sight& from, Vector2 way, int moving, int lifted) {
    if (step_.frames == 0) point(TouchPhase::Began, from.middle);
    if (step_.frames > 0 && step_.frames <= moving)
        point(TouchPhase::Moved, from.middle + way * (float(step_.frames) / float(moving)));
    if (step_.frames == lifted) point(TouchPhase::Ended, from.middle + way);
    return step_.frames++ > lifted;
}

// The next tap or flick of who fights on the third word. A tapper taps once a second. Somebody who knows nothing taps
// three times a second and flicks every other one, to the left and right in turn. Somebody skilled does what she is
// told. A presser only ever taps, as fast as she can.
bool Walk::fight(const std::vector<Sight>& sights, double gameTime) {
    const std::string &kind = step_.arguments[1], &field = step_.arguments[2];
    double& last = step_.tapped.try_emplace("", -1).first->second;
    if (gameTime - last < (kind == "tapper" ? 1 : kind == "fight" ? 1.0 / 3 : 0.13)) return false;
    std::string move = kind == "skilled" && game_.advise ? game_.advise() : "";
    if (kind == "fight" && step_.count++ % 6 == 5) move = step_.count % 12 == 0 ? "left" : "right";
    const bool isStep = move == "left" || move == "right";
    if (const size_t blank = move.find(' '); blank != move.npos) {
        const Sight *what = find(sights, move.substr(0, blank)), *where = find(sights, move.substr(blank + 1));
        if (!what || !where) return false;
        last = gameTime + 0.8; // both have to come to rest
        step_.target = *what;
        step_.way = where->middle - what->middle;
        step_.moving = DragFrames;
        step_.staying = DragFrames; // what follows the finger has to arrive
        return true;
    }
    const Sight* button = move.empty() || isStep ? nullptr : find(sights, move);
    const Sight* sight = button && button->middle != Vector2() ? button : find(sights, field);
    if (!sight) return false;
    last = gameTime;
    step_.target = *sight;
    if (isStep) step_.way = wayOnScreen(move == "right" ? 200 : -200, 0);
    return true;
}

// A finger that stays on the third word and leads somebody. True while it is down.
bool Walk::steer(const std::vector<Sight>& sights) {
    const std::optional<Vector2> way = game_.steer ? game_.steer() : std::nullopt;
    const Sight* field = find(sights, step_.arguments[2]);
    Vector2& at = step_.target.middle;
    if (way && step_.count == 0 && field) {
        point(TouchPhase::Began, at = field->middle + *way);
        step_.count = 1;
    } else if (step_.count == 1) {
        if (way) at = at + *way;
        point(way ? TouchPhase::Moved : TouchPhase::Ended, at);
        step_.count = way ? 1 : 0;
    }
    return step_.count == 1;
}

// Keys in turn, twice a second, until X is there.
bool Walk::pressInTurn(double passed) {
    constexpr int held = 3, each = 30; // frames
    const std::vector<std::string>& words = step_.arguments;
    if (step_.frames == 0 && find(game_.look(), words[0])) return true;
    if (passed > 10 * Patience) mustSee(words[0]);
    const Key key = keyNamed(words[2 + size_t(step_.count) % (words.size() - 2)]);
    if (step_.frames == 0) Input::feedKey(key, true);
    if (step_.frames == held) Input::feedKey(key, false);
    if (++step_.frames < each) return false;
    step_.frames = 0;
    step_.count++;
    return false;
}

// One of the steps that is repeated until X is there. Each finger movement ends before the next one begins.
//     X tap A B …: the first of them that is there, once the game has answered, and each once a second at most
//     X drag Y 0 -300: again and again
//     X press C Space …: these keys
//     X fight Field A B …: fights on Field; A and B are tapped between. "tapper", "skilled" and "presser" fight, too
//     X steer Field A B …: leads a ship with a finger on Field; A and B are tapped when there is none
bool Walk::repeat(double gameTime, double passed) {
    const std::vector<std::string>& words = step_.arguments;
    if (words.size() > 2 && words[1] == "press") return pressInTurn(passed);
    constexpr std::string_view fighters[] = {"fight", "tapper", "skilled", "presser"};
    const bool isFight = words.size() > 2 && std::ranges::find(fighters, words[1]) != std::end(fighters);
    const bool isDrag = words.size() > 2 && words[1] == "drag", isSteered = words.size() > 2 && words[1] == "steer";
    if (words.size() < 3 || !(isFight || isDrag || isSteered || words[1] == "tap"))
        throw std::runtime_error("\"until\" needs what it waits for, then tap, drag, press, fight, tapper, skilled, "
                                 "presser or steer, then where");
    if (step_.frames == 0) {
        const std::vector<Sight> sights = game_.look();
        if (find(sights, words[0])) {
            if (isSteered && step_.count == 1) point(TouchPhase::Ended, step_.target.middle);
            return true;
        }
        if (isSteered && steer(sights)) return false;
        if (windowTime_ < step_.restsUntil) return false;
        if (passed > 10 * Patience) mustSee(words[0]);
        const auto choose = [&](const std::string& text, double pause) {
            double& last = step_.tapped.try_emplace(text, -pause).first->second;
            const Sight* sight = windowTime_ - last >= pause ? find(sights, text) : nullptr;
            if (sight) {
                step_.target = *sight;
                last = windowTime_;
            }
            return sight != nullptr;
        };
        step_.way = {};
        step_.moving = isDrag ? DragFrames : FlickFrames;
        step_.staying = 1;
        bool isChosen = false;
        for (size_t i = isFight || isSteered ? 3 : 2; i < words.size() && !isDrag && !isChosen; i++)
            isChosen = choose(words[i], 1);
        if (isDrag && choose(words[2], 0)) {
            isChosen = true;
            step_.way = wayOnScreen(std::stof(words.at(3)), std::stof(words.at(4)));
        }
        if (!isChosen && !(isFight && fight(sights, gameTime))) return false;
    }
    const bool isMoving = step_.way.x != 0 || step_.way.y != 0;
    if (isMoving ? slide(step_.target, step_.way, step_.moving, step_.moving + step_.staying)
                 : press(step_.target, TapFrames)) {
        step_.frames = 0;
        if (words[1] == "tap") step_.restsUntil = windowTime_ + Answer;
    }
    return false;
}

bool Walk::take(double gameTime) {
    const std::string& word = step_.word;
    auto argument = [&](size_t at) -> const std::string& {
        if (at >= step_.arguments.size()) throw std::runtime_error("\"" + word + "\" needs more words");
        return step_.arguments[at];
    };
    auto number = [&](size_t at) { return std::stof(argument(at)); };
    double passed = gameTime - step_.since;

    // How long it may take, in seconds of the game, can stand behind it.
    const auto patience = [&](size_t at) { return at < step_.arguments.size() ? double(number(at)) : Patience; };

    if (word == "wait") {
        if (find(game_.look(), argument(0))) return true;
        if (passed < patience(1)) return false;
        mustSee(argument(0));
        return true;
    }
    if (word == "gone") { // waits until it isn't there any more
        if (!find(game_.look(), argument(0))) return true;
        if (passed > patience(1)) throw std::runtime_error("\"" + argument(0) + "\" is still there");
        return false;
    }
    if (word == "fewer") { // waits until less than so many objects of a name are active, wherever they are
        const std::vector<Sight> sights = game_.look();
        const auto left = std::count_if(sights.begin(), sights.end(), [&](const Sight& sight) {
            return sight.isName && sight.text == argument(0) && sight.middle == Vector2();
        });
        if (float(left) < number(1)) return true;
        if (passed > patience(2))
            throw std::runtime_error("there are still " + std::to_string(left) + " \"" + argument(0) + "\"");
        return false;
    }
    if (word == "see") {
        if (passed < Moment && !find(game_.look(), argument(0))) return false;
        mustSee(argument(0));
        return true;
    }
    if (word == "heads") { // so many at least, and nothing covers them
        const std::string trouble = game_.heads(int(number(0)));
        if (!trouble.empty() && passed > Moment) throw std::runtime_error(trouble);
        return trouble.empty();
    }
    if (word == "heard") { // since the last other step, or in a moment
        if (Sound::heard().contains(argument(0))) return true;
        if (passed < Moment) return false;
        std::string others;
        for (const std::string& cue : Sound::heard()) others += " " + cue;
        throw std::runtime_error("\"" + argument(0) + "\" wasn't heard" + (others.empty() ? "" : ", but" + others));
    }
    if (word == "until") return repeat(gameTime, passed);
    if (word == "pause") return passed >= number(0);
    if (word == "hang") return isHanging_ = true;
    if (word == "picture") {
        game_.picture(argument(0));
        return true;
    }
    if (word == "compare") { // the walk goes on all the same
        if (Pace::quietFrames() < FadeIn && !Pace::isRealTime() && passed < Patience) return false;
        const std::string difference = game_.compare(argument(0), argument(1), argument(2));
        if (!difference.empty()) say("different " + difference);
        return true;
    }
    if (word == "resize") { // the screen, in pixels; all follows in the next frame
        if (step_.frames == 0) Screen::setDeviceSize(int(number(0)), int(number(1)));
        return step_.frames++ > 0;
    }
    if (word == "press") {
        const Key key = keyNamed(argument(0));
        const int held = step_.arguments.size() > 1 ? int(number(1) * 60) : 1;
        if (step_.frames == 0) Input::feedKey(key, true);
        if (step_.frames == held) Input::feedKey(key, false);
        return step_.frames++ > held;
    }

    if (word == "mouse") { // "mouse on" and "mouse off": what taps and drags from here on
        mouse_ = argument(0) == "on";
        Input::setMode(mouse_);
        return step_.frames++ > 0;
    }

    if (word == "focus") { // "focus off": the player looks at another window
        if (step_.frames == 0) World::Instance().tellFocus(argument(0) == "on");
        return step_.frames++ > 0;
    }

    // What follows begins at something on the screen.
    if (word != "tap" && word != "hold" && word != "drag" && word != "flick" && word != "type" && word != "scroll" &&
        word != "pinch")
        throw std::runtime_error("no step is called \"" + word + "\"");
    const bool isOnto = word == "drag" && argument(1) == "to";
    // A player taps when the screen takes it; to hold something is also tried on a covered one.
    const EventSystem* events = EventSystem::current();
    if ((word == "tap" || word == "type") && step_.frames == 0 && events && events->isBlocked() && passed < Patience)
        return false;
    if (step_.frames == 0) {
        const std::vector<Sight> sights = game_.look();
        const Sight* sight = find(sights, argument(0));
        const bool isHidden = sight && sight->isHiddenButton;
        if (passed < TapPatience && (!sight || isHidden)) return false;
        if (word == "tap" && isHidden)
            throw std::runtime_error("\"" + argument(0) + "\" isn't on the screen, but hidden");
        step_.target = sight ? *sight : mustSee(argument(0));
        if (word == "tap" && step_.arguments.size() > 2) step_.target.middle += besideOnScreen(number(1), number(2));
        if (word == "type" && step_.arguments.size() > 3) step_.target.middle += besideOnScreen(number(2), number(3));
        if (isOnto) step_.way = mustSee(argument(2)).middle - step_.target.middle;
    }
    const Sight& target = step_.target;
    if (word == "tap") return press(target, TapFrames);
    if (word == "hold") return press(target, int(number(1) * 60));
    if (word == "type") {
        if (!press(target, TapFrames)) return false;
        if (step_.frames++ == TapFrames + 2) {
            Input::feedKey(Key::None, true, argument(1));
            return false;
        }
        return true;
    }
    if (word == "scroll") { // notches of the wheel
        if (step_.frames == 0) Input::feedMouse(target.middle);
        if (step_.frames == 0) Input::feedWheel(number(1));
        return step_.frames++ > 1;
    }
    if (word == "pinch") { // two fingers, from one distance to another
        float share = std::min(1.0f, float(step_.frames) / DragFrames);
        const Vector2 half = wayOnScreen((number(1) + (number(2) - number(1)) * share) / 2, 0);
        TouchPhase phase = step_.frames == 0            ? TouchPhase::Began
                           : step_.frames <= DragFrames ? TouchPhase::Moved
                                                        : TouchPhase::Ended;
        if (step_.frames <= DragFrames + 1) {
            Input::feedFinger(0, phase, target.middle - half);
            Input::feedFinger(1, phase, target.middle + half);
        }
        return step_.frames++ > DragFrames + 1;
    }
    const Vector2 way = isOnto ? step_.way : wayOnScreen(number(1), number(2));
    const int moving = word == "flick" ? FlickFrames : DragFrames;
    const int lifted = moving + 1 + (step_.arguments.size() > 3 ? int(number(3) * 60) : 0);
    return slide(target, way, moving, lifted);
}

}
