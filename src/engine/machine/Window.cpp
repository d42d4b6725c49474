#include "engine/machine/Window.h"
#include "engine/Pace.h"
#include "engine/Time.h"
#include "engine/World.h"
#include "engine/drawing/Picture.h"
#include "engine/files/Preferences.h"
#include "engine/machine/Device.h"
#include "engine/machine/Input.h"
#include "engine/machine/Screen.h"
#include "engine/machine/Walk.h"
#include <SDL2/SDL.h>
#include <array>
#include <cmath>
#include <stdexcept>

namespace engine {
namespace {

Key keyOf(SDL_Keycode code) {
    if (code > 0 && code < 128) return Key(code); // letters and signs have the same numbers
    switch (code) {
    case SDLK_UP: return Key::UpArrow;
    case SDLK_DOWN: return Key::DownArrow;
    case SDLK_LEFT: return Key::LeftArrow;
    case SDLK_RIGHT: return Key::RightArrow;
    case SDLK_INSERT: return Key::Insert;
    case SDLK_HOME: return Key::Home;
    case SDLK_END: return Key::End;
    case SDLK_PAGEUP: return Key::PageUp;
    case SDLK_PAGEDOWN: return Key::PageDown;
    case SDLK_CAPSLOCK: return Key::CapsLock;
    case SDLK_LSHIFT: return Key::LeftShift;
    case SDLK_RSHIFT: return Key::RightShift;
    case SDLK_LCTRL: return Key::LeftControl;
    case SDLK_RCTRL: return Key::RightControl;
    case SDLK_LALT: return Key::LeftAlt;
    case SDLK_RALT: return Key::RightAlt;
    case SDLK_LGUI: return Key::LeftMeta;
    case SDLK_RGUI: return Key::RightMeta;
    case SDLK_AC_BACK: return Key::Escape;
    case SDLK_KP_PERIOD: return Key::KeypadPeriod;
    case SDLK_KP_DIVIDE: return Key::KeypadDivide;
    case SDLK_KP_MULTIPLY: return Key::KeypadMultiply;
    case SDLK_KP_MINUS: return Key::KeypadMinus;
    case SDLK_KP_PLUS: return Key::KeypadPlus;
    case SDLK_KP_ENTER: return Key::KeypadEnter;
    case SDLK_KP_EQUALS: return Key::KeypadEquals;
    case SDLK_KP_0: return Key::Keypad0;
    default: break;
    }
    if (code >= SDLK_KP_1 && code <= SDLK_KP_9) return Key(int(Key::Keypad1) + int(code - SDLK_KP_1));
    if (code >= SDLK_F1 && code <= SDLK_F12) return Key(int(Key::F1) + int(code - SDLK_F1));
    return Key::None;
}

// Where letters aren't Latin, a key is told by its place.
Key keyOf(const SDL_Keysym& key) {
    const Key found = keyOf(key.sym);
    const bool isLetter = key.scancode >= SDL_SCANCODE_A && key.scancode <= SDL_SCANCODE_Z;
    return found == Key::None && isLetter ? Key('a' + int(key.scancode - SDL_SCANCODE_A)) : found;
}

// --- where it opens

enum class Extent { Part, Maximised, Full };

constexpr const char *ExtentKey = "WindowExtent", *BeforeKey = "WindowExtentBefore";
constexpr const char* PlaceKeys[] = {"WindowX", "WindowY", "WindowWidth", "WindowHeight"}; // while it is Part

int overlap(const SDL_Rect& a, const SDL_Rect& b) {
    SDL_Rect both;
    return SDL_IntersectRect(&a, &b, &both) ? both.w * both.h : 0;
}

// On a wide display the game is wide.
SDL_Rect firstPlace(const SDL_Rect& display) {
    constexpr float Share = 0.85f, Form = 16 / 9.f;
    const bool isUpright = display.h > display.w;
    const float length = float(isUpright ? display.h : display.w) * Share;
    const float least = float(isUpright ? display.w : display.h) * Share;
    const int longSide = int(std::min(length, least * Form)), shortSide = int(std::min(length / Form, least));
    const int width = isUpright ? shortSide : longSide, height = isUpright ? longSide : shortSide;
    return {display.x + (display.w - width) / 2, display.y + (display.h - height) / 2, width, height};
}

// As it was left, as far as one of today's displays has room.
SDL_Rect placeOnDisplays() {
    std::vector<SDL_Rect> displays;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); i++)
        if (SDL_Rect display; !SDL_GetDisplayUsableBounds(i, &display)) displays.push_back(display);
    if (displays.empty()) displays.push_back({0, 0, 1280, 720});
    const auto stored = [](int i) { return Preferences::getInt(PlaceKeys[i]); };
    SDL_Rect place{stored(0), stored(1), stored(2), stored(3)};
    if (place.w <= 0 || place.h <= 0) return firstPlace(displays.front());
    const SDL_Rect& display =
        *std::ranges::max_element(displays, {}, [&](const SDL_Rect& each) { return overlap(each, place); });
    place.w = std::min(place.w, display.w);
    place.h = std::min(place.h, display.h);
    place.x = std::clamp(place.x, display.x, display.x + display.w - place.w);
    place.y = std::clamp(place.y, display.y, display.y + display.h - place.h);
    return place;
}

}

struct Window::Parts {
    SDL_Window* window = nullptr;
    SDL_GLContext context = nullptr;
    std::map<SDL_JoystickID, SDL_GameController*> pads;
    bool hidden = false, isAway = false;
    Extent before = Extent::Part; // the display was filled
    bool synchronised = true;
    SDL_Rect written{};
    SDL_Point fitted{};        // the drawable size that the screen was set for
    std::array<int, 5> seen{}; // its extent and place, for the next start
    double seenAt = 0;
    bool isRemembered = false;

    // Where the screen's picture lies in the window, in the device's pixels.
    Rect picture() const {
        int width, height;
        SDL_GL_GetDrawableSize(window, &width, &height);
        float scale = std::min(float(width) / float(Screen::width()), float(height) / float(Screen::height()));
        Vector2 size = Screen::size() * scale;
        return {std::floor((float(width) - size.x) / 2), std::floor((float(height) - size.y) / 2), size.x, size.y};
    }
    Vector2 toScreen(float x, float y) const { // shares of the window, from its top left
        int width, height;
        SDL_GL_GetDrawableSize(window, &width, &height);
        Rect p = picture();
        return {(x * float(width) - p.x) / p.width * float(Screen::width()),
                ((1 - y) * float(height) - p.y) / p.height * float(Screen::height())};
    }
    Vector2 mouse(int x, int y) const {
        int width, height;
        SDL_GetWindowSize(window, &width, &height);
        return toScreen((float(x) + 0.5f) / float(width), (float(y) + 0.5f) / float(height));
    }
    Vector2 toWindow(Vector2 screen) const { // the other way, in the window's own units
        int width, height, drawnWidth, drawnHeight;
        SDL_GetWindowSize(window, &width, &height);
        SDL_GL_GetDrawableSize(window, &drawnWidth, &drawnHeight);
        Rect p = picture();
        return {(p.x + screen.x / float(Screen::width()) * p.width) / float(drawnWidth) * float(width),
                (1 - (p.y + screen.y / float(Screen::height()) * p.height) / float(drawnHeight)) * float(height)};
    }
    // The screen has the window's own pixels, with a short side on which pages can be read. Beyond 21:9 bars remain.
    void fit() {
        constexpr float Longest = 21 / 9.f, LeastShortSide = 720;
        SDL_Point now;
        SDL_GL_GetDrawableSize(window, &now.x, &now.y);
        if (now.x <= 0 || now.y <= 0 || (now.x == fitted.x && now.y == fitted.y)) return;
        fitted = now;
        Vector2 size{float(now.x), float(now.y)};
        size = {std::min(size.x, size.y * Longest), std::min(size.y, size.x * Longest)};
        size = size * std::max(1.f, LeastShortSide / std::min(size.x, size.y));
        Screen::setDeviceSize(int(std::round(size.x)), int(std::round(size.y)));
    }
    Extent extent() const {
        const Uint32 flags = SDL_GetWindowFlags(window);
        return flags & SDL_WINDOW_FULLSCREEN  ? Extent::Full
               : flags & SDL_WINDOW_MAXIMIZED ? Extent::Maximised
                                              : Extent::Part;
    }
    void switchFull() {
        const Extent now = extent();
        SDL_SetWindowFullscreen(window, now == Extent::Full ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
        if (now == Extent::Full && before == Extent::Maximised) SDL_MaximizeWindow(window);
        before = now;
    }
    // One that is maximised can learn its new size before it knows why.
    void remember() {
        constexpr double Settled = 0.3;
        std::array<int, 5> now{int(extent())};
        SDL_GetWindowPosition(window, &now[1], &now[2]);
        int left = 0, top = 0; // it opens with its frame at the place that it is given
        SDL_GetWindowBordersSize(window, &top, &left, nullptr, nullptr);
        now[1] -= left;
        now[2] -= top;
        SDL_GetWindowSize(window, &now[3], &now[4]);
        if (now != std::exchange(seen, now)) {
            seenAt = Time::realtime();
            isRemembered = false;
        }
        if (isRemembered || hidden || Time::realtime() - seenAt < Settled) return;
        isRemembered = true;
        Preferences::setInt(ExtentKey, now[0]);
        if (Extent(now[0]) == Extent::Full) Preferences::setInt(BeforeKey, int(before));
        for (size_t i = 0; i < 4 && Extent(now[0]) == Extent::Part; i++) Preferences::setInt(PlaceKeys[i], now[i + 1]);
    }
    void hide(bool now) {
        if (now && !hidden) Input::releaseAll();
        hidden = now;
    }
    // Friends who play with her are told nothing of a hidden window: her room would lose her.
    void tellAway() {
        if (const bool now = hidden && !Pace::isRealTime(); now != isAway) {
            isAway = now;
            if (World* world = World::InstanceOrNull()) world->tellPause(now);
        }
    }
    // An input method that is switched on takes arrows and letters, too.
    void letWrite() {
        const std::optional<Rect>& place = Input::writing();
        if (place.has_value() != (SDL_IsTextInputActive() == SDL_TRUE))
            place ? SDL_StartTextInput() : SDL_StopTextInput();
        if (!place) return;
        const Vector2 from = toWindow({place->x, place->y + place->height});
        const Vector2 to = toWindow({place->x + place->width, place->y});
        const SDL_Rect now{int(from.x), int(from.y), int(to.x - from.x), int(to.y - from.y)};
        if (SDL_RectEquals(&now, &written)) return;
        written = now;
        SDL_SetTextInputRect(&now);
    }
    void namePads() {
        std::vector<std::string> names;
        for (auto& [id, pad] : pads) names.push_back(SDL_GameControllerName(pad) ? SDL_GameControllerName(pad) : "");
        Input::setPadNames(names);
    }
    void handle(const SDL_Event& event);
};

Window* Window::open(const std::string& title) {
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_VIDEO_X11_FORCE_EGL, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str()); // what the desktop calls it, such as where it sets the loudness
    setenv("SDL_VIDEO_X11_WMCLASS", title.c_str(), 0);
    setenv("SDL_VIDEO_WAYLAND_WMCLASS", title.c_str(), 0);
    if (SDL_Init(SDL_INIT_VIDEO | SDL_INIT_GAMECONTROLLER)) return nullptr;
    if (!getenv("SDL_VIDEODRIVER") && std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen") {
        SDL_Quit(); // there is no display, and it would draw where nobody sees it
        return nullptr;
    }
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const SDL_Rect place = placeOnDisplays();
    const auto extent = Extent(Preferences::getInt(ExtentKey));
    const Uint32 flags = extent == Extent::Full        ? SDL_WINDOW_FULLSCREEN_DESKTOP
                         : extent == Extent::Maximised ? SDL_WINDOW_MAXIMIZED
                                                       : 0;
    auto* parts = new Parts;
    if (extent == Extent::Full) parts->before = Extent(Preferences::getInt(BeforeKey));
    parts->window = SDL_CreateWindow(title.c_str(), place.x, place.y, place.w, place.h,
                                     SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI | flags);
    if (parts->window) parts->context = SDL_GL_CreateContext(parts->window);
    if (!parts->context) {
        const std::string reason = SDL_GetError();
        if (parts->window) SDL_DestroyWindow(parts->window);
        delete parts;
        SDL_Quit();
        throw std::runtime_error("the graphics driver has no OpenGL ES 3.0 (" + reason + ")");
    }
    SDL_GL_SetSwapInterval(1);
    gpu::adopt();
    device().graphics = gpu::deviceName();
    if (SDL_DisplayMode mode; !SDL_GetWindowDisplayMode(parts->window, &mode) && mode.refresh_rate > 0)
        device().refreshRate = float(mode.refresh_rate);
    device().clipboard = [] {
        char* text = SDL_GetClipboardText();
        std::string copy = text ? text : "";
        SDL_free(text);
        return copy;
    };
    device().setClipboard = [](const std::string& text) { SDL_SetClipboardText(text.c_str()); };
    auto* window = new Window;
    window->parts_ = parts;
    return window;
}

Window::~Window() {
    gpu::close();
    for (auto& [id, pad] : parts_->pads) SDL_GameControllerClose(pad);
    SDL_GL_DeleteContext(parts_->context);
    SDL_DestroyWindow(parts_->window);
    delete parts_;
    SDL_Quit();
}

void Window::Parts::handle(const SDL_Event& event) {
    switch (event.type) {
    case SDL_MOUSEMOTION: Input::feedMouse(mouse(event.motion.x, event.motion.y)); break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP: {
        if (event.button.button == SDL_BUTTON_X1) { // the mouse's own way back
            Input::feedKey(Key::Escape, event.type == SDL_MOUSEBUTTONDOWN);
            break;
        }
        int button = event.button.button == SDL_BUTTON_LEFT     ? 0
                     : event.button.button == SDL_BUTTON_RIGHT  ? 1
                     : event.button.button == SDL_BUTTON_MIDDLE ? 2
                                                                : -1;
        if (button < 0) break;
        Input::feedMouse(mouse(event.button.x, event.button.y));
        Input::feedMouseButton(button, event.type == SDL_MOUSEBUTTONDOWN);
        break;
    }
    case SDL_MOUSEWHEEL: {
        int x = 0, y = 0; // what lies below a resting mouse may have changed
        SDL_GetMouseState(&x, &y);
        Input::feedMouse(mouse(x, y));
        Input::feedWheel(event.wheel.preciseY);
        break;
    }
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        Input::feedFinger(long(event.tfinger.fingerId),
                          event.type == SDL_FINGERDOWN ? TouchPhase::Began
                          : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                       : TouchPhase::Moved,
                          toScreen(event.tfinger.x, event.tfinger.y));
        break;
    case SDL_KEYDOWN:
        if (const SDL_Keysym& key = event.key.keysym;
            key.sym == SDLK_F11 || (key.sym == SDLK_RETURN && key.mod & KMOD_ALT)) {
            if (!event.key.repeat) switchFull();
            break;
        }
        [[fallthrough]];
    case SDL_KEYUP: Input::feedKey(keyOf(event.key.keysym), event.type == SDL_KEYDOWN); break;
    case SDL_TEXTINPUT: Input::feedKey(Key::None, true, event.text.text); break;
    case SDL_TEXTEDITING: Input::feedComposition(event.edit.text); break;
    case SDL_CONTROLLERDEVICEADDED:
        if (SDL_GameController* pad = SDL_GameControllerOpen(event.cdevice.which))
            pads[SDL_JoystickInstanceID(SDL_GameControllerGetJoystick(pad))] = pad, namePads();
        break;
    case SDL_CONTROLLERDEVICEREMOVED:
        if (auto at = pads.find(event.cdevice.which); at != pads.end()) {
            SDL_GameControllerClose(at->second);
            pads.erase(at);
            namePads();
        }
        break;
    case SDL_CONTROLLERAXISMOTION: {
        float value = float(event.caxis.value) / 32767;
        if (std::abs(value) < 0.15f) value = 0;
        if (std::abs(value) > 0.98f) value = value < 0 ? -1 : 1;
        using Stick = Input::Stick;
        static constexpr Stick STICKS[] = {Stick::LeftX,  Stick::LeftY,       Stick::RightX,
                                           Stick::RightY, Stick::LeftTrigger, Stick::RightTrigger};
        if (event.caxis.axis >= 6) break;
        bool upwards = event.caxis.axis == SDL_CONTROLLER_AXIS_LEFTY || event.caxis.axis == SDL_CONTROLLER_AXIS_RIGHTY;
        Input::feedStick(STICKS[event.caxis.axis], upwards ? -value : value);
        break;
    }
    case SDL_CONTROLLERBUTTONDOWN:
    case SDL_CONTROLLERBUTTONUP: {
        bool down = event.type == SDL_CONTROLLERBUTTONDOWN;
        int button = event.cbutton.button;
        if (button == SDL_CONTROLLER_BUTTON_DPAD_UP || button == SDL_CONTROLLER_BUTTON_DPAD_DOWN)
            Input::feedStick(Input::Stick::DPadY, down ? (button == SDL_CONTROLLER_BUTTON_DPAD_UP ? 1.f : -1.f) : 0);
        else if (button == SDL_CONTROLLER_BUTTON_DPAD_LEFT || button == SDL_CONTROLLER_BUTTON_DPAD_RIGHT)
            Input::feedStick(Input::Stick::DPadX, down ? (button == SDL_CONTROLLER_BUTTON_DPAD_RIGHT ? 1.f : -1.f) : 0);
        else if (button < 20)
            Input::feedKey(Key(int(Key::JoystickButton0) + button), down);
        break;
    }
    case SDL_WINDOWEVENT:
        if (event.window.event == SDL_WINDOWEVENT_HIDDEN || event.window.event == SDL_WINDOWEVENT_MINIMIZED) hide(true);
        if (event.window.event == SDL_WINDOWEVENT_SHOWN || event.window.event == SDL_WINDOWEVENT_RESTORED) hide(false);
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Input::releaseAll();
        if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED || event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) {
            World* world = World::InstanceOrNull();
            if (world && !Walk::IsPlaying()) // a walk plays on by itself
                world->tellFocus(event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED);
        }
        break;
    default: break;
    }
}

bool Window::update() {
    SDL_Event event;
    bool open = true;
    while (SDL_PollEvent(&event)) {
        if (event.type == SDL_QUIT) open = false;
        parts_->handle(event);
    }
    parts_->fit();
    parts_->remember();
    parts_->tellAway();
    parts_->letWrite();
    if (Screen::verticalSync() != parts_->synchronised)
        SDL_GL_SetSwapInterval(parts_->synchronised = Screen::verticalSync());
    if (const bool isAwake = device().sleepTimeout == -1; isAwake == (SDL_IsScreenSaverEnabled() == SDL_TRUE))
        isAwake ? SDL_DisableScreenSaver() : SDL_EnableScreenSaver();
    return open;
}

bool Window::isHidden() const { return parts_->hidden; }
bool Window::isAway() const { return parts_->isAway; }

void Window::setIcon(const Picture& picture) {
    std::vector<uint8_t> rows; // SDL's begin at the top
    for (int y = picture.height; y-- > 0;)
        rows.insert(rows.end(), picture.at(0, y), picture.at(0, y) + picture.width * 4);
    SDL_Surface* icon = SDL_CreateRGBSurfaceWithFormatFrom(rows.data(), picture.width, picture.height, 32,
                                                           picture.width * 4, SDL_PIXELFORMAT_RGBA32);
    if (!icon) return;
    SDL_SetWindowIcon(parts_->window, icon);
    SDL_FreeSurface(icon);
}

void Window::show() {
    if (parts_->hidden) return;
    int width, height;
    SDL_GL_GetDrawableSize(parts_->window, &width, &height);
    Rect p = parts_->picture();
    gpu::showInWindow(Screen::target(), int(p.x), int(p.y), int(p.width), int(p.height), width, height);
    SDL_GL_SwapWindow(parts_->window);
}

}
