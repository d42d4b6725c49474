#pragma once
#include "engine/Component.h"

namespace Sound {

// The voices of the characters. There is none yet.
class MirelVoicePlayer : public engine::Component {
public:
    static engine::Ref<MirelVoicePlayer> Instance() { return nullptr; }
    void setup() {}
    void setVolume(float) {}
    void setEnable(bool) {}
    void setBusAnalyzer(bool) {}
};

}
