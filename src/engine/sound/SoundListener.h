#pragma once
#include "engine/Component.h"

namespace engine {

// The ear. Of several the one that was enabled last counts.
class SoundListener final : public Component {
public:
    static constexpr bool Scripted = false;
    void enabled() override;
    void disabled() override;
};

}
