#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"
#include "screens/gacha/movie/Movie.h"

namespace Common::ResourceIcon {
class Handler;
}
namespace UI {
class UIImageEx;
namespace NumericText {
class Root;
}
}
namespace engine {
class Animator;
class ParticleSystem;
}

namespace Pages::Frame::GachaTop::SubPages::Movie {

// Counts what came with the prizes, kind by kind, when all prizes are shown.
namespace TktCounter {

class Elem : public ComponentEx {
public:
    void setup(base::Hash catId, int amount, std::function<void(int)> onChangeAmount); // once
    void play();
    bool IsEnded() const { return AnimCurAmount >= amount_; }
    void _AnimEv_CntTktShown(); // one more
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Common::ResourceIcon::Handler> resIcon_;
    engine::Ref<::UI::NumericText::Root> amtLbl_;
    int AnimCurAmount = 0, amount_ = 0;
    bool isInit_ = false;
    std::function<void(int)> onChangeAmount_;
};

class Body : public ComponentEx {
public:
    void setup(const std::vector<ResultInfo>& results); // once
    // `subIdx`: among what came with the prize and is counted.
    static bool isCounted(const ResultInfo& result, int subIdx);
    void _AnimEv_BeginShowTkt();
    void fields(engine::Fields& f) override;

private:
    struct Line { // of one icon
        std::vector<std::pair<const ResultInfo*, int>> infos;
        base::Hash typicalCId;
        uint32_t kind;
        size_t counter = 0;
    };
    using Lines = std::vector<Line>;
    static Lines linesOf(const std::vector<ResultInfo>& results);

    engine::Ref<engine::Animator> mainAnim_;
    engine::Ref<Elem> elemTemplate_;
    std::vector<engine::Ref<engine::RectTransform>> elemLoc_;
    std::vector<engine::Ref<Elem>> elems_;
    Lines lines_;
    bool isInit_ = false;
    static inline std::vector<std::pair<const ResultInfo*, int>> counted_g; // by the counter that was set up last
};

class Handler : public ComponentEx {
public:
    void setup(const std::vector<ResultInfo>& results);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> template_, body_;
};

}

// Lights up on the prize that a counted thing came with.
namespace TktFlash {

// The backdrop that grows dark for a moment.
class BackBlack : public ComponentEx {
public:
    static void tryShow() {
        if (instance_g) instance_g->animTime_ = 0;
    }
    void created() override { instance_g = this; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> img_;
    float maxAlpha_ = 0.5f, alphaHL_ = 0.1f, animTime_ = 1000;
    engine::Curve fadeCurve_{{{0, 1}, {0.5f, 0}}};
    static inline engine::Ref<BackBlack> instance_g;
};

class Body : public ComponentEx {
public:
    void show(base::Hash ticketId, int idx, bool isImmediate);
    void hide(int idx);
    void hideAll();
    void _AnimEv_PlayParticle();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> mainAnim_; // a layer for all, and one for each
    std::vector<engine::Ref<Common::ResourceIcon::Handler>> tktIcon_;
    std::vector<engine::Ref<engine::ParticleSystem>> particles_;
    std::array<bool, 5> visMap_{};
};

class Handler : public ComponentEx {
public:
    void show(base::Hash ticketId, int idx, bool isImmediate);
    void hide(int idx);
    void hideAll();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> template_, body_;
};

}

}
