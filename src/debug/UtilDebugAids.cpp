#include "debug/UtilDebugAids.h"
#include "base/Format.h"
#include "engine/Time.h"
#include <deque>
#include <numeric>

using engine::Gui;

std::string Util::CountMonitor::toString() const {
    return base::format("{0}/{1} Peak:{2}", current, capacity, peak) + (peak < capacity ? "" : " - Warning!!");
}

const engine::Reactive<float>& Util::FPSCounter::Current() {
    static engine::Reactive<float> current;
    static engine::Subscription frames; // a new world needs a new one
    static std::deque<float> deltas;
    if (frames.isDisposed()) {
        deltas.clear();
        frames = engine::everyUpdate().subscribe([](engine::Unit) {
            deltas.push_back(engine::Time::delta());
            if (deltas.size() < BufferSize) return;
            current = BufferSize / std::accumulate(deltas.begin(), deltas.end(), 0.0f);
            deltas.pop_front();
        });
    }
    return current;
}

engine::Rect Util::IncRect::Rect() {
    const engine::Rect rect = Current;
    (Mode == IncMode::Horizontal ? Current.x : Current.y) += inc_;
    return rect;
}

void Util::IncRect::nextLine(float size) {
    (Mode == IncMode::Horizontal ? default_.y : default_.x) += size;
    Current = default_;
}

static std::pair<engine::Rect, engine::Rect> split(engine::Rect rect, float ratio) {
    const float left = rect.width * ratio;
    return {{rect.x, rect.y, left, rect.height}, {rect.x + left, rect.y, rect.width - left, rect.height}};
}

void Util::IncRect::GUIBox(const std::string& text) { Gui::box(Rect(), text); }

void Util::IncRect::GUIBox(const std::string& title, const std::string& text, float ratio) {
    auto [left, right] = split(Rect(), ratio);
    Gui::box(left, title);
    Gui::box(right, text);
}

bool Util::IncRect::GUIBtn(const std::string& text) { return Gui::button(Rect(), text); }

bool Util::IncRect::GUIBtn(const std::string& title, const std::string& text, float ratio, bool isLeft) {
    auto [left, right] = split(Rect(), ratio);
    if (isLeft) {
        Gui::box(right, text);
        return Gui::button(left, title);
    }
    Gui::box(left, title);
    return Gui::button(right, text);
}

// Equal parts; the first may be a button.
static bool drawParts(engine::Rect rect, const std::vector<std::string>& texts, bool hasButton) {
    bool isPressed = false;
    rect.width /= float(texts.size());
    for (const std::string& text : texts) {
        if (hasButton && &text == &texts.front())
            isPressed = Gui::button(rect, text);
        else
            Gui::box(rect, text);
        rect.x += rect.width;
    }
    return isPressed;
}

void Util::IncRect::GUIBox(const std::vector<std::string>& texts) {
    if (!texts.empty()) drawParts(Rect(), texts, false);
}
bool Util::IncRect::GUIBtnEx(const std::vector<std::string>& texts) {
    return !texts.empty() && drawParts(Rect(), texts, true);
}
