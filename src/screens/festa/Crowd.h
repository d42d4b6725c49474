#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/drawing/Mesh.h"
#include "math/Xorshift.h"

namespace engine {
class Animator;
}

// The visitors of a street. They run in at one of its ends, stand and stroll, push each other aside, and leave.
namespace Pages::Frame::QuestTop::SubPages::FestaTop::Bodies::Street::Mob {

class Crowd {
public:
    static constexpr float TopSpeed = 0.5f, TouchRadius = 0.1f;
    struct Area {
        engine::Vector3 min, max;
    };
    struct Figure {
        engine::Vector3 pos, v;
        int look = 0;
        bool isMirrored = false, isOut = false;
        bool isLed = false; // goes where somebody else wants
        double life = 0;    // seconds since she came

    private:
        friend Crowd;
        enum class Mood { Coming, Standing, Strolling } mood = Mood::Standing;
        engine::Vector3 target, wish; // where she goes, and how fast, as a share of the top speed
        float t = 0;                  // in her mood: left, or gone by while she comes
    };

    // The first ones are led. They count as the others do, and push them aside.
    Crowd(int figures, int looks, const Area& area, uint32_t seed, int led = 0);
    std::function<bool(size_t led)> onSent = {};               // false: this one doesn't come now
    void lead(size_t led, std::optional<engine::Vector3> pos); // none: it has gone
    int mostOut = 0;                                           // those who are out already stay
    int known = 0; // so many of the last looks belong to girls who can't be there twice
    void step(float dt);
    int countOut() const { return int(std::ranges::count_if(figures_, &Figure::isOut)); }
    const std::vector<Figure>& figures() const { return figures_; }

private:
    void sendOne();
    int nextLook();
    void walk(Figure& figure, float dt);
    void think(Figure& figure, float dt);
    static void touch(Figure& a, Figure& b, float dt);

    std::vector<Figure> figures_;
    int looks_;
    Area area_;
    PMath::Xorshift random_;
    float pause_ = 0;     // until the next one comes
    size_t touching_ = 0; // around whom touches are looked for in this frame
};

// A figure whose ways somebody has thought up.
class Performer : public ComponentEx {
public:
    bool play(int motion); // from 0; false: it is out already, or rests
    bool update(float dt); // false: it isn't out
    engine::Vector3 pos() const;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Transform> animRoot_;
    engine::Ref<engine::Animator> anim_; // triggers "motion1" and so on, all of which end in the state "end"
    engine::Ref<engine::Object> charaIcon_, mobIcon_; // one of them is seen
    float intervalSec_ = 10, currentSec_ = 0;         // from one time to the next
    bool isPlaying_ = false;
};

// All others are one mesh, the farthest first.
class Manager : public ComponentEx {
public:
    void setup(int slots);
    void play(int most) { crowd_->mostOut = most; }
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    int figures_ = 40, columns_ = 6, rows_ = 4; // the latter of the picture that has the looks
    engine::Vector2 size_{0.4f, 0.6f};
    engine::Vector3 posAreaMargin_{1.5f, 1, 0.5f};
    struct ElemTemplate {
        engine::Ref<Performer> template_;
        int duplicateNum = 1; // copies of it
        void fields(engine::Fields& f);
    };
    int known_ = 2; // the last of the looks: neither strangers nor performers
    std::vector<ElemTemplate> elemTemplates_;
    int animStateCount_ = 3; // motions that each of them has
    std::vector<engine::Ref<Performer>> performers_;
    std::unique_ptr<Crowd> crowd_;
    engine::Ref<engine::Mesh> mesh_;
};

}
