#pragma once
#include "core/ComponentEx.h"

namespace UI {
class UITextEx;
}
namespace engine {
class Animator;
}

namespace Scenario {

// A caption that comes in and leaves after some seconds.
class EffectiveTitle : public ComponentEx {
public:
    engine::Serial AnimHandle; // who shows it keeps the stream here

    engine::Stream<engine::Unit> play(const std::string& message, float seconds); // in at once, out with the stream
    void release();                                                               // leaves now
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UITextEx> text_;
    engine::Ref<engine::Animator> anim_;
    bool isPlaying_ = false;
};

}
