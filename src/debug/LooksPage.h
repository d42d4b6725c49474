#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"

namespace Common {
class EffectBody;
}
namespace engine {
class Text;
}

namespace Debug {

// Plays the effects that all battles share, again and again, and throws cartridges.
class LooksPage : public engine::Component {
public:
    void started() override;
    void eachLateUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine show();

    engine::Ref<engine::Text> report_;
    std::vector<engine::Ref<Common::EffectBody>> effects_;
};

}
