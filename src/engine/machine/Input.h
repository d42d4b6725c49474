#pragma once
#include "engine/Math.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Stored in preferences, so the numbers stay.
enum class Key : int {
    None = 0,
    Backspace = 8,
    Tab = 9,
    Return = 13,
    Pause = 19,
    Escape = 27,
    Space = 32,
    Quote = 39,
    Comma = 44,
    Minus = 45,
    Period = 46,
    Slash = 47,
    Alpha0 = 48,
    Alpha1,
    Alpha2,
    Alpha3,
    Alpha4,
    Alpha5,
    Alpha6,
    Alpha7,
    Alpha8,
    Alpha9,
    Semicolon = 59,
    Equals = 61,
    LeftBracket = 91,
    Backslash = 92,
    RightBracket = 93,
    Underscore = 95,
    BackQuote = 96,
    A = 97,
    B,
    C,
    D,
    E,
    F,
    G,
    H,
    I,
    J,
    K,
    L,
    M,
    N,
    O,
    P,
    Q,
    R,
    S,
    T,
    U,
    V,
    W,
    X,
    Y,
    Z,
    Delete = 127,
    Keypad0 = 256,
    Keypad1,
    Keypad2,
    Keypad3,
    Keypad4,
    Keypad5,
    Keypad6,
    Keypad7,
    Keypad8,
    Keypad9,
    KeypadPeriod,
    KeypadDivide,
    KeypadMultiply,
    KeypadMinus,
    KeypadPlus,
    KeypadEnter,
    KeypadEquals,
    UpArrow = 273,
    DownArrow,
    RightArrow,
    LeftArrow,
    Insert,
    Home,
    End,
    PageUp,
    PageDown,
    F1 = 282,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    CapsLock = 301,
    RightShift = 303,
    LeftShift,
    RightControl,
    LeftControl,
    RightAlt,
    LeftAlt,
    RightMeta,
    LeftMeta,
    Mouse0 = 323,
    Mouse1,
    Mouse2,
    JoystickButton0 = 330,
    JoystickButton19 = 349,
    COUNT = 350
};
// "LeftShift", "A", "JoystickButton3"; empty for numbers that name no key.
std::string keyName(Key key);

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };

struct Touch {
    int fingerId = 0; // smallest free number from 0
    Vector2 position;
    Vector2 movement;
    TouchPhase phase = TouchPhase::Began;
};

// A key as text fields and the immediate GUI see it: in order, with repeats. What an input method uses for its words is
// none.
struct KeyStroke {
    Key key = Key::None;
    bool down = true;
    bool shift = false, control = false, alt = false;
    std::string text; // what was typed, UTF-8
};

// What the player does, constant within a frame. Points are pixels of the set resolution from the bottom left; a
// pointer stands on the centre of its pixel.
class Input {
public:
    // One mode at a time: that of the device used last, or set by a walk. It changes only while nothing is pressed.
    static bool mousePresent();
    static bool touchSupported() { return !mousePresent(); }

    // In order of pressing. A lifted finger stays for one frame as Ended. Empty with a mouse.
    static const std::vector<Touch>& touches();
    // With fingers, the first one drives the mouse's position and its button 0.
    static Vector2 mousePosition();
    static Vector2 mouseMovement();
    static bool mouseButton(int button); // 0 left, 1 right, 2 middle
    static bool mouseButtonDown(int button);
    static bool mouseButtonUp(int button);
    static float wheel(); // notches, upwards positive

    static bool key(Key key);
    static bool keyDown(Key key);
    static bool keyUp(Key key);
    static bool anyKeyDown(); // mouse buttons included
    static const std::vector<KeyStroke>& keyStrokes();
    static const std::string& composition(); // what an input method holds, not yet typed

    // A field that has the focus says in each frame where one writes. Only then the window asks an input method, which
    // would keep keys to itself otherwise, and shows its words beside that place.
    static void writeAt(const Rect& place);
    static const std::optional<Rect>& writing();

    // "Horizontal", "Vertical", "F-…", "R-…", "D-Horizontal", "D-Vertical", "Trigger", "Mouse ScrollWheel". Full
    // deflection is exactly 1. An unknown name reads 0.
    static float axis(std::string_view name);
    static const std::vector<std::string>& padNames(); // may hold empty entries
    static Vector3 acceleration() { return {}; }

    // What the window and the walks feed. It counts from the next `beginFrame` on; a press shorter than a frame is
    // stretched over two.
    enum class Stick { LeftX, LeftY, RightX, RightY, DPadX, DPadY, LeftTrigger, RightTrigger, COUNT };
    static void feedMouse(Vector2 position);
    static void feedMouseButton(int button, bool down);
    static void feedWheel(float notches);
    static void feedFinger(long device, TouchPhase phase, Vector2 position); // device: any number that names the finger
    static void feedKey(Key key, bool down, std::string text = {});
    static void feedComposition(std::string text);
    static void feedStick(Stick stick, float value);
    static void setPadNames(std::vector<std::string> names);
    static void setMode(bool mouse);
    static void releaseAll(); // the window was hidden or lost the keyboard
    // A press that `holdsBack` wants to wait comes in a later frame, and what its finger or button does next after it:
    // at the place that it was given meanwhile.
    static void beginFrame(bool (*holdsBack)(Vector2& at, bool isNew) = nullptr);
    static void reset(); // as at the start
};

}
