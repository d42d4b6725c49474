#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "engine/Math.h"
#include "engine/drawing/Material.h"

namespace Common::Avatar {
class MirelAvatarProvider;
}
namespace engine {
class Animator;
class Renderer;
}

namespace Pages::Frame::Hanger {

class CamCtrl;

// What makes light of things.
namespace MatCtrl {

// Shows the character as she is, as a hologram or not at all. The animator leads through these, and its clips move the
// hologram's values.
class AvatarMat : public ComponentEx {
public:
    enum class Mode { Normal, Holo, Hidden };

    void reset(const Common::Avatar::MirelAvatarProvider& provider); // a new figure, still hidden
    void update(float dt);
    void oneShotGlitch();
    void setForceGlitchArmSP(bool vis) { armAnim_.set(vis); } // while gear opens or closes
    void setForceGlitchLegSP(bool vis) { legAnim_.set(vis); }
    bool ForceGlitchArmSP() const { return armAnim_.vis; }
    bool ForceGlitchLegSP() const { return legAnim_.vis; }

    void animEventSetMode2Normal() { mode = Mode::Normal; }
    void animEventSetMode2Holo() { mode = Mode::Holo; }
    void animEventSetMode2Hidden() { mode = Mode::Hidden; }

    float forceGlitchAll = 0;
    bool visible = false, isGlitch = false; // `isGlitch`: she is looked at from below
    Mode mode = Mode::Hidden;
    void fields(engine::Fields& f) override;

private:
    struct Look {
        float vWave = 0.004f, cWave = 0.023f;
        engine::Colour fxCol{0.45f, 0.6f, 0.9f, 0.5f};
        float dotA = 0.176f;
        engine::Vector2 glitchScale{0.001f, 0.1f};
        float glitchPow = 0.326f, glitchCol = 0.027f;
        void fields(engine::Fields& f);
        void driveTo(const Look& forced, float rate);
    };
    struct EquSPGlitchAnim {
        bool vis = false;
        float rate = 0, tCnt = 9999;
        void set(bool to);
        void update(float dt, const engine::Curve& in, const engine::Curve& out);
    };
    struct Painted { // with what it had when the figure came
        engine::Ref<engine::Material> material;
        engine::Ref<engine::Shader> shader;
        int queue = 0;
    };
    using List = std::vector<Painted>;
    static List collect(const std::vector<engine::Ref<engine::Material>>& materials);
    void paint(List& list, float forced) const;
    void paintHolo(Painted& one, const Look& look, bool isNew) const;

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<engine::Texture> glitchTex_;
    std::string holoShader_, hiddenShader_;
    Look look_, forceGlitchPrm_{.cWave = 0.264f, .fxCol = {115 / 255.f, 153 / 255.f, 230 / 255.f, 0}};
    float edgeA_ = 1, uvEdge_ = 0.739f, minHeight_ = -0.5f, maxHeight_ = 0.5f;
    engine::Curve equSPGlitchIn_, equSPGlitchOut_; // over seconds
    EquSPGlitchAnim armAnim_, legAnim_;
    List bodyMat_, spMatArm_, spMatLeg_;
    bool isReset_ = false;
};

// A pane of glass.
class PlateMatElem : public ComponentEx {
public:
    void setup();
    void update(float dt, engine::Vector2 size, float power, float sparkle, float alpha);
    void fields(engine::Fields& f) override;

private:
    struct TexOfsVal { // another one each tenth of a second
        float value = 0, tCnt = 0;
        float next(float dt);
    };
    engine::Ref<engine::Material> matDefParent_, matGliParent_, matDef_, matGli_;
    engine::Ref<engine::Renderer> renderer_;
    TexOfsVal gliTOX_, gliTOY_;
};

// The panes around the character. Whoever looks through one closely sees her, not the pane.
class PlateMat : public ComponentEx {
public:
    void setup();
    void update(float dt, const CamCtrl& camera);
    bool visible = false;
    void fields(engine::Fields& f) override;

private:
    struct ElemPack {
        engine::Ref<PlateMatElem> body;
        float offsetT = 0;
        void fields(engine::Fields& f);
    };
    struct AnimParam { // over the share of the time
        float timeLen = 1;
        engine::Curve gliPow, gliSpk, a;
        void fields(engine::Fields& f);
    };
    using Group = std::vector<ElemPack>;
    void updateGroup(const Group& group, float centre, float dt, const CamCtrl& camera) const;

    Group elemLstL_, elemLstR_, elemLstB_;
    engine::Vector2 gliTexSize_{0.33f, 0.77f};
    AnimParam gliFIAnim_, gliFOAnim_;
    float lrHudY_ = 0, fadeYMin_ = 0.1f, fadeYMax_ = 1, fadeZMin_ = 0.2f, fadeZMax_ = 3;
    float timeCnt_ = 999999; // below 0 since it is hidden
};

}

}
