#include "screens/minigames/puzzle/DragPuzzle.h"
#include "app/RegularGarbageCollector.h"
#include "engine/Time.h"
#include "engine/drawing/Texture.h"
#include "engine/widgets/Canvas.h"
#include "engine/widgets/Layout.h"
#include "math/BezierCurve.h"
#include "math/NTween.h"
#include "scenario/Loads.h"
#include "scenario/ScenarioPlayer.h"
#include "script/FunctionBinder.h"
#include "sound/Player.h"
#include "ui/UIImageEx.h"
#include "ui/controls/UIButtonEx.h"
#include "ui/text/UITextEx.h"

COMPONENT(Scenario::MiniGame::DragPuzzle::Arrange::Body)
COMPONENT(Scenario::MiniGame::DragPuzzle::DragMove::Peice)
COMPONENT(Scenario::MiniGame::DragPuzzle::Pipeline::Walker)
COMPONENT(Scenario::MiniGame::DragPuzzle::Pipeline::Body)

namespace Scenario::MiniGame::DragPuzzle {

using engine::Routine, engine::Vector2;

void BodyBase::fields(engine::Fields& f) {
    f("manager_", manager_);
    f("cg_", cg_);
    f("area_", area_);
    f("glg_", glg_);
    f("tex_", tex_);
}
void BodyBase::setIntaractable(bool isOn) {
    cg_->setInteractable(isOn);
    cg_->setTakesHits(isOn);
}
void BodyBase::setupBoard() {
    manager_->setupManager(engine::Canvas::of(*this), area_->size(), *glg_);
    manager_->setupElement(tex_);
}

// --- a picture

void Arrange::Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("texCg_", texCg_);
    f("testArrangeBtn_", testArrangeBtn_);
    f("testShuffleBtn_", testShuffleBtn_);
}

void Arrange::Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    setupBoard();
    manager_->DragEndPieceCallback = [this](const std::vector<DragMove::Elem*>& tiles) {
        int home = 0;
        for (int i = 0; i < int(tiles.size()); ++i) home += tiles[size_t(i)]->Index == i;
        if (home == int(tiles.size())) isClear_ = true;
    };
    if (testArrangeBtn_)
        testArrangeBtn_->onClick.add([this] {
            manager_->elemArrange(false);
            isClear_ = true;
        });
    if (testShuffleBtn_) testShuffleBtn_->onClick.add([this] { manager_->elemShuffle({}, false); });
}

void Arrange::Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [this] { setIntaractable(false); });
    binder.bindSA(BinderPrefix() + "open", [this] { cg_->setAlpha(1); });
    binder.bindSA(BinderPrefix() + "close", [this] { cg_->setAlpha(0); });
    binder.bindSAE(BinderPrefix() + "setTexture", [this](ScrArg name) { return setTexture(name.Str().value_or("")); });
    binder.bindSA(BinderPrefix() + "shuffle",
                  [this](const ScrArg& isImmediate) { manager_->elemShuffle({}, isImmediate.Bool()); });
    binder.bindSAE(BinderPrefix() + "play", [this] { return play(); });
    binder.bindSA(BinderPrefix() + "result", [](const ScrArg&) { return ScrArg::ret(0); });
}

Routine Arrange::Body::play() {
    isClear_ = false;
    setIntaractable(true);
    while (!isClear_) co_await engine::nextFrame();
    setIntaractable(false);
}

engine::Stream<engine::Unit> Arrange::Body::fade(float from, float to) const {
    return PMath::NTween::tweenAsObservable(0.5f, from, to, PMath::NTweener::easeIn).map([cg = texCg_](float alpha) {
        if (cg) cg->setAlpha(alpha);
    });
}

// Where it can't be loaded, the picture that there is comes back: nobody could solve an empty board.
Routine Arrange::Body::setTexture(std::string name) {
    const engine::Ref<Arrange::Body> self = this;
    co_await fade(1, 0).run();
    if (!self) co_return;
    if (!tex_ || tex_->name() != name) {
        co_await RegularGarbageCollector::unloadResources().run();
        engine::Ref<engine::Texture> loaded;
        try {
            loaded = (co_await loadAsset<engine::Texture2D>(name).run()).value_or(nullptr);
        } catch (const std::exception&) {
            reportFailure("画像の読み込みに失敗", std::current_exception());
        }
        if (!self) co_return;
        if (loaded) {
            tex_ = loaded;
            manager_->setupElement(tex_);
        }
    }
    co_await fade(0, 1).run();
}

// --- pipes

namespace DragMove {

void Peice::fields(engine::Fields& f) {
    Elem::fields(f);
    f("ctrlType_", ctrlType_);
    f("direction_", direction_);
}

void Peice::setup(Common::UI::DragMove::ManagerBase* manager) {
    Elem::setup(manager);
    resetupPos();
    if (Image()) Image()->setColour(IsCtrlTypeMove() ? engine::Colour::white() : engine::Colour{0.5f, 0.5f, 0.5f, 1});
}
void Peice::setupMovePosition(Vector2 destination) {
    Elem::setupMovePosition(destination);
    resetupPos();
}
void Peice::endDrag(engine::PointerEvent& event) {
    Elem::endDrag(event);
    resetupPos();
}

// The sides that each shape joins, from its beginning to its end.
static constexpr struct {
    Peice::Direction from, to;
    const char* label;
} pipes[] = {
    {Peice::Direction::Top, Peice::Direction::Top, ""},      {Peice::Direction::Left, Peice::Direction::Right, "━"},
    {Peice::Direction::Top, Peice::Direction::Bottom, "┃"},  {Peice::Direction::Top, Peice::Direction::Left, "┛"},
    {Peice::Direction::Top, Peice::Direction::Right, "┗"},   {Peice::Direction::Bottom, Peice::Direction::Left, "┓"},
    {Peice::Direction::Bottom, Peice::Direction::Right, "┏"}};

void Peice::resetupPos() {
    posList_.clear();
    const auto& pipe = pipes[size_t(direction_)];
    if (auto* label = object()->getInChildren<::UI::UITextEx>(true)) label->setText(pipe.label);
    if (direction_ == Shape::None) return;
    const Vector2 half = Target()->size() / 2;
    const engine::Vector3 centre = DestinationPosition();
    const auto side = [&](Direction direction) {
        constexpr Vector2 ways[] = {{0, 1}, {1, 0}, {0, -1}, {-1, 0}};
        return centre + engine::Vector3(ways[size_t(direction)] * half);
    };
    posList_.push_back(side(pipe.from));
    if (direction_ != Shape::Horizontal && direction_ != Shape::Vertical) posList_.push_back(centre);
    posList_.push_back(side(pipe.to));
}

std::optional<Vector2> Peice::getPosition(float progress) const {
    if (posList_.empty()) return {};
    return PMath::BezierCurve::evaluate(posList_, progress).xy();
}
Peice::Direction Peice::getNextElemDirection(bool isAtEnd) const {
    const auto& pipe = pipes[size_t(direction_)];
    return isAtEnd ? pipe.to : pipe.from;
}
float Peice::getStartProgress(Direction entry) const {
    const auto& pipe = pipes[size_t(direction_)];
    if (direction_ == Shape::None) return -1;
    return entry == pipe.from ? 0 : entry == pipe.to ? 1 : -1;
}

}

namespace Pipeline {

using DragMove::Peice;

void Walker::setting(DragMove::Manager* board, int startIdx, int endIdx) {
    board_ = board;
    startIdx_ = startIdx;
    endIdx_ = endIdx;
    reset();
}

void Walker::reset() {
    isPlay_ = false;
    currentPeice_ = static_cast<Peice*>(board_->getElem(startIdx_));
    progress_ = 0;
    progPositive_ = true;
    if (const auto at = currentPeice_ ? currentPeice_->getPosition(0) : std::nullopt)
        rectTransform()->setAnchoredPosition(*at);
}
void Walker::play() {
    reset();
    isPlay_ = true;
}

void Walker::eachUpdate() {
    const auto at = isPlay_ && currentPeice_ ? currentPeice_->getPosition(progress_) : std::nullopt;
    if (!at) return;
    rectTransform()->setAnchoredPosition(*at);
    const float step = engine::Time::delta() * speed_;
    progress_ = engine::clamp01(progress_ + (progPositive_ ? step : -step));
    if (progress_ == (progPositive_ ? 1 : 0)) goOn();
}

void Walker::goOn() {
    isPlay_ = board_->getSlotIdx(currentPeice_) != endIdx_;
    if (!isPlay_) return onArrived ? onArrived() : void();
    const Peice::Direction exit = currentPeice_->getNextElemDirection(progress_ > 0.5f);
    auto* next = static_cast<Peice*>(board_->getFacingElem(currentPeice_, exit));
    isPlay_ = next;
    if (!next) return;
    currentPeice_ = next;
    const float start = next->getStartProgress(DragMove::Manager::convEnterDirection(exit));
    progress_ = engine::clamp01(start);
    progPositive_ = start < 0.5f;
    isPlay_ = start >= 0; // else there is a gap
}

void Body::fields(engine::Fields& f) {
    BodyBase::fields(f);
    f("walker_", walker_);
    f("speed_", speed_);
    f("quickSpeed_", quickSpeed_);
    f("startIdx_", startIdx_);
    f("endIdx_", endIdx_);
    f("testResetBtn_", testResetBtn_);
    f("testPlayBtn_", testPlayBtn_);
    f("testShuffleBtn_", testShuffleBtn_);
    f("testQuickBtn_", testQuickBtn_);
    f("solvedObj_", solvedObj_);
    f("solvedSE_", solvedSE_);
}

// The water stands on one, and neither the tap nor the flower moves.
bool Body::isCtrlPeice(const DragMove::Elem* tile) const {
    const auto* piece = static_cast<const Peice*>(tile);
    const Peice* current = walker_->CurrentPeice();
    return piece->IsCtrlTypeMove() && piece->Index != startIdx_ && piece->Index != endIdx_ &&
           (!current || piece->Index != current->Index);
}

void Body::setup(ScenarioPlayer* player) {
    BodyBase::setup(player);
    setupBoard();
    walker_->setting(manager_, startIdx_, endIdx_);
    walker_->onArrived = [this] { solve(); };
    manager_->DragCheckCallback = [this](Common::UI::DragMove::ElemBase* tile) {
        return isCtrlPeice(static_cast<DragMove::Elem*>(tile));
    };
    manager_->DragOutCheckCallback = [this](DragMove::Elem*, DragMove::Elem* target) { return isCtrlPeice(target); };
    const auto colour = [this](int cell, engine::Colour colour) {
        if (auto* piece = manager_->getElem(cell); piece && piece->Image()) piece->Image()->setColour(colour);
    };
    colour(startIdx_, {0, 1, 1, 1});
    colour(endIdx_, {1, 0.92f, 0.016f, 1});
    const auto press = [](const engine::Ref<::UI::UIButtonEx>& button, std::function<void()> act) {
        if (button) button->onClick.add(std::move(act));
    };
    press(testResetBtn_, [this] { walker_->reset(); });
    press(testPlayBtn_, [this] { walker_->play(); });
    press(testShuffleBtn_, [this] { manager_->elemShuffle({startIdx_, endIdx_}, false); });
}

// From now on a tap anywhere is the script's, which waits for it.
void Body::solve() {
    setIntaractable(false);
    if (player_) player_->awaitGame(false);
    if (solvedObj_) solvedObj_->setActive(true);
    if (!solvedSE_.empty()) Sound::Player::playSE(solvedSE_);
}

void Body::eachUpdate() { walker_->setSpeed(testQuickBtn_ && testQuickBtn_->IsHolded() ? quickSpeed_ : speed_); }

static Routine oneFrame() { co_await engine::nextFrame(); }

void Body::bind(FunctionUtil::FunctionBinder& binder) {
    BodyBase::bind(binder);
    binder.bindSA(BinderPrefix() + "reset", [] {});
    binder.bindSA(BinderPrefix() + "open", [this] { cg_->setAlpha(1); });
    binder.bindSA(BinderPrefix() + "close", [this] { cg_->setAlpha(0); });
    binder.bindSA(BinderPrefix() + "setIntaractable", [this](const ScrArg& isOn) { setIntaractable(isOn.Bool()); });
    binder.bindSAE(BinderPrefix() + "play", [] { return oneFrame(); }); // the player lets the water run
    binder.bindSA(BinderPrefix() + "result", [](const ScrArg&) { return ScrArg::ret(0); });
}

}

}
