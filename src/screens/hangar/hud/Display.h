#pragma once
#include "engine/drawing/ImageFilter.h"
#include "screens/hangar/hud/Block.h"

namespace engine {
class Animator;
}

// What floats around the character: panels that mean nothing, a mark while she comes, a word to who looks up at her.
namespace Pages::Frame::Hanger::FxHUD {

// Keeps the panels apart, on a surface that turns a little with the camera.
class Blocks : public ComponentEx {
public:
    void setup(float screenH);
    void update(float dt, engine::Vector3 camPos, bool isUpperPos);
    void showOne(float delayT) { rsvShwLst_.push_back(delayT); }
    void fields(engine::Fields& f) override;

private:
    static constexpr int SAME_TYPE_BNUM = 4;
    void showDue(float dt, bool isUpperPos);
    void showOneCore(bool isUpperPos);
    Block::Base* getHiddenOne();
    void separate(float dt);
    void follow(float dt, engine::Vector3 camPos, bool isUpperPos);
    void calcPos(engine::Vector2 pos, engine::RectTransform& transform) const;

    std::vector<engine::Ref<Block::Base>> templates_, elems_; // four of each kind, made when they are needed
    std::vector<float> rsvShwLst_;                            // seconds until one appears
    float camRotFadeHL_ = 0.15f, camRotFadeRateXY_ = 0.1f, camRotFadeRateZ_ = -50;
    float camRotDirectRateX_ = 0.2f, camRotDirectRateZ_ = -70;
    float upperPosY_ = 160, upperPosFadeHl_ = 0.2f;
    float blockSepMgn_ = 0.01f, blockSepHl_ = 0.1f, noEnterR_ = 0.3f, noEnterSepHl_ = 0.1f;
    float sphereR_ = 0, defZ_ = 0;
    engine::Vector3 atcCamPos_; // follows the camera
};

// Moves up where a list lies over the lower half.
class Mark : public ComponentEx {
public:
    void fields(engine::Fields& f) override;

protected:
    void show(float dt, bool isVisible, bool isUpperPos);

private:
    engine::Ref<engine::Animator> anim_;
    float upperPosY_ = 235, posFadeHl_ = 0.08f;
};

class LoadingMark : public Mark {
public:
    void show() { vis_ = true; }
    void hide();
    void update(float dt, bool isUpperPos) { Mark::show(dt, vis_ && !forceHide, isUpperPos); }
    bool forceHide = false;

private:
    bool vis_ = false;
};

class LowViewWarning : public Mark {
public:
    void update(float dt, bool isUpperPos);
    bool visible = false;

private:
    bool lastVis_ = false;
};

class Root : public ComponentEx {
public:
    void setup();
    void update(float dt, bool isUpperPos, engine::Vector3 camPos); // pitch and yaw in radians, zoom
    void showLoadingMark() { ldMark_->show(); }
    void hideLoadingMark();
    void showBlockOne(float delayT) { blocks_->showOne(delayT); }
    void LowViewWarnVis(bool visible) { lowView_->visible = visible; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Blocks> blocks_;
    engine::Ref<LoadingMark> ldMark_;
    engine::Ref<LowViewWarning> lowView_;
    bool isOpened_ = true; // the page's animation may say when the display opens
};

// On the stage's camera: a band of colours wanders over the picture and pulls at it.
class GradWipeFx : public engine::ImageFilter {
public:
    void filter(engine::RenderTexture& source, engine::RenderTexture* destination) override;
    bool keepsPicture() const override { return false; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Shader> shader_;
    engine::Ref<engine::Texture> ruleTex_, gradTex_;
    float angle_ = 0.78f, scale_ = 1.34f, distPow = 0, gradOfs = 0, gradScl = 1;
    engine::Ref<engine::Material> material_;
};

}
