#pragma once
#include "engine/Stream.h"
#include "screens/minigames/MiniGame.h"
#include "screens/minigames/puzzle/DragMove.h"

namespace UI {
class UIButtonEx;
class UITextEx;
}
namespace engine {
class CanvasGroup;
class Routine;
}

// Puzzles on a board of tiles.
namespace Scenario::MiniGame::DragPuzzle {

class BodyBase : public Base {
public:
    virtual std::string BinderPrefix() const = 0; // of the names of its functions
    void setIntaractable(bool isOn);
    void fields(engine::Fields& f) override;

protected:
    void setupBoard();
    engine::Ref<DragMove::Manager> manager_;
    engine::Ref<engine::CanvasGroup> cg_; // all of the game
    engine::Ref<engine::RectTransform> area_;
    engine::Ref<engine::GridLayout> glg_; // tells the size of cells
    engine::Ref<engine::Texture> tex_;
};

// A picture whose parts have got mixed up.
namespace Arrange {

class Body : public BodyBase {
public:
    void setup(ScenarioPlayer* player) override;
    std::string BindName() const override { return "MiniGame_DragPuzzle_Arrange"; }
    std::string BinderPrefix() const override { return "arrange_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine play();
    engine::Routine setTexture(std::string name);
    engine::Stream<engine::Unit> fade(float from, float to) const;

    engine::Ref<engine::CanvasGroup> texCg_; // the picture
    engine::Ref<::UI::UIButtonEx> testArrangeBtn_, testShuffleBtn_;
    bool isClear_ = false;
};

}

// Pipes that lead somewhere once they lie in the right order.
namespace DragMove {

class Peice : public Elem {
public:
    enum class CtrlType { Move, Fixinq };
    enum class Shape { None, Horizontal, Vertical, T2L, T2R, B2L, B2R };
    using Direction = Manager::Direction;

    bool IsCtrlTypeMove() const { return ctrlType_ == CtrlType::Move; }
    std::optional<engine::Vector2> getPosition(float progress) const; // none: no path
    Direction getNextElemDirection(bool isAtEnd) const;
    float getStartProgress(Direction entry) const; // -1: it is closed on that side
    void resetupPos();

    void setup(Common::UI::DragMove::ManagerBase* manager) override;
    void setupMovePosition(engine::Vector2 destination) override;
    void endDrag(engine::PointerEvent& event) override;
    void fields(engine::Fields& f) override;

private:
    CtrlType ctrlType_ = CtrlType::Move;
    Shape direction_ = Shape::None;
    std::vector<engine::Vector3> posList_; // control points of its path
};
ENUM_NAMES(Peice::CtrlType, {"Move", 0}, {"Fixinq", 1})
ENUM_NAMES(Peice::Shape, {"None", 0}, {"Horizontal", 1}, {"Vertical", 2}, {"T2L", 3}, {"T2R", 4}, {"B2L", 5},
           {"B2R", 6})

}

namespace Pipeline {

class Body;

// What runs through the pipes.
class Walker : public ComponentEx {
public:
    std::function<void()> onArrived; // at the last piece
    void setting(DragMove::Manager* board, int startIdx, int endIdx);
    void setSpeed(float speed) { speed_ = speed; } // pieces a second
    void reset();
    void play();
    DragMove::Peice* CurrentPeice() const { return currentPeice_; }
    void eachUpdate() override;

private:
    void goOn();
    engine::Ref<DragMove::Manager> board_;
    engine::Ref<DragMove::Peice> currentPeice_;
    int startIdx_ = 0, endIdx_ = 0;
    float speed_ = 0.2f, progress_ = 0;
    bool isPlay_ = false, progPositive_ = true;
};

class Body : public BodyBase {
public:
    void setup(ScenarioPlayer* player) override;
    std::string BindName() const override { return "MiniGame_DragPuzzle_Pipeline"; }
    std::string BinderPrefix() const override { return "pipeline_"; }
    void bind(FunctionUtil::FunctionBinder& binder) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    bool isCtrlPeice(const DragMove::Elem* tile) const;
    void solve();
    engine::Ref<Walker> walker_;
    float speed_ = 0.2f, quickSpeed_ = 1;
    int startIdx_ = 0, endIdx_ = 0;
    engine::Ref<::UI::UIButtonEx> testResetBtn_, testPlayBtn_, testShuffleBtn_, testQuickBtn_;
    engine::Ref<engine::Object> solvedObj_; // what the player sees then
    std::string solvedSE_;
};

}

}
