#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"

class UnitBase;

// Lets a character walk ahead for two seconds, in a film.
class PlayerUnitDemoMove : public engine::Component {
public:
    void play();
    void end() { isEnd_ = true; } // with the next frame

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine playMain();

    engine::Ref<UnitBase> target_;
    bool isEnd_ = false;
};
