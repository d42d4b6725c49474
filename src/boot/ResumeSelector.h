#pragma once
#include "engine/Stream.h"

namespace engine {
class Image;
}

// Puts other pictures in the place of some, by chance, for players who know the old ones. Their names stand in the
// constants that are packaged with the client.
class ResumeSelector {
public:
    static engine::Stream<engine::Unit> load(const std::vector<engine::Ref<engine::Image>>& images);
};
