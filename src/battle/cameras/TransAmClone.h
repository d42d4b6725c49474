#pragma once
#include "battle/control/StopDisposable.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Material;
class Mesh;
}

enum class TransAmEffectType : int { Add, Noize, Alpha };

// An after-image of a character. It stays where she was.
class TransAmClone : public ComponentEx {
public:
    using EffectType = TransAmEffectType;
    static constexpr const char* SHADER_NAME = "Mirel/Mirel_Toon_Line_01_Shiny_Battle_Clone_Add";

    void setup();
    engine::Stream<engine::Unit> play(engine::Mesh* mesh, EffectType type, engine::Colour color, float keep,
                                      StopHandle stop); // the mesh becomes its own
    int Turn() const { return turn_; }                  // another one with each play
    void stop() { ++turn_; }

    void destroyed() override;

private:
    void setEffectType(EffectType type);
    void show(engine::Colour color, float ratio);

    engine::Ref<engine::Material> material_;
    engine::Ref<engine::Mesh> mesh_;
    int turn_ = 0;
};
