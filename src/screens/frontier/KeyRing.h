#pragma once
#include "screens/frontier/HexParts.h"

namespace engine {
class Animator;
class CanvasGroup;
}

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// Keys of one colour in the ring below. It comes and goes, and jumps when there are more or fewer.
class KeyElem : public ComponentEx {
public:
    void setup(base::Hash map, size_t key);
    void setValue(int64_t value);
    int64_t value() const { return value_; }
    void tellMore(int64_t by);             // a number that flies off
    bool isWanted = false;                 // is to be seen
    float share() const { return share_; } // of a row, which it takes
    void setRow(float row, bool isImmediate);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    enum class State { Hidden, Idle, FadeIn, FadeOut, Rise, Fall };
    void go(State next);

    engine::Ref<KeyCount> count_;
    engine::Ref<engine::CanvasGroup> group_, glow_;
    engine::Ref<engine::RectTransform> scaleRoot_;
    engine::Ref<::UI::UITextEx> more_;
    engine::Ref<engine::Animator> moreAnim_; // trigger "Got"
    float width_ = 52;                       // from one row to the next
    State state_ = State::Hidden;
    float time_ = 0, row_ = 0, share_ = 0;
    int64_t value_ = 0;
};

// How many keys of each colour the player has. Colours without any take no place.
class KeyRing : public ComponentEx {
public:
    void reset(base::Hash map); // all of them go
    void show(const std::vector<int64_t>& owned, bool tellsMore);
    int64_t shown(size_t key) const { return elems_[key]->value(); }
    size_t count() const { return elems_.size(); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    bool isDue(size_t key) const { return float(key) * 0.1f < time_; } // one after the other at first

    std::vector<engine::Ref<KeyElem>> elems_;
    float time_ = 0;
};

// That a key was found or used.
class TakenKey : public ComponentEx {
public:
    void setup(base::Hash map, size_t key, int64_t amount);
    bool update(float dt, float y); // false: it has gone
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_; // ends in "Hidden"
    engine::Ref<KeyCount> text_;
};

// Below each other; those that come later move up.
class TakenKeys : public ComponentEx {
public:
    void show(base::Hash map, size_t key, int64_t amount);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<TakenKey> elemTemplate_;
    float elemWidth_ = 50, fstElemPosYOfs_ = 30; // a row; how far below it a new one begins
    std::vector<engine::Ref<TakenKey>> elems_;
};

}
