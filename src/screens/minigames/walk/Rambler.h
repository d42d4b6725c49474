/*
 * Declares the two halves of a walking scene: Stage, which owns the scrolling layers and moves
 * them every frame, and Body, which the script talks to. Body makes the Stage from a template in
 * setup and passes the script's wishes for the scenery on to it. What Body changes on avatars that
 * aren't its own it notes down, and delete_ puts it back.
 */
#pragma once
#include "engine/Math.h"
#include "engine/Stream.h"
#include "scenario/stage/NodeManager.h"
#include "screens/minigames/MiniGame.h"

namespace Common::UI {
class RichLoopAnim;
}
namespace engine {
class Animator;
class Renderer;
}

// A scene in which somebody walks: what lies behind her scrolls by.
namespace Scenario::MiniGame::Rambler {

// An animator and the key by which the script calls it; several may share a key.
struct Anim {
    engine::Ref<engine::Animator> anim;
    std::string key;
    void fields(engine::Fields& f);
};

class Stage : public PageCommon::NodeManager {
public:
    struct BG {
        engine::Ref<engine::Renderer> renderer;
        engine::Vector2 turningPoint; // where each axis begins anew
        engine::Vector2 speed;        // textures a second
        void fields(engine::Fields& f);
    };
    // Null if there is no such layer or it has no renderer. The pointer leads into bgList_ and
    // holds as long as that list isn't resized.
    BG* layer(int index);
    const std::vector<Anim>& AnimList() const { return animList_; }
    void setBgTexture(int index, const std::string& name);
    void setBgSpeed(int index, engine::Vector2 speed, float seconds);
    void setBgColor(int index, engine::Colour colour, float seconds);
    void playLoopAnim(bool isPlaying);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<BG> bgList_;
    // Kept apart by kind, so that a layer can change its colour and its speed at the same time,
    // while a second change of colour replaces the first.
    std::map<int, engine::Serial> textureDisp_, scrollDisp_, colorDisp_; // of each layer
    engine::Ref<Common::UI::RichLoopAnim> loopAnim_;
    std::vector<Anim> animList_;
};

class Body : public Base {
public:
    static constexpr const char* BINDER_PREFIX = "rambler_";

    void setup(ScenarioPlayer* player) override;
    void delete_() override;
    std::string BindName() const override { return "MiniGame_Rambler"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void fields(engine::Fields& f) override;

private:
    struct LetterBox {
        engine::Ref<engine::RectTransform> rt;
        float min = 0, max = 0; // its size while it is out, and in
        bool isHeight = true;   // that changes
        void fields(engine::Fields& f);
    };
    // Moves all bars together, from whatever size they have now.
    void playLetterBox(bool isIn, float seconds);
    void setupAvatar(base::Hash who);
    void resetAvatar(base::Hash who);
    void animSetTrigger(const std::string& key, const std::string& trigger);

    engine::Ref<engine::Object> stageTemplate_;
    std::vector<LetterBox> letterBox_;
    std::map<size_t, engine::Serial> barDisp_; // of each bar
    std::vector<Anim> animList_;
    // The head weight that setupAvatar gives to an avatar while she walks.
    float avatarWeightHead_ = 0.3f;
    engine::Ref<Stage> stage_;
    std::map<base::Hash, float> avatarHeadWeght_; // as it was
};

}
