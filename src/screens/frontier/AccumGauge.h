#pragma once
#include "core/ComponentEx.h"
#include "engine/widgets/Graphic.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class Animator;
class Camera;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

class BallFx;

// What clearing hexes collects. New points come flying; a bright bar runs ahead, and the other one follows.
class AccumGauge : public ComponentEx {
public:
    struct Source { // a place of the map, and the camera that sees it
        const engine::Camera& eye;
        engine::Vector3 place;
    };
    void refresh(int64_t points, int64_t needed);
    void rise(int64_t by, std::optional<Source> from); // none: nothing flies
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_; // flag "GaugeMax", trigger "GaugeUp"
    engine::Ref<engine::RectTransform> gaugeMain_, gaugeAdd_, ballDstPos_;
    engine::Ref<BallFx> ballFx_;
    engine::Ref<::UI::UITextEx> perLbl_, upPerLbl_;
    engine::Ref<::UI::UIButtonEx> helpBtn_;
    float valVis_ = 0, valTgt_ = 0, valMax_ = 0, animTCnt_ = 0; // below 0: the bright bar runs
};

// The end of its bar, which never stands still.
class GaugeWave : public engine::Graphic {
public:
    void eachUpdate() override { markVertices(); }
    bool isHit(engine::Vector2, const engine::Camera*) const override { return false; }
    void fields(engine::Fields& f) override;

protected:
    void fillMesh(engine::MeshFill& fill) override;

private:
    float waveCnt_ = 1, spd_ = 1; // half waves over its height; radians a second
    int divNum_ = 10;
};

}
