#pragma once
#include "core/ComponentEx.h"

// What flashes over the briefing when a battle begins.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::SubmitFx {

class Body : public ComponentEx {
public:
    void setup(std::function<void()> onComplete) { onComplete_ = std::move(onComplete); }
    void _AnimEv_EndFx(); // its clip is over
    void fields(engine::Fields& f) override;

private:
    std::function<void()> onComplete_;
};

class Handler : public ComponentEx {
public:
    void show(std::function<void()> onComplete);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> bodyPrefab_, body_;
};

}
