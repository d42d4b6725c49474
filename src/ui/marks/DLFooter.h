#pragma once
#include "core/ComponentEx.h"
#include "engine/Curve.h"

namespace engine {
class CanvasGroup;
}
namespace UI::NumericText {
class CountUpFx;
class Root;
}

// What the client downloads while the game runs: an element for each file at the lower edge, with its kilobytes.
namespace Common::DLFooter {

// Turns while something loads, then becomes a check mark.
class LoadingCircle : public ComponentEx {
public:
    struct AnimParam {
        engine::Ref<engine::CanvasGroup> rootCG;
        engine::Ref<engine::RectTransform> posRoot;
        engine::Curve alphaAnim, posAnim; // over seconds
        void fields(engine::Fields& f);
    };
    void setIsLoading(bool isLoading);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    AnimParam cycleAP_, checkAP_;
    bool isLoading_ = true;
    float stateTCnt_ = 0;
};

class Elem : public ComponentEx {
public:
    enum class State { Hidden, FadeIn, Loading, Idle, FadeOut };
    struct FadeAnimParam {
        float tLen_ = 1;
        engine::Curve widthCv_, rootAlphaCv_, bodyAlphaCv_; // over the share of the time
        void fields(engine::Fields& f);
    };

    // The progress of one download, in kilobytes. Whoever has it disposes it at the end.
    class Charger {
    public:
        Charger(Elem& parent, int64_t maxValue) : maxValue(maxValue), parent_(&parent) {}
        ~Charger();
        void Dispose();
        const int64_t maxValue;
        int64_t curValue = 0;

    private:
        engine::Ref<Elem> parent_;
        bool isDisposed_ = false;
    };
    using ChargerPtr = std::shared_ptr<Charger>;

    float tgtPosX = 0;
    ChargerPtr beginCharge(int64_t maxValue);
    void update(float dt);
    float getWidth() const; // that it takes in the row
    float PosX() const { return posX_; }
    State CurState() const { return curState_; }
    void created() override;
    void fields(engine::Fields& f) override;

private:
    void trans(State next);
    float getCoreWidth() const;
    void setFadeAnim(const FadeAnimParam& param, float t);
    void setLabelVal(int64_t current, int64_t total, bool isImmediate);
    void showSums();

    engine::Ref<LoadingCircle> ldCircle_;
    engine::Ref<::UI::NumericText::CountUpFx> labelCur_;
    engine::Ref<::UI::NumericText::Root> labelMax_;
    engine::Ref<engine::CanvasGroup> animRootCG_, animBodyCG_;
    engine::Ref<engine::RectTransform> animRT_;
    FadeAnimParam fadeInAP_, fadeOutAP_;
    float idleTLen_ = 1, idleCheckMkT_ = 0.3f; // how long it stays after the end, and when the check mark comes
    float posXFadingHL_ = 0.1f, widthBottom_ = 100, minWidth_ = 100;

    State curState_ = State::Hidden;
    float posX_ = 0, stateTCnt_ = 0;
    int64_t btmValue_ = 0; // of downloads that are over
    std::vector<Charger*> chargers_;
};

class Body : public ComponentEx {
public:
    Elem::ChargerPtr beginCharge(int64_t maxValue);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Elem> elemPrefab_;
    std::vector<engine::Ref<Elem>> active_, free_; // from left to right; to be used again
};

class Handler : public ComponentEx {
public:
    void started() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
};

}
