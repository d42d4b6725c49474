#pragma once
#include "engine/Component.h"

namespace engine {
class Text;
}

namespace Debug {

// Shows the children of a template one after another, and writes their names. "Next" leads on.
class Showcase : public engine::Component {
public:
    void started() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    void show(int index);

    std::string template_;
    engine::Ref<engine::Text> report_;
    engine::Ref<engine::Object> shown_;
    int index_ = 0;
};

// Turns its object once in two seconds.
class Turner : public engine::Component {
public:
    void eachUpdate() override;
};

}
