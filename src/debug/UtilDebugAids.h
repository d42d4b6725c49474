#pragma once
#include "battle/Util.h"
#include "engine/Stream.h"
#include "engine/widgets/Gui.h"

// What developers put into their own panels.

// How full something is, and how full it has been.
class Util::CountMonitor {
public:
    explicit CountMonitor(int cap) : capacity(cap) {}
    void update(int cur, int cap) {
        current = cur;
        peak = std::max(peak, cur);
        capacity = cap;
    }
    std::string toString() const;

    int current = 0, capacity = 0, peak = 0;
};

class Util::FPSCounter {
public:
    static constexpr int BufferSize = 5;
    static const engine::Reactive<float>& Current(); // over the last frames, from the first call on
};

// Hands out rectangles side by side, or one below the other, and draws into them.
class Util::IncRect {
public:
    enum class IncMode { Vertical, Horizontal };

    IncRect(float x, float y, float w, float h, float i, IncMode mode)
        : Mode(mode), Current{x, y, w, h}, inc_(i), default_(Current) {}

    IncMode Mode;
    engine::Rect Current;
    engine::Rect Rect(); // the current one; then goes on
    void nextLine(float size);

    void GUIBox(const std::string& text);
    void GUIBox(const std::string& title, const std::string& text, float ratio); // `ratio`: the title's part
    void GUIBox(const std::vector<std::string>& texts);
    bool GUIBtn(const std::string& text);
    // The button is the left part, with the title, or the right one, with the text.
    bool GUIBtn(const std::string& title, const std::string& text, float ratio, bool left);
    bool GUIBtnEx(const std::vector<std::string>& texts); // the first is the button

private:
    float inc_;
    engine::Rect default_;
};
