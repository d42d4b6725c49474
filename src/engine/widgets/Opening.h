#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"
#include <functional>

namespace engine {

class Transform;
struct Hit;

// What comes in and takes no hits yet, or goes and still covers what lies behind. A press that would land there waits
// until it can, so that a quick player's tap counts. The second press on one place doesn't wait: it was meant for what
// was there before.
class Opening {
public:
    enum class Side { Below, Behind }; // what opens: all below the root, or everything else
    Opening(Transform* root, std::function<void(bool isOpen)> switchHits, Side side = Side::Below);
    Opening(const Opening&) = delete;
    ~Opening();
    // A press that nobody has got yet. While it waits it follows what it was aimed at.
    static bool holdsBack(Vector2& at, bool isNew);

private:
    static bool isAmong(const Hit& hit);

    Ref<Transform> root_;
    std::function<void(bool)> switchHits_;
    Side side_;
};

}
