#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "screens/gacha/movie/Movie.h"
#include "ui/input/RectTransTransformer.h"

namespace engine {
class Animator;
class Camera;
}

// What comes before the first prize: a pin for each of them, whose colour hints at what it is.
namespace Pages::Frame::GachaTop::SubPages::Movie::Intro {

class PinNode3DBody : public ComponentEx {
public:
    bool visible = false;
    void update();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
};

class PinNode2DBody : public ComponentEx {
public:
    bool visible = false;
    void update();
    void _AnimEv_PlayChgFxSE(); // when an ordinary pin turns out to be more
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    std::string chgFxSe_;
    double lastChgFxSeTime_ = -1;
};

class PinNode : public ComponentEx {
public:
    enum class VisModeT { Normal, Rare, HiddenRare };
    struct Parts { // by look
        const std::vector<engine::Ref<PinNode3DBody>>& template3D;
        const std::vector<engine::Ref<PinNode2DBody>>& template2D;
        engine::RectTransform* root2D;
    };
    VisModeT VisMode = VisModeT::Normal;
    void setup(const ResultInfo* result, int chance); // null: there are fewer prizes than pins
    void setVisible(bool visible, const Parts& parts, const ::UI::RectTransTransformer& toOverlay,
                    const engine::Camera& camera);
    void call2DShowTiming();
    void update(const ::UI::RectTransTransformer& toOverlay, const engine::Camera& camera);

private:
    bool visible_ = false, hasPrize_ = false;
    engine::Ref<PinNode3DBody> body3D_;
    engine::Ref<PinNode2DBody> body2D_;
    engine::Vector3 wPos3D_;
};

class PinRoot : public ComponentEx {
public:
    void setup(const std::vector<ResultInfo>& results);
    void show(int index, bool visible);
    void hide();
    void call2DShowTiming();
    void update();
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<PinNode3DBody>> template3D_;
    std::vector<engine::Ref<PinNode2DBody>> template2D_;
    engine::Ref<engine::Camera> cam3D_;
    engine::Ref<engine::RectTransform> root2D_;
    std::vector<engine::Ref<PinNode>> nodes_; // in the order of the prizes
    std::optional<::UI::RectTransTransformer> rtt_;
};

class Root : public ComponentEx {
public:
    bool IsPlayEnded = false;
    void play(ResultInfos results, std::function<void()> onComplete, bool withViceFx);
    void end(); // at once
    void update();

    // From the clips.
    void animEvShowPin(int index);
    void animEvShowPin2D();
    void animEvPlayTadaSE();
    void animEvZrkkFx();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<PinRoot> pins_;                             // may be missing
    engine::Ref<engine::Animator> viceFxTemplate_, zrkkFx_; // may be missing
    std::function<void()> onComplete_;
    ResultInfos results_;
};

}
