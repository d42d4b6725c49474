#pragma once
#include "engine/Object.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

// A panel that comes over the briefing. While it isn't there, nothing in it can be pressed.
struct SidePanel {
    engine::Ref<engine::Animator> anim_; // with "Visible" and "ReVisible", beside a canvas group
    bool visible_ = false;
    float lastViewPos_ = 0; // of its list

    void setVisible(bool visible) {
        if (visible && visible_) anim_->setTrigger("ReVisible");
        visible_ = visible;
        anim_->setFlag("Visible", visible);
        if (auto* group = anim_->object()->get<engine::CanvasGroup>()) group->setTakesHits(visible);
    }
    void setVisibleAtOnce(bool visible) {
        setVisible(visible);
        anim_->play(visible ? "Idle" : "Hidden", 0, 0);
    }
};

}
