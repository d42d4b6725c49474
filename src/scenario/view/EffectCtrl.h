#pragma once
#include "core/ComponentEx.h"
#include <optional>
#include <variant>

namespace engine {
class Animator;
}

namespace Scenario {

// On an effect that scripts switch, and whose animator they steer.
class EffectCtrl : public ComponentEx {
public:
    struct Param {
        struct Anim {
            std::string key;
            std::variant<std::monostate, bool, int, float> value; // none: a trigger
        };
        std::optional<bool> active;
        std::optional<Anim> anim;
    };

    void ctrl(const Param& prm);
    void ctrlAnim(const Param::Anim& anim);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::Object> root_;
};

}
