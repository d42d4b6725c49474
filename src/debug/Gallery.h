#pragma once
#include "engine/Component.h"
#include "engine/widgets/PointerEvent.h"

namespace engine {
class Text;
class Mesh;
class RenderTexture;
}

namespace Debug {

// A page that holds every widget of the engine and tells what it received. People look at it, and a walk works it.
class Gallery : public engine::Component {
public:
    void created() override;
    void eachUpdate() override;
    void immediateGui() override;

    void tell(const std::string& what); // the last things that happened, newest first

private:
    engine::Ref<engine::Text> report_, fingers_;
    engine::Ref<engine::Transform> model_;
    std::vector<std::string> lines_;
    int pressed_ = 0;
};

}
