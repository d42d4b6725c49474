/*
 * Holds the state of a quiz and the widgets that show it. Body keeps what was asked and answered
 * in plain structs, fills its widgets from them, and hands values to the script on request. Its
 * routines run over many frames and share the countdown, the chosen index and the exit flag with
 * the frame update and the buttons, so those fields may change between two steps of a routine.
 */
#pragma once
#include "engine/Stream.h"
#include "screens/minigames/MiniGame.h"
#include "screens/minigames/quiz/QuizParam.h"
#include "ui/controls/UIButtonEx.h"

class ScrArg;
namespace UI {
class UITextEx;
}
namespace UI::NumericText {
class Root;
}
namespace WebApi::Decoder::Api::Questquiz {
class StartQuiz;
}
namespace engine {
class Animator;
class CanvasGroup;
class Image;
class Routine;
}

// Questions with several answers, of which one is right, against the clock.
namespace Scenario::MiniGame::Quiz {

class QuizButton : public ::UI::UIButtonEx {
public:
    // The position in this list is the number the animator gets, from 0 for Shown to 3 for Hidden,
    // so the order has to fit the animation.
    enum class Status { Shown, Right, Wrong, Hidden };
    void setStatus(Status status);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
};

class Body : public Base {
public:
    enum class AnswerType { None, Correct, Wrong };

    void setup(ScenarioPlayer* player) override;
    void delete_() override;
    void setupMsg() override;
    std::string BindName() const override { return "MiniGame_Quiz"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Question {
        std::string question;
        std::vector<std::string> answers;
        // Index into answers, and so also the number of the button that is right.
        int correctIdx = -1;
        // In seconds; one recipe gives the same limit to its questions.
        int64_t timeLimit = 0;
    };
    struct Info {
        int life = 0, lifeMax = 0;
        std::vector<AnswerType> answerList; // one for each question
        // Index of the question to play next; equal to the number of questions once the last is
        // graded.
        int progress = 0;
        int64_t rewardCount = 0; // for each right answer
    };
    struct Result {
        bool IsCorrect = false;
        // Stays -1 when time ran out without a tap.
        int SelectIdx = -1;
        // Seconds that were left, not seconds used.
        float Timer = 0;
    };
    struct Gauge { // how much time is left
        engine::Ref<engine::RectTransform> body_;
        engine::Ref<engine::Image> bar_;
        // The full width, at a ratio of 1, and the ratio below which the bar changes colour.
        float width_ = 0, sepRatio_ = 0;
        engine::Colour color0_ = engine::Colour::white(), color1_ = engine::Colour::white();
        void set(float ratio) const;
        void fields(engine::Fields& f);
    };
    struct LifeMark {
        engine::Ref<engine::Object> root_, on_, off_;
        void fields(engine::Fields& f);
    };
    struct ScoreMark {
        engine::Ref<engine::Object> root_, success_, failed_;
        void fields(engine::Fields& f);
    };

    void setupLocally(const std::string& recipeId);
    engine::Routine apiCallStart();
    engine::Routine apiCallEnd();
    void begin(std::vector<std::string> questionIds, int64_t rewardCount);
    void makeQuestions(const std::vector<std::string>& ids);
    engine::Routine play();
    engine::Routine waitForAnswer(Question question);
    void grade(const Question& question);
    void reset();
    void updateUI();
    void updateRewards();
    void playEffect(const std::string& name, const std::string& kind, const ScrArg& value);
    const ScrArg* param(const std::string& name) const;
    int correctCount() const;
    bool hasNext() const { return info_.progress < int(questions_.size()); }

    engine::Ref<engine::Animator> anim_, timerAnim_;
    engine::Ref<engine::CanvasGroup> cg_, selectBtnCg_;
    engine::Ref<::UI::UITextEx> genreText_, questionsText_, telopText_;
    engine::Ref<::UI::NumericText::Root> questionNum_, rewardTotalNum_, rewardGetNum_;
    std::vector<engine::Ref<QuizButton>> selectBtnList_;
    Gauge timer_;
    std::vector<LifeMark> life_;
    std::vector<ScoreMark> score_;
    engine::Ref<::UI::UIButtonEx> exitBtn_;

    std::vector<std::string> quizQuestionIds_; // of "quiz_addQuestion"
    // Empty until the player's parameters or a local set-up supply it; begin() and makeQuestions()
    // read it without asking.
    std::optional<QuizParam> quizParam_;
    std::vector<Question> questions_;
    Info info_;
    Result result_;
    // In seconds. It never falls below 0.
    float timeCountDown_ = 0;
    bool playTimeCountDown_ = false, toExit_ = false;
    // -1 while nothing is chosen; the wait goes on as long as it is negative.
    int selectIdx_ = -1;
    std::map<base::Hash, std::string> soundMap_;
};

}
