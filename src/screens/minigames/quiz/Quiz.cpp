/*
 * Plays a quiz that a scenario script steers through the functions bound in bind(). The questions
 * come from ids the script has queued or from the server's reply, and both ways meet in begin(),
 * which builds them and starts progress, lives and answers afresh. play() then shows the question
 * that progress points at, waits for a tap, the clock or the exit, and has it graded, which moves
 * progress on. The clock runs in eachUpdate() while waitForAnswer() watches it, so the two work
 * together through the shared countdown fields. A quiz has to be loaded before it is played; the
 * script reads the outcome back through param().
 */
#include "screens/minigames/quiz/Quiz.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/Random.h"
#include "engine/Time.h"
#include "engine/animation/Animator.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Image.h"
#include "net/webapi/caller/Quest.h"
#include "net/webapi/records/Quest.h"
#include "scenario/ScenarioPlayer.h"
#include "scenario/Util.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "tables/MessageTableAccessor.h"
#include "tables/quest/Quest_Quiz_QuestionTableAccessor.h"
#include "tables/quest/Quest_Quiz_RecipeTableAccessor.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include <cmath>

COMPONENT(Scenario::MiniGame::Quiz::QuizButton)
COMPONENT(Scenario::MiniGame::Quiz::Body)

namespace Scenario::MiniGame::Quiz {

using Diagnostics::Error;
using engine::Routine;

constexpr base::Hash alertSound = base::hashName("sound_timelimit_aleat");

// --- widgets

void QuizButton::fields(engine::Fields& f) {
    UIButtonEx::fields(f);
    f("anim_", anim_);
}
void QuizButton::setStatus(Status status) {
    // Looked up late, so a button whose field was left empty still finds its animator.
    if (!anim_) anim_ = get<engine::Animator>();
    // An inactive button is passed over, so it has to be switched on before its status is set, as
    // play() does.
    if (anim_ && object()->isActive()) anim_->setInteger("Status", int(status));
}

void Body::Gauge::fields(engine::Fields& f) {
    f("body_", body_);
    f("bar_", bar_);
    f("width_", width_);
    f("sepRatio_", sepRatio_);
    f("color0_", color0_);
    f("color1_", color1_);
}
void Body::Gauge::set(float ratio) const {
    // With a width of 200, a ratio of 0.25 gives a bar of 50. A ratio equal to sepRatio_ already
    // takes color1_.
    body_->setWidth(width_ * ratio);
    bar_->setColour(ratio < sepRatio_ ? color0_ : color1_);
}
void Body::LifeMark::fields(engine::Fields& f) {
    f("root_", root_);
    f("on_", on_);
    f("off_", off_);
}
void Body::ScoreMark::fields(engine::Fields& f) {
    f("root_", root_);
    f("success_", success_);
    f("failed_", failed_);
}

void Body::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("timerAnim_", timerAnim_);
    f("cg_", cg_);
    f("genreText_", genreText_);
    f("questionNum_", questionNum_);
    f("rewardTotalNum_", rewardTotalNum_);
    f("rewardGetNum_", rewardGetNum_);
    f("questionsText_", questionsText_);
    f("selectBtnList_", selectBtnList_);
    f("selectBtnCg_", selectBtnCg_);
    f("timer_", timer_);
    f("life_", life_);
    f("score_", score_);
    f("telopText_", telopText_);
    f("exitBtn_", exitBtn_);
}

// --- set-up

void Body::setup(ScenarioPlayer* player) {
    Base::setup(player);
    // The cast gives null for parameters of another kind. quizParam_ then stays empty, which
    // apiCallStart() reports and setupLocally() makes good with its own.
    if (const auto* param = dynamic_cast<QuizParam*>(player->OptionParam())) quizParam_ = *param;
    // Raises a flag and no more: waitForAnswer() sees it when it next looks, and play() then
    // leaves the question ungraded.
    if (exitBtn_) exitBtn_->onClick.add([this] { toExit_ = true; });
    // The index is captured by value, so each button keeps its own. It is also the index of the
    // answer, since play() puts answer i on button i.
    for (int i = 0; i < int(selectBtnList_.size()); ++i)
        selectBtnList_[size_t(i)]->onClick.add([this, i] { selectIdx_ = i; });
    // How many marks are needed isn't known until begin() has the recipe and the questions.
    for (const ScoreMark& mark : score_) mark.root_->setActive(false);
    for (const LifeMark& mark : life_) mark.root_->setActive(false);
    timer_.set(1);
    cg_->setInteractable(false);
    selectBtnCg_->setTakesHits(false); // the answers are there, unseen, where balloons want taps
}
void Body::delete_() {
    questions_.clear();
    Base::delete_();
}
void Body::setupMsg() {
    if (telopText_) telopText_->setText(getMsg("telop"));
}

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    Base::bind(binder);
    // An argument without a string becomes an empty one. The lambdas below copy this helper,
    // because they outlive the call to bind().
    const auto text = [](const ScrArg& arg) { return arg.Str().value_or(""); };
    binder.bindSA("quiz_addQuestion", [=, this](const ScrArg& id) { quizQuestionIds_.push_back(text(id)); });
    binder.bindSA("quiz_setting", [=, this](const ScrArg& recipe) { setupLocally(text(recipe)); });
    binder.bindSAE("quiz_apiCallStart", [this] { return apiCallStart(); });
    binder.bindSAE("quiz_apiCallEnd", [this] { return apiCallEnd(); });
    binder.bindSA("quiz_setInteractable", [this](const ScrArg& isOn) { cg_->setInteractable(isOn.Bool()); });
    binder.bindSA("quiz_updateUI", [this] { updateUI(); });
    binder.bindSA("quiz_reset", [this] { reset(); });
    // Setting the same key again replaces its sound. waitForAnswer() looks up the time warning in
    // this map.
    binder.bindSA("quiz_setSoundMap", [=, this](const ScrArg& key, const ScrArg& sound) {
        soundMap_[Util::convArgtoHash(key)] = text(sound);
    });
    binder.bindSAE("quiz_play", [this] { return play(); });
    binder.bindSA("quiz_playEffect", [=, this](const ScrArg& trigger) { anim_->setTrigger(text(trigger)); });
    binder.bindSA("quiz_playEffect", [=, this](const ScrArg& name, const ScrArg& kind, const ScrArg& value) {
        playEffect(text(name), text(kind), value);
    });
    binder.bindSA("quiz_param", [=, this](const ScrArg& name) { return param(text(name)); });
}

void Body::playEffect(const std::string& name, const std::string& kind, const ScrArg& value) {
    // "Bool" and "bool" mean the same; a kind that matches none of the four does nothing.
    const std::string known = base::toLower(kind);
    if (known == "trigger") anim_->setTrigger(name);
    if (known == "bool") anim_->setFlag(name, value.Bool());
    if (known == "int") anim_->setInteger(name, value.I32());
    if (known == "float") anim_->setFloat(name, value.F());
}

// --- questions

void Body::setupLocally(const std::string& recipeId) {
    if (exitBtn_) exitBtn_->object()->setActive(true);
    // Has to come before begin(), which takes the recipe from quizParam_.
    quizParam_.emplace("", recipeId);
    // The exchange empties the queue, so the next quiz doesn't inherit these ids. With a reward of
    // 0, both reward numbers stay at zero.
    begin(std::exchange(quizQuestionIds_, {}), 0);
}

Routine Body::apiCallStart() {
    if (exitBtn_) exitBtn_->object()->setActive(false);
    if (!quizParam_) co_return Error::stop("QuizParam is null");
    // The body may be destroyed while the request is under way, so this reference is tested before
    // a member is touched again.
    const engine::Ref<Body> self = this;
    const auto answer = co_await WebApi::Caller::api_questquiz_start_quiz(
                            {{"game_id", quizParam_->gameId}, {"quest_quiz_recipe_id", quizParam_->recipeId}})
                            .run();
    if (!self || !answer) co_return;
    const auto result = answer->Result();
    std::vector<std::string> ids;
    for (const auto& id : result.QuestQuizQuestionIds()) ids.push_back(id.value_or(""));
    // The minimum keeps resize() from padding the list with empty ids: 10 ids and a count of 5
    // leave 5, but 3 ids and a count of 5 leave 3.
    ids.resize(std::min(ids.size(), size_t(result.QuestionsCount())));
    begin(std::move(ids), result.GoldPerQuestion());
}

Routine Body::apiCallEnd() {
    if (!quizParam_) co_return;
    // The right answers are counted as the request is built, so this belongs after the last
    // question. No member is used after the wait, and so there is no check that the body still
    // lives.
    co_await WebApi::Caller::api_questquiz_end_quiz({{"game_id", quizParam_->gameId},
                                                     {"quest_quiz_recipe_id", quizParam_->recipeId},
                                                     {"correct_answers_count", correctCount()}})
        .run();
}

void Body::begin(std::vector<std::string> questionIds, int64_t rewardCount) {
    // Goes first, because the answer list below is sized by the questions that were really made.
    // Of 10 ids with one skipped, 9 entries remain.
    makeQuestions(questionIds);
    const base::Hash recipe = StrId::cnv(quizParam_->recipeId);
    const auto recipes = Singleton<Quest_Quiz_RecipeTableAccessor>::Instance();
    // A recipe that isn't in the table gives no lives, and makeQuestions() has then left no
    // questions, so "continue" reads 0.
    const int life = recipes->containsKeyHash(recipe) ? recipes->getLife(recipe) : 0;
    // Replaced as a whole, in the order of the fields of Info, so nothing of an earlier quiz is
    // carried over.
    info_ = {life, life, std::vector(questions_.size(), AnswerType::None), 0, rewardCount};
    for (int i = 0; i < int(life_.size()); ++i) life_[size_t(i)].root_->setActive(i < life);
    updateUI();
}

static std::vector<std::string> drawn(std::vector<std::string> from, bool isShuffled) {
    // Shuffles from the back: the last of those left changes places with one picked among them,
    // itself included. With 3 left the index has to be 0, 1 or 2, so the upper bound counts as
    // excluded. Without the shuffle the table's order stays.
    for (size_t left = from.size(); isShuffled && left > 1; --left)
        std::swap(from[left - 1], from[size_t(engine::Random::range(0, int(left)))]);
    return from;
}

// One that has no right answer isn't asked. There are never more answers than buttons.
void Body::makeQuestions(const std::vector<std::string>& ids) {
    questions_.clear();
    const base::Hash recipe = StrId::cnv(quizParam_->recipeId);
    const auto recipes = Singleton<Quest_Quiz_RecipeTableAccessor>::Instance();
    const auto table = Singleton<Quest_Quiz_QuestionTableAccessor>::Instance();
    // Checked before a column of the recipe is read. The old questions are already gone, so a
    // failure here leaves an empty quiz.
    if (!recipes->containsKeyHash(recipe)) return Error::stop("no quiz recipe " + quizParam_->recipeId);
    const MessageTableAccessor::MessageTable messages(recipes->getMsgSheetId(recipe));
    genreText_->setText(messages.getMessage("QUIZ_MSG_GENRE"));
    const bool isShuffled = recipes->getAnswerShuffle(recipe);
    // How many wrong answers may be shown, one place being kept for the right one. An answer
    // number of 4 with 3 buttons gives 2. It can come out as -1, which the clamp below turns into
    // 0.
    const int most = std::min(int(recipes->getAnswerNumber(recipe)), int(selectBtnList_.size())) - 1;

    for (const std::string& name : ids) {
        const base::Hash id = StrId::cnv(name);
        const bool isKnown = table->containsKeyHash(id);
        // A question may list several right answers. Just the first of the drawn list is used,
        // which is a random one when shuffled.
        const auto right = drawn(isKnown ? table->getSuccesses(id).toArray() : std::vector<std::string>(), isShuffled);
        if (right.empty()) {
            Error::stop("successe is null: " + name);
            continue;
        }
        std::vector<std::string> answers = drawn(table->getFailures(id).toArray(), isShuffled);
        // Cut after the draw, so a shuffled question gets a random choice of its wrong answers.
        // The clamp keeps the list from growing.
        answers.resize(size_t(std::clamp(most, 0, int(answers.size()))));
        // Where the right answer goes. Shuffled, it may be before, between or after the wrong
        // ones: 3 of them give 0 to 3. Otherwise it is the number of wrong answers with a smaller
        // hash, which is the same at every play: hashes 5, 9 and 2 against 6 give 2.
        int place = 0;
        if (isShuffled)
            place = engine::Random::range(0, int(answers.size()) + 1);
        else
            for (const std::string& wrong : answers) place += StrId::cnv(wrong) < StrId::cnv(right.front());
        // After the insertion the place is the index of the right answer, and is stored as
        // correctIdx.
        answers.insert(answers.begin() + place, right.front());

        Question question{messages.getMessage(table->getSentence(id)), {}, place, recipes->getTimelimitSeconds(recipe)};
        // Keys become texts only now, since the hashes above are made from the keys.
        for (const std::string& key : answers) question.answers.push_back(messages.getMessage(key));
        questions_.push_back(std::move(question));
    }
}

// --- a question

Routine Body::play() {
    reset();
    if (!hasNext()) co_return Error::stop("overfrow progress");
    // A copy, because the routine is suspended below and questions_ may be cleared or rebuilt in
    // the meantime.
    const Question question = questions_[size_t(info_.progress)];
    questionsText_->setText(question.question);
    for (size_t i = 0; i < selectBtnList_.size(); ++i) {
        const bool isUsed = i < question.answers.size();
        selectBtnList_[i]->object()->setActive(isUsed);
        if (!isUsed) continue;
        selectBtnList_[i]->setLabel(question.answers[i]);
        selectBtnList_[i]->setStatus(QuizButton::Status::Shown);
    }
    // Forgets the tap of the question before; otherwise the wait would end at once with that old
    // choice.
    selectIdx_ = -1;
    selectBtnCg_->setInteractable(true);
    selectBtnCg_->setTakesHits(true);

    const engine::Ref<Body> self = this;
    co_await waitForAnswer(question);
    // After an exit nothing is graded, so progress, lives and result_ stay as they were.
    if (self && !toExit_) grade(question);
}

Routine Body::waitForAnswer(Question question) {
    const auto limit = float(question.timeLimit);
    // Filled before the flag is raised, because eachUpdate() starts counting as soon as it sees
    // the flag.
    timeCountDown_ = limit;
    playTimeCountDown_ = true;
    bool isWarned = false;
    // The reference is tested first: the body may have gone during the frame just waited for, and
    // the other conditions read its members.
    for (const engine::Ref<Body> self = this; self && !toExit_ && selectIdx_ < 0; co_await engine::nextFrame()) {
        // A limit of 0 would divide by zero; it counts as time already up.
        const float rate = limit > 0 ? timeCountDown_ / limit : 0;
        // The exchange lets the warning sound once, at half time: with 10 seconds, when 5 are
        // left. A sound that was never set is an empty string and is skipped.
        if (rate <= 0.5f && !std::exchange(isWarned, true))
            if (const std::string& sound = soundMap_[alertSound]; !sound.empty()) Sound::Player::playSE(sound);
        // Rounded up, so 2.3 seconds read as 3 and 0 appears only when the time has run out.
        timerAnim_->setInteger("TimeUp", int(std::ceil(timeCountDown_)));
        timer_.set(engine::clamp01(rate));
        // Tested after the gauge is drawn, so the gauge is seen empty before the wait ends.
        // selectIdx_ is still -1 then, and grade() counts that as wrong.
        if (!playTimeCountDown_) break;
    }
}

void Body::eachUpdate() {
    if (toExit_ || !playTimeCountDown_) return;
    // Held at zero: 0.01 left and a frame of 0.02 give 0, and the flag falls, which tells
    // waitForAnswer() that time is up.
    timeCountDown_ = std::max(timeCountDown_ - engine::Time::delta(), 0.f);
    playTimeCountDown_ = timeCountDown_ > 0;
}

void Body::grade(const Question& question) {
    using Status = QuizButton::Status;
    // Stops the clock, so that the time left can be kept in result_ below.
    playTimeCountDown_ = false;
    selectBtnCg_->setInteractable(false);
    selectBtnCg_->setTakesHits(false);
    // The right answer is tested first, so a right tap shows Right and not Wrong. When time ran
    // out no button matches -1, and the right one alone is revealed.
    for (int i = 0; i < int(selectBtnList_.size()); ++i)
        selectBtnList_[size_t(i)]->setStatus(i == question.correctIdx ? Status::Right
                                             : i == selectIdx_        ? Status::Wrong
                                                                      : Status::Hidden);
    const bool isRight = selectIdx_ == question.correctIdx;
    // The answer is written at the old index and progress then moves on. From here param() tells
    // of the next question, while result_ keeps this one.
    info_.answerList[size_t(info_.progress++)] = isRight ? AnswerType::Correct : AnswerType::Wrong;
    result_ = {isRight, selectIdx_, timeCountDown_};
    // Has to follow the line that stores the answer, as the total is counted from that list.
    updateRewards();
    // The life marks don't change until updateUI() runs, by the script or at the next play().
    if (!isRight) info_.life = std::max(info_.life - 1, 0);
}

// --- what is seen

void Body::reset() {
    // Wipes what is seen, not what is known: progress, lives and result_ stay, so param() can
    // still be asked afterwards.
    updateUI();
    questionsText_->setText("");
    for (const auto& button : selectBtnList_) {
        button->setLabel("");
        button->setStatus(QuizButton::Status::Hidden);
    }
    selectBtnCg_->setInteractable(false);
    selectBtnCg_->setTakesHits(false);
    timer_.set(1);
}

int Body::correctCount() const {
    return int(std::count(info_.answerList.begin(), info_.answerList.end(), AnswerType::Correct));
}
void Body::updateRewards() {
    // With 100 for a right answer and 3 of them right, the total shows 300.
    rewardTotalNum_->setValue(double(info_.rewardCount * correctCount()));
    rewardGetNum_->setValue(double(info_.rewardCount));
}

void Body::updateUI() {
    // Progress counts from 0, the player from 1.
    questionNum_->setValue(info_.progress + 1);
    updateRewards();
    for (int i = 0; i < int(life_.size()); ++i) {
        // With 2 lives left of 3, marks 0 and 1 are on and mark 2 is off.
        life_[size_t(i)].on_->setActive(i < info_.life);
        life_[size_t(i)].off_->setActive(i >= info_.life);
    }
    for (size_t i = 0; i < score_.size(); ++i) {
        // Guards the index below, as there may be more marks than questions. An unanswered
        // question shows its mark with neither sign.
        const bool isUsed = i < info_.answerList.size();
        score_[i].root_->setActive(isUsed);
        score_[i].success_->setActive(isUsed && info_.answerList[i] == AnswerType::Correct);
        score_[i].failed_->setActive(isUsed && info_.answerList[i] == AnswerType::Wrong);
    }
}

const ScrArg* Body::param(const std::string& asked) const {
    const std::string name = base::toLower(asked);
    // Answered apart from the rest, because it is a fraction and the table below holds whole
    // numbers.
    if (name == "timer") return ScrArg::ret(result_.Timer);
    // Yes and no become 1 and 0. The table is filled anew at each call, so the entry for the
    // answer count needs hasNext() even when another name is asked.
    const std::pair<const char*, int> values[] = {
        {"isanswer", result_.SelectIdx >= 0},
        {"selectidx", result_.SelectIdx},
        {"iscorrect", result_.IsCorrect},
        {"progress", info_.progress},
        {"life", info_.life},
        {"lifemax", info_.lifeMax},
        {"correctcount", correctCount()},
        {"answercount", hasNext() ? int(questions_[size_t(info_.progress)].answers.size()) : 0},
        {"questioncount", int(questions_.size())},
        {"continue", info_.life > 0 && hasNext()},
        {"exit", toExit_}};
    for (const auto& [known, value] : values)
        if (name == known) return ScrArg::ret(value);
    // An unknown name can't be told from a real 0.
    return ScrArg::ret(0);
}

}
