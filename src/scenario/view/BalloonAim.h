#pragma once
#include "core/ComponentEx.h"
#include "engine/RectTransform.h"

namespace Scenario {

// Beside a message window: its balloon rests on the window's lower edge, beneath who speaks, and her name and the tail
// stand below her head. They go with her when she or the camera moves, as little as it takes.
class BalloonAim : public ComponentEx {
public:
    void aim(engine::Transform* head); // null: nobody can be seen, and it stays in the middle
    void release();                    // a script moves the window: all stands as the template has it

    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    bool findHead(float& x) const; // in the window's space
    void place();
    std::vector<engine::RectTransform*> parts() const; // what is moved

    engine::Ref<engine::RectTransform> balloon_, plate_;
    std::vector<engine::Ref<engine::RectTransform>> tails_;
    std::vector<engine::Vector2> rest_; // where the parts stood before
    engine::Ref<engine::Transform> head_;
    engine::Vector2 size_; // that it was placed with
    float x_ = 0, plateX_ = 0, tailX_ = 0;
    bool isAimed_ = false;
};

}
