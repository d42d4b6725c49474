#pragma once
#include "base/Hash.h"
#include "engine/Routine.h"
#include "scenario/stage/ScenarioNode.h"

namespace engine {
class Animator;
class Renderer;
class Texture2D;
}
namespace Scenario::Character {
class Avatar;
}

namespace Scenario {

// A staged cut-in: carries the scene's camera and one or two figures into a clip, and home again when that has ended or
// somebody taps. It has a node for each of them in the clip, and one to travel on.
class EffectiveStage : public PageCommon::NodeAccessor {
public:
    using Avatars = std::vector<std::shared_ptr<Character::Avatar>>;
    using Node = engine::Ref<PageCommon::ScenarioNode>;
    using Test = std::function<bool()>;

    engine::Serial AnimHandle; // of the play, kept by who waits for it

    EffectiveStage();
    ~EffectiveStage() override;

    void setup(engine::Camera* targetCamera, PageCommon::ScenarioNode* targetCamNode, Test onNext);
    engine::Stream<engine::Unit> setActor(Avatars avatars, const std::vector<base::Hash>& exActIds); // and name plates
    void addAnim(int target, const std::string& state); // a motion that the clip asks for by its number
    void clearAnim(int target);
    engine::Stream<engine::Unit> play();
    void release(); // everybody goes home

    // For the clip.
    void onPlayMotion0(int state) { playMotion(0, state); }
    void onPlayMotion1(int state) { playMotion(1, state); }
    void onAnimEnd() { isPlaying_ = false; }

    void destroyed() override { release(); }
    void fields(engine::Fields& f) override;

private:
    class Transporter;
    class CameraTransporter;
    class CharaTransporter;
    class LookAt;
    struct Plate {
        std::vector<engine::Ref<engine::Renderer>> aliasRender, nameRender;
        void setup(const std::vector<engine::Ref<engine::Texture2D>>& textures) const;
        void fields(engine::Fields& f);
    };
    struct Actor {
        std::shared_ptr<Character::Avatar> body;
        std::vector<std::string> animState_;
    };

    void playMotion(size_t actor, int state);
    engine::Routine playing(engine::Observer<engine::Unit> observer, engine::CancelFlag cancel);
    engine::Routine transport(bool toAnim, engine::CancelFlag cancel);

    engine::Ref<engine::Animator> anim_;
    engine::Ref<engine::Camera> animCamera_, transCamera_;
    Node animCameraNode_, transCameraNode_;
    std::vector<Node> animLookatNode_, animCharaNode_, transLookatNode_, transCharaNode_;
    Plate plate_;
    float transSec_ = 0.5f; // of each way
    Test onNext_;
    std::vector<std::unique_ptr<Transporter>> transporters_; // camera, figures, where they look
    std::vector<Actor> avatar_;
    bool isPlaying_ = false;
};

}
