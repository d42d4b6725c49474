#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Animator;
}

namespace BattleUI {

// A mark that follows a character who has to be careful.
class UIInvActWarn : public ComponentEx {
public:
    void show();
    void hide(); // fades out, and goes
    void update(float dt);

    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> bodyTemplate_;
    engine::Vector2 rotRate_{30, 30};
    float fadeHL_ = 0.1f; // in which it goes half of its way
    engine::Ref<engine::Animator> body_;
    engine::Vector2 tgtPos_;
};

}
