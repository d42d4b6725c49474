#pragma once
#include "engine/Curve.h"
#include "screens/hangar/hud/Fadable.h"

namespace engine {
class Sprite;
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}

// Small panels of numbers, dots and lamps that mean nothing.
namespace Pages::Frame::Hanger::FxHUD::Block {

// Its parts come and go one after the other.
class Staged : public Fadable {
public:
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    // While this comes, the part shows from `in` on; while it goes, until `out`. Both lie between 0 and 1.
    template <class Part>
    void add(Part& part, float in, float out) {
        part.setup();
        parts_.push_back({&part, in, out});
    }
    void setup(); // adds planes and groups, then begins
    float FadeInTLen() const override { return 1.5f; }
    float FadeOutTLen() const override { return 1.5f; }
    void setIdle() override;
    void setHidden() override;
    void fadeInProc(float t) override;
    void fadeOutProc(float t) override;

private:
    struct Stage {
        engine::Ref<Fadable> part;
        float in, out;
    };
    std::vector<Stage> parts_;
    std::vector<engine::Ref<BgPlane>> bg_;
    std::vector<engine::Ref<SmplFadeCG>> otherFdbl_;
};

class Base : public Staged {
public:
    struct Place {
        float posSizeRate = 1; // units of the interface for one of the display's surface
        float noEnterR = 0, noEnterSepHl = 0.1f;
    };
    static Base* create(const Base& source, engine::Transform& parent, const Place& place);
    virtual void setup(const Place& place);
    void update(float dt) override;
    void calcSeparation(Base& other, float dt, float margin, float hl); // they push each other apart
    engine::Vector2 pos;                                                // on the display's surface
    void fields(engine::Fields& f) override;

protected:
    virtual float VisTLenMin() const { return 0.8f; }
    virtual float VisTLenMax() const { return 1.6f; }
    void setIdle() override;
    void setHidden() override;
    void fadeInProc(float t) override;

private:
    std::vector<engine::Ref<engine::Object>> TFAnim_; // texts, which appear one after the other and go at the end
    Place place_;
    float visTLen_ = 1;
};

// A number that changes twice a second.
class NumBox : public Fadable {
public:
    void setup() { setupCore(); }
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInTLen() const override { return 0.5f; }
    float FadeOutTLen() const override { return 0.4f; }
    void setIdle() override { look(1, 0); }
    void setHidden() override { look(0, 0); }
    void fadeInProc(float t) override;
    void fadeOutProc(float t) override { look(SmplFadeCG::flicker(1 - t), 0); }

private:
    void look(float alpha, float degrees) const;
    engine::Ref<engine::CanvasGroup> rootCG_;
    engine::Ref<engine::Transform> box_;
    engine::Ref<::UI::NumericText::Root> label_;
    double lastTime_ = -1;
};

// Dots that jump between the cells of a grid.
class GridDotCore : public Fadable {
public:
    void setup();
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    float FadeInTLen() const override { return 0.1f * float(dots_.size()); }
    float FadeOutTLen() const override { return 0.1f * float(dots_.size()); }
    void setIdle() override;
    void setHidden() override;
    void fadeInProc(float t) override;
    void fadeOutProc(float t) override;

private:
    struct Dot {
        engine::Ref<::UI::UIImageEx> img;
        float alpha = 1;
        int x = -1, y = -1;
        float tCnt = -9999; // below 0: dark
    };
    bool isTaken(int x, int y) const;
    void shuffle();
    void putInCells() const;
    std::vector<engine::Ref<::UI::UIImageEx>> imgs_;
    std::vector<Dot> dots_;
    int sizeX_ = 3, sizeY_ = 3;
    double lastTime_ = -1;
};

// --- the kinds

class GridDot1 : public Base {
public:
    void setup(const Place& place) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<GridDotCore> core_;
};

class GridDot2 : public GridDot1 {
public:
    void setup(const Place& place) override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<NumBox>> numBox_;
};

class BoxRow : public Staged {
public:
    void setup();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<NumBox> numBox_;
};

class BoxRows : public Base {
public:
    void setup(const Place& place) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<BoxRow> rowTemplate_;
    int rowLength_ = 4;
    float margin_ = 2;
};

class Lamps : public Base {
public:
    void setup(const Place& place) override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    void setHidden() override;

private:
    struct Lamp {
        engine::Ref<::UI::UIImageEx> img;
        engine::Colour colour;
        float offset = 0, tCnt = 0;
        bool isLit = false;
    };
    void paint(Lamp& lamp) const;
    std::vector<engine::Ref<::UI::UIImageEx>> lampImg_;
    std::vector<Lamp> lamps_;
    engine::Curve wCrv_, rotCrv_, aCrv_, lightCrv_;
    engine::Colour lightCol_{1, 0, 0, 1};
    engine::Ref<engine::Sprite> sp1st_, sp2nd_;
    float tDelayAll_ = 0.1f, tDelaySep_ = 0.05f, tSpd_ = 1;
};

class SelList : public Base {
public:
    void setup(const Place& place) override;
    void update(float dt) override;
    void fields(engine::Fields& f) override;

protected:
    void setHidden() override;

private:
    struct SelMk {
        engine::Ref<::UI::UIImageEx> img;
        float delay = 99999, tCnt = 0;
    };
    static std::string anyLines();
    engine::Ref<::UI::UITextEx> lbl_;
    std::vector<engine::Ref<::UI::UIImageEx>> selMkImg_;
    std::vector<SelMk> selMk_;
};

class Memo1 : public Base {};
class Memo2 : public Base {};
class Notepad : public Base {};
class VarView : public Base {};

}
