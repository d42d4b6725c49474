#pragma once
#include "engine/Stream.h"

namespace Common {

// What screens do with the platform's game service. Nothing happens before somebody subscribes.
class SocialServiceUpdater {
public:
    static engine::Stream<engine::Unit> logout(); // over two seconds later
};

}
