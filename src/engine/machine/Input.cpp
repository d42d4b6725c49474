#include "engine/machine/Input.h"
#include <cmath>

namespace engine {
namespace {

struct Event {
    enum Kind { Move, Button, Wheel, Finger, KeyChange, Composition } kind;
    long source = 0; // button, finger or key
    bool down = false;
    TouchPhase phase = TouchPhase::Moved;
    Vector2 at;
    float amount = 0;
    std::string text;
    bool isNew = true; // nobody has held it back
};

struct InputState {
    std::vector<Event> waiting;
    bool mouse = true;
    int wantedMode = -1;
    Vector2 position, movement;
    float wheel = 0;
    bool held[int(Key::COUNT)] = {}, pressed[int(Key::COUNT)] = {}, released[int(Key::COUNT)] = {};
    std::vector<Touch> touches;
    std::vector<long> fingers;  // the device's numbers, beside `touches`
    long first = -1;            // the finger that drives the mouse
    std::optional<Event> moved; // a press that came elsewhere than it was made
    Vector2 shift;              // by so much
    std::vector<KeyStroke> strokes;
    std::string composition;
    bool isComposing = false; // in this frame, or until it
    std::optional<Rect> writing;
    float sticks[int(Input::Stick::COUNT)] = {};
    std::vector<std::string> pads;
};

InputState& state() {
    static InputState state;
    return state;
}

Vector2 pixel(Vector2 at) { return {std::floor(at.x) + 0.5f, std::floor(at.y) + 0.5f}; }

int code(Key key) { return std::clamp(int(key), 0, int(Key::COUNT) - 1); }
int buttonCode(int button) { return int(Key::Mouse0) + std::clamp(button, 0, 2); }

void press(int key, bool down) {
    InputState& s = state();
    if (s.held[key] == down) return;
    s.held[key] = down;
    (down ? s.pressed : s.released)[key] = true;
}

// Also what is lifted in this frame: who listens to its device has to hear of it.
bool anythingPressed() {
    const InputState& s = state();
    for (int i = 0; i < 3; ++i)
        if (s.held[buttonCode(i)] || s.released[buttonCode(i)]) return true;
    return !s.touches.empty();
}

int freeFinger() {
    for (int id = 0;; ++id)
        if (std::none_of(state().touches.begin(), state().touches.end(),
                         [&](const Touch& t) { return t.fingerId == id; }))
            return id;
}

// The mouse stands there until its button is lifted, a finger until it goes.
void beginShift(const Event& press, Vector2 shift) {
    InputState& s = state();
    s.moved = press;
    s.shift = shift;
    if (press.kind == Event::Button) s.position += shift;
}
void endShift() {
    InputState& s = state();
    if (s.moved && s.moved->kind == Event::Button) s.position = s.position - s.shift;
    s.moved.reset();
    s.shift = {};
}

void applyFinger(Event event) {
    InputState& s = state();
    const bool isMoved = s.moved && s.moved->kind == Event::Finger && s.moved->source == event.source;
    if (isMoved) event.at += s.shift;
    if (isMoved && event.phase != TouchPhase::Began && event.phase != TouchPhase::Moved) endShift();
    size_t i = size_t(std::find(s.fingers.begin(), s.fingers.end(), event.source) - s.fingers.begin());
    if (event.phase == TouchPhase::Began) {
        if (i < s.fingers.size()) return;
        if (s.touches.empty()) {
            s.first = event.source;
            s.position = event.at;
            press(buttonCode(0), true);
        }
        s.touches.push_back({freeFinger(), event.at, {}, TouchPhase::Began});
        s.fingers.push_back(event.source);
        return;
    }
    if (i == s.fingers.size()) return;
    Touch& touch = s.touches[i];
    touch.movement = touch.movement + (event.at - touch.position);
    touch.position = event.at;
    if (event.phase != TouchPhase::Moved)
        touch.phase = event.phase;
    else if (touch.phase == TouchPhase::Stationary)
        touch.phase = TouchPhase::Moved;
    if (event.source != s.first) return;
    s.movement = s.movement + (event.at - s.position);
    s.position = event.at;
    if (event.phase != TouchPhase::Moved) {
        press(buttonCode(0), false);
        s.first = -1;
    }
}

void apply(const Event& event) {
    InputState& s = state();
    switch (event.kind) {
    case Event::Move: {
        const Vector2 at = event.at + s.shift;
        s.movement = s.movement + (at - s.position);
        s.position = at;
        break;
    }
    case Event::Button: press(buttonCode(int(event.source)), event.down); break;
    case Event::Wheel: s.wheel += event.amount; break;
    case Event::Finger: applyFinger(event); break;
    case Event::Composition:
        s.composition = event.text;
        s.isComposing |= !event.text.empty();
        break;
    case Event::KeyChange:
        if (event.source && event.down && s.isComposing) break; // the input method's own, which ends its words
        if (event.source) press(int(event.source), event.down);
        s.strokes.push_back({Key(event.source), event.down, s.held[int(Key::LeftShift)] || s.held[int(Key::RightShift)],
                             s.held[int(Key::LeftControl)] || s.held[int(Key::RightControl)],
                             s.held[int(Key::LeftAlt)] || s.held[int(Key::RightAlt)], event.text});
        break;
    }
}

// A press is seen where it was made, however slow the frame: what ends it falls into a later one, and so does its way.
bool mustWait(const Event& event, const std::vector<std::pair<int, long>>& pressedNow) {
    if (event.kind == Event::Move)
        return std::ranges::any_of(pressedNow, [](auto& pressed) { return pressed.first == Event::Button; });
    if (event.kind == Event::Finger && event.phase == TouchPhase::Began) { // with the number of one that is lifted now?
        const InputState& s = state();
        const size_t i = size_t(std::ranges::find(s.fingers, event.source) - s.fingers.begin());
        return i < s.touches.size() &&
               (s.touches[i].phase == TouchPhase::Ended || s.touches[i].phase == TouchPhase::Cancelled);
    }
    const bool follows = event.kind == Event::Finger ? event.phase != TouchPhase::Began : !event.down;
    return follows && std::find(pressedNow.begin(), pressedNow.end(), std::pair{int(event.kind), event.source}) !=
                          pressedNow.end();
}

}

std::string keyName(Key key) {
    static const std::pair<int, const char*> NAMES[] = {
        {0, "None"},           {8, "Backspace"},        {9, "Tab"},
        {13, "Return"},        {19, "Pause"},           {27, "Escape"},
        {32, "Space"},         {39, "Quote"},           {44, "Comma"},
        {45, "Minus"},         {46, "Period"},          {47, "Slash"},
        {59, "Semicolon"},     {61, "Equals"},          {91, "LeftBracket"},
        {92, "Backslash"},     {93, "RightBracket"},    {95, "Underscore"},
        {96, "BackQuote"},     {127, "Delete"},         {266, "KeypadPeriod"},
        {267, "KeypadDivide"}, {268, "KeypadMultiply"}, {269, "KeypadMinus"},
        {270, "KeypadPlus"},   {271, "KeypadEnter"},    {272, "KeypadEquals"},
        {273, "UpArrow"},      {274, "DownArrow"},      {275, "RightArrow"},
        {276, "LeftArrow"},    {277, "Insert"},         {278, "Home"},
        {279, "End"},          {280, "PageUp"},         {281, "PageDown"},
        {301, "CapsLock"},     {303, "RightShift"},     {304, "LeftShift"},
        {305, "RightControl"}, {306, "LeftControl"},    {307, "RightAlt"},
        {308, "LeftAlt"},      {309, "RightMeta"},      {310, "LeftMeta"}};
    int code = int(key);
    if (code >= 48 && code <= 57) return "Alpha" + std::to_string(code - 48);
    if (code >= 97 && code <= 122) return std::string(1, char('A' + code - 97));
    if (code >= 256 && code <= 265) return "Keypad" + std::to_string(code - 256);
    if (code >= 282 && code <= 293) return "F" + std::to_string(code - 281);
    if (code >= 323 && code <= 325) return "Mouse" + std::to_string(code - 323);
    if (code >= 330 && code <= 349) return "JoystickButton" + std::to_string(code - 330);
    for (auto& [known, name] : NAMES)
        if (known == code) return name;
    return {};
}

bool Input::mousePresent() { return state().mouse; }
const std::vector<Touch>& Input::touches() { return state().touches; }
Vector2 Input::mousePosition() { return state().position; }
Vector2 Input::mouseMovement() { return state().movement; }
bool Input::mouseButton(int button) { return state().held[buttonCode(button)]; }
bool Input::mouseButtonDown(int button) { return state().pressed[buttonCode(button)]; }
bool Input::mouseButtonUp(int button) { return state().released[buttonCode(button)]; }
float Input::wheel() { return state().wheel; }
bool Input::key(Key key) { return state().held[code(key)]; }
bool Input::keyDown(Key key) { return state().pressed[code(key)]; }
bool Input::keyUp(Key key) { return state().released[code(key)]; }
const std::vector<KeyStroke>& Input::keyStrokes() { return state().strokes; }
const std::string& Input::composition() { return state().composition; }
const std::vector<std::string>& Input::padNames() { return state().pads; }

bool Input::anyKeyDown() {
    return std::find(std::begin(state().pressed), std::end(state().pressed), true) != std::end(state().pressed);
}

float Input::axis(std::string_view name) {
    auto keys = [](Key less, Key more) { return float(key(more)) - float(key(less)); };
    auto stick = [](Stick s) { return state().sticks[int(s)]; };
    auto both = [](float a, float b) { return std::clamp(a + b, -1.f, 1.f); };
    if (name == "Mouse ScrollWheel") return wheel() * 0.1f;
    if (name == "Horizontal") return both(keys(Key::LeftArrow, Key::RightArrow), stick(Stick::LeftX));
    if (name == "Vertical") return both(keys(Key::DownArrow, Key::UpArrow), stick(Stick::LeftY));
    if (name == "F-Horizontal") return keys(Key::A, Key::D);
    if (name == "F-Vertical") return keys(Key::S, Key::W);
    if (name == "R-Horizontal") return stick(Stick::RightX);
    if (name == "R-Vertical") return -stick(Stick::RightY);
    if (name == "D-Horizontal") return stick(Stick::DPadX);
    if (name == "D-Vertical") return stick(Stick::DPadY);
    if (name == "Trigger") return stick(Stick::LeftTrigger) - stick(Stick::RightTrigger);
    return 0;
}

void Input::feedMouse(Vector2 position) {
    state().waiting.push_back({Event::Move, -1, true, TouchPhase::Moved, pixel(position), 0, {}});
}
void Input::feedMouseButton(int button, bool down) {
    state().waiting.push_back({Event::Button, button, down, TouchPhase::Moved, {}, 0, {}});
}
void Input::feedWheel(float notches) {
    state().waiting.push_back({Event::Wheel, 0, true, TouchPhase::Moved, {}, notches, {}});
}
void Input::feedFinger(long device, TouchPhase phase, Vector2 position) {
    state().waiting.push_back({Event::Finger, device, phase == TouchPhase::Began, phase, pixel(position), 0, {}});
}
void Input::feedKey(Key key, bool down, std::string text) {
    state().waiting.push_back({Event::KeyChange, code(key), down, TouchPhase::Moved, {}, 0, std::move(text)});
}
void Input::feedComposition(std::string text) {
    state().waiting.push_back({Event::Composition, 0, true, TouchPhase::Moved, {}, 0, std::move(text)});
}
void Input::feedStick(Stick stick, float value) { state().sticks[int(stick)] = std::clamp(value, -1.f, 1.f); }
void Input::setPadNames(std::vector<std::string> names) { state().pads = std::move(names); }
void Input::setMode(bool mouse) { state().wantedMode = mouse; }
void Input::reset() { state() = {}; }

void Input::writeAt(const Rect& place) { state().writing = place; }
const std::optional<Rect>& Input::writing() { return state().writing; }

void Input::releaseAll() {
    InputState& s = state();
    for (int i = 0; i < 3; ++i)
        if (s.held[buttonCode(i)] && s.mouse) feedMouseButton(i, false);
    for (size_t i = 0; i < s.fingers.size(); ++i)
        feedFinger(s.fingers[i], TouchPhase::Cancelled, s.touches[i].position);
    for (int key = 1; key < int(Key::Mouse0); ++key)
        if (s.held[key]) feedKey(Key(key), false);
}

void Input::beginFrame(bool (*holdsBack)(Vector2& at, bool isNew)) {
    InputState& s = state();
    if (s.moved && s.moved->kind == Event::Button && !s.held[buttonCode(int(s.moved->source))]) endShift();
    std::fill(std::begin(s.pressed), std::end(s.pressed), false);
    std::fill(std::begin(s.released), std::end(s.released), false);
    s.movement = {};
    s.wheel = 0;
    s.strokes.clear();
    if (!s.writing) s.composition.clear(); // nobody writes any more, and nobody would tell its end
    s.isComposing = !s.composition.empty();
    s.writing.reset();
    for (size_t i = s.touches.size(); i-- > 0;) {
        Touch& touch = s.touches[i];
        if (touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled) {
            s.touches.erase(s.touches.begin() + ptrdiff_t(i));
            s.fingers.erase(s.fingers.begin() + ptrdiff_t(i));
        } else {
            touch.phase = TouchPhase::Stationary;
            touch.movement = {};
        }
    }
    std::vector<std::pair<int, long>> pressedNow;
    std::vector<Event> later;
    for (Event& event : s.waiting) {
        bool pointer = event.kind == Event::Move || event.kind == Event::Button || event.kind == Event::Finger;
        if (pointer && !anythingPressed()) s.mouse = event.kind != Event::Finger, s.wantedMode = -1;
        if (pointer && s.mouse == (event.kind == Event::Finger)) continue; // the other device, while this one is held
        // What comes after a held-back event of the same device waits with it, or it would overtake.
        bool overtakes =
            std::any_of(later.begin(), later.end(),
                        [&](const Event& e) {
                            return e.kind == event.kind && (e.source == event.source || event.kind == Event::KeyChange);
                        }) ||
            (event.kind == Event::Move && !later.empty());
        if (overtakes || mustWait(event, pressedNow)) {
            later.push_back(std::move(event));
            continue;
        }
        bool begins = event.kind == Event::Finger ? event.phase == TouchPhase::Began : event.down;
        bool presses = begins && (event.kind == Event::Finger || event.kind == Event::Button);
        if (presses && holdsBack) {
            const Vector2 made = event.kind == Event::Finger ? event.at : s.position;
            Vector2 at = made;
            if (holdsBack(at, event.isNew)) {
                event.isNew = false;
                later.push_back(std::move(event));
                continue;
            }
            if (at != made) beginShift(event, pixel(at) - made);
        }
        if (begins && event.kind != Event::Move && event.kind != Event::Wheel)
            pressedNow.push_back({event.kind, event.source});
        apply(event);
    }
    s.waiting = std::move(later);
    if (s.wantedMode >= 0 && !anythingPressed()) s.mouse = s.wantedMode, s.wantedMode = -1;
}

}
