/*
 * Declares the result screen between two areas and its parts. FxAreaResult hands each character to
 * a UnitData panel and each mission to a Mission line, and a UnitData drives its Gauges one after
 * the other. The owner starts it with play, passes the figures through setAreaInfo and listens to
 * the two streams for the start and end of the demo.
 */
#pragma once
#include "battle/hud/banners/BattleFxBase.h"
#include "engine/Stream.h"

class UnitBase;
namespace UI {
class UIRawImageEx;
namespace NumericText {
class Root;
}
}

namespace BattleUI {

class BarAnimBase;
class SimpleAnim;
class UITime;

namespace Fx::AreaResult {

// One number that counts up, with its bar.
class Gauge : public ComponentEx {
public:
    void setup(int value, int max, float duration);
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::NumericText::Root> val_, max_;
    engine::Ref<BarAnimBase> bar_;
    // The number may pass maxVal_; only the bar is capped.
    int targetVal_ = 0, maxVal_ = 0;
    float elapsedTime_ = 0, duration_ = 0;
};

// What one character has done.
class UnitData : public engine::Component {
public:
    void setup(UnitBase* unit, int totalDefeats, float totalDamage);
    void remove();
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void closeRanks();

    engine::Ref<UI::UIRawImageEx> icon_;
    engine::Ref<UI::UITextEx> nameJ_, nameR_;
    // With these values a gauge counts for 0.15 and the next starts 0.1 after it, so neighbours
    // overlap. duration_ is not among the fields, so it stays as given here.
    float delay_ = 0.3f, interval_ = 0.1f, duration_ = 0.15f, elapsedTime_ = 0;
    engine::Ref<Gauge> hp_, break_, damage_, hit_, fire_, combat_;
    std::vector<engine::Ref<Gauge>> array_; // those that show
    // The laid out positions from hp_ to combat_, kept from the first setup.
    std::vector<engine::Vector2> places_;
};

// One line of the mission list, which shows either of two marks.
class Mission : public ComponentEx {
public:
    void set(const std::string& text, bool isCleared);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> check_, nonCheck_;
    engine::Ref<UI::UITextEx> text_;
};

// What an area has brought, shown while the next one loads.
class FxAreaResult : public BattleFxBase {
public:
    engine::Stream<engine::Unit> OnCutDemoStartAsObservable() const { return onCutDemoStart_; }
    engine::Stream<engine::Unit> OnCutDemoEndAsObservable() const { return onCutDemoEnd_; }
    // nextArea counts from 1, and 0 means none; lastArea is the number of areas.
    void setAreaInfo(int nextArea, int lastArea, int clearScore, float clearTime);
    void endAreaResult(std::function<void()> callback);
    void remove();

    bool play(const FxParam* param) override;
    void forceEnd() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // A setup declared here hides those of the base class, so the using line brings them back.
    void setup();
    using BattleFxBase::setup;
    void setupMissions();
    void setUnits();

    engine::Ref<engine::Object> missionBg_;
    std::vector<engine::Ref<Mission>> missions_;
    engine::Ref<UI::NumericText::Root> scoreTxt_;
    engine::Ref<UITime> timeTxt_;
    engine::Ref<UnitData> curUnit_;
    std::vector<engine::Ref<UnitData>> reserves_;
    std::vector<engine::Ref<engine::Object>> areas_, areasPast_; // a mark for each area: the next one, the others
    engine::Ref<engine::RectTransform> areaRow_;                 // as wide as there are areas
    engine::Ref<SimpleAnim> arrow_;                              // goes from the first mark to the next area's
    engine::Subject<engine::Unit> onCutDemoStart_, onCutDemoEnd_;
    // delayTime_ is both the length of a fade and the wait before the demo; playTime_ runs against
    // it from the opening on.
    float delayTime_ = 1, playTime_ = 0;
    // The demo has been started; forceEnd works only while this is set.
    bool isOpend_ = false;
};

}
}
