#pragma once
#include "engine/Math.h"
#include "engine/Ref.h"
#include <functional>

namespace engine {

class Transform;
struct Hit;

// What comes in and takes no hits yet. A press that would land below its root waits until it does, so that a quick
// player's tap counts. The second press on one place doesn't wait: it was meant for what was there before.
class Opening {
public:
    Opening(Transform* root, std::function<void(bool takesHits)> switchHits);
    Opening(const Opening&) = delete;
    ~Opening();
    // A press that nobody has got yet. While it waits it follows what it was aimed at.
    static bool holdsBack(Vector2& at, bool isNew);

private:
    static bool isAmong(const Hit& hit);

    Ref<Transform> root_;
    std::function<void(bool)> switchHits_;
};

}
