#include "engine/widgets/Opening.h"
#include "engine/Time.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Graphic.h"

namespace engine {
namespace {

// A window that is switched off while it closes would keep every press for ever. What takes longer counts no more.
constexpr double LongestOpening = 3;

struct Entry {
    Opening* opening;
    double since;
};
std::vector<Entry>& entries() {
    static std::vector<Entry> all;
    return all;
}

std::vector<Opening*> openings() {
    std::vector<Opening*> underWay;
    for (const Entry& entry : entries())
        if (Time::unscaledTime() - entry.since < LongestOpening) underWay.push_back(entry.opening);
    return underWay;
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
    entries().push_back({this, Time::unscaledTime()});
}
Opening::~Opening() {
    std::erase_if(entries(), [this](const Entry& entry) { return entry.opening == this; });
}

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
    if (isNew) last = at;
    lastTime = now; // also while one waits: the next is a second one from when it has landed
    const EventSystem* system = EventSystem::current();
    // Time stands under an error's dialog: what opens there may never end, and the dialog has to get its press.
    const bool isStanding = Time::timeScale() <= 0;
    if (!system || isStanding || isSecond || (isNew && (openings().empty() || aim.isWaiting()))) return false;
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
