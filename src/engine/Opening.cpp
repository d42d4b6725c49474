#include "engine/Opening.h"
#include "engine/Canvas.h"
#include "engine/EventSystem.h"
#include "engine/Graphic.h"
#include "engine/Screen.h"
#include "engine/Time.h"

namespace engine {
namespace {

std::vector<Opening*>& openings() {
    static std::vector<Opening*> all;
    return all;
}

// What the press that waits was aimed at: that may still move.
struct Aim {
    Ref<Graphic> graphic;
    Vector3 local;
    int64_t frame = -1; // when it was last asked about
    bool isWaiting() const { return graphic && Time::frame() - frame <= 1; }
    Vector2 place() const {
        return worldToScreen(graphic->transform()->toWorld().point(local), graphic->canvas()->worldCamera());
    }
};

}

Opening::Opening(Transform* root, std::function<void(bool isOpen)> switchHits, Side side)
    : root_(root), switchHits_(std::move(switchHits)), side_(side) {
    openings().push_back(this);
}
Opening::~Opening() { std::erase(openings(), this); }

bool Opening::isAmong(const Hit& hit) {
    return hit.object && std::ranges::any_of(openings(), [&](const Opening* each) {
               return each->root_ && hit.object->transform()->isBelow(each->root_) == (each->side_ == Side::Below);
           });
}

bool Opening::holdsBack(Vector2& at, bool isNew) {
    static Aim aim;
    static Vector2 last;
    static double lastTime = -1;
    const double now = Time::unscaledTime();
    const bool isSecond =
        isNew && now >= lastTime && now - lastTime < 1 && distance(at, last) < float(Screen::height()) / 20;
    if (isNew) last = at, lastTime = now;
    const EventSystem* system = EventSystem::current();
    if (!system || isSecond || (isNew && (openings().empty() || aim.isWaiting()))) return false;
    if (!isNew && aim.isWaiting()) at = aim.place();

    const auto switchAll = [](bool isOpen) {
        for (Opening* each : openings())
            if (each->root_) each->switchHits_(isOpen);
    };
    switchAll(true);
    const Hit hit = system->hitFirst(at);
    switchAll(false);
    const bool waits = isAmong(hit);
    if (waits && isNew) aim = {hit.graphic, hit.graphic->transform()->toLocal().point(hit.world)};
    aim.frame = waits ? Time::frame() : -1;
    return waits;
}

}
