#pragma once
#include "core/FSMBase.h"
#include "engine/Component.h"
#include "screens/minigames/defense/Stage.h"
#include "screens/minigames/shooting/GameManager.h"

namespace UI {
class UIImageEx;
class UITextEx;
}

// What is read and seen beside enemies and shots.
namespace Defense {

using Number = ::UI::NumericText::Root;

class ExitBtn : public ::Shooting::ExitBtn {};

class ChangeBtn : public ::Shooting::ExitBtn {
public:
    void paint(); // in the colour of the next mode
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> imageEx_;
};

class ScoreManager : public engine::Component {
public:
    bool isUpdateHighScore = false;
    void setup(int modes);
    void init(); // the best ones stay
    void addScore(int points);
    int Score() const { return of(score_); }
    int HighScore() const { return of(highScore_); }
    void fields(engine::Fields& f) override;

private:
    static int of(const std::vector<int>& scores); // of the present mode
    void updateScore();

    engine::Ref<Number> uiScore_, uiHighScore_;
    std::vector<int> score_, highScore_;
};

// Points that rise from a chain.
class Combo : public engine::Component {
public:
    void setup(int step, int score);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    float baseTime_ = 1, aliveTime_ = 0;
    engine::Ref<::UI::UITextEx> text_;
};

// A wave is over: what the cities are worth.
class WaveClear : public engine::Component {
public:
    void requestStartDisp();
    bool IsRunning() const { return isRunning_; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> title_, rate_, message_;
    engine::Ref<Number> point;
    float waitTime_ = 0, stateTime_ = 0;
    int cityBounus_ = 0;
    bool isRunning_ = false;
};

class Result : public engine::Component {
public:
    void setup();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Number> uiScore_, uiHighScore_;
    engine::Ref<::UI::UITextEx> message_; // a new record
};

class GameUI : public engine::Component {
public:
    enum class GameMode { Main, Wait, Result, GameOver, WaveClear };

    void requestGameMode(GameMode mode);
    void requestDispWaveStart(int wave);
    void createCombo(engine::Vector3 position, int step, int score);
    void eraseCombo();
    ExitBtn* QuitBtn() const { return quitBtn_; }
    WaveClear& Waveclear() const { return *waveClear_; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Camera> camera_;
    engine::Ref<engine::RectTransform> canvasRect_;
    engine::Ref<engine::Object> comboRoot_;
    engine::Ref<::UI::UITextEx> gameover_, waveStart_;
    engine::Ref<WaveClear> waveClear_;
    engine::Ref<Result> result_;
    engine::Ref<ExitBtn> quitBtn_;
    float waveStartDispTime_ = 0;
};

class TitleUI : public engine::Component {
public:
    void init();
    void updateDisp();
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> message_;
    float MaxDispTime_ = 2, EraseDispTime_ = 1.8f, dispTimer_ = 0;
};

// Goes by itself.
class Effect : public engine::Component {
public:
    void eachUpdate() override;
    void fields(engine::Fields& f) override { f("lifeTime_", lifeTime_); }

private:
    float lifeTime_ = 1, aliveTime_ = 0;
};

class EffectManager : public engine::Component {
public:
    Effect* createEffect(const std::string& id, engine::Vector3 position, engine::Vector3 angles); // empty: none
};

class BackGround : public engine::Component {
public:
    void eachUpdate() override;
    void fields(engine::Fields& f) override { f("speed", speed); }

private:
    float speed = 0.0001f;
};

// Draws the ways of all enemies at once.
class MissileLine : public engine::Component {
public:
    void AddLine(engine::Vector2 start, engine::Vector2 end, engine::Colour colour);
    void created() override;
    void eachLateUpdate() override;

private:
    engine::Ref<engine::Mesh> mesh_;
    std::vector<engine::Vector3> positions_;
    std::vector<engine::Colour> colours_;
};

// Remembers the corners of its enemy's way.
class MissileLineRenderer : public engine::Component {
public:
    void eachUpdate() override;
    static void addPosition(std::vector<engine::Vector2>& positions, engine::Vector2 at);

private:
    std::vector<engine::Vector2> positionList_;
};

}
