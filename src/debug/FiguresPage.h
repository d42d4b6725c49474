#pragma once
#include "avatar/ModelMode.h"
#include "engine/Component.h"
#include "engine/Math.h"

namespace Common::Avatar {
class AvatarBuilder;
class MirelAvatarProvider;
}
namespace engine {
class Camera;
class Text;
}

namespace Debug {

// The characters as all screens show them. Lists what is seen of the one in the middle of the picture, and has a button
// for each thing that they can do.
class FiguresPage : public engine::Component {
public:
    using Builder = Common::Avatar::AvatarBuilder;
    using Mode = Common::Avatar::AvatarModelMode;

    void started() override;
    void eachUpdate() override;
    void immediateGui() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    using Strings = std::vector<std::string>;
    struct Button {
        const char* name;
        void (*press)(FiguresPage&);
    };
    static const std::vector<Button>& buttons();

    Common::Avatar::MirelAvatarProvider* her() const; // in the middle; null while she comes
    engine::Routine showAll(Mode mode);
    engine::Routine showUnit(Mode mode);
    void clear();
    void play(const std::string& state);
    void nextFace();
    void tellWhatIsSeen();
    void look(float turn, float height, float distance);
    void placeCamera();

    // What is tried, and told below the picture.
    engine::Routine compareBuilds();
    engine::Routine loadOften();
    engine::Routine countEnds();
    engine::Routine speak();
    engine::Routine blink();
    engine::Routine followBall();
    engine::Routine special();
    engine::Routine fades();
    engine::Routine refuse();
    engine::Routine loadInto(std::shared_ptr<Builder> builder, std::string costume);
    void note(const std::string& line);

    engine::Ref<engine::Text> state_, notes_;
    engine::Ref<engine::Camera> camera_;
    std::vector<std::shared_ptr<Builder>> builders_;
    size_t middle_ = 0;
    Mode mode_ = Mode::Home;
    int face_ = 0;
    float turn_ = 0, height_ = 0.62f, distance_ = 6.1f;
    Strings lines_;
    std::string loadFault_;
};

}
