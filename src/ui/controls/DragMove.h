#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "engine/widgets/PointerEvent.h"

namespace engine {
class Camera;
class Canvas;
}

// Things that the player drags. One that is let go glides back to its place, or to another one that a subclass gives
// it. All positions are those in the parent that the things share.
namespace Common::UI::DragMove {

class ManagerBase;

class ElemBase : public ComponentEx,
                 public engine::PointerClickHandler,
                 public engine::PointerDownHandler,
                 public engine::PointerUpHandler,
                 public engine::BeginDragHandler,
                 public engine::DragHandler,
                 public engine::EndDragHandler {
public:
    static constexpr float MOVE_HALF_LIFE = 0.04f;

    virtual void setup(ManagerBase* manager);
    virtual void setupMovePosition(engine::Vector2 destination); // glides there
    virtual void forceMovePosition(engine::Vector2 destination); // is there in the next frame
    engine::RectTransform* Target() const;                       // what moves
    void letGo();                                                // ends a drag where it is, though the finger stays
    bool IsMove() const { return isMove_; }
    bool IsDrag() const { return isDragging_; }
    float MoveDistance() const { return (dragDes_ - dragSrc_).length(); } // of the last drag
    engine::Vector2 DestinationPosition() const { return destinationPosition_; }

    void pointerDown(engine::PointerEvent& event) override;
    void pointerUp(engine::PointerEvent& event) override;
    void pointerClick(engine::PointerEvent& event) override;
    void beginDrag(engine::PointerEvent& event) override;
    void drag(engine::PointerEvent& event) override;
    void endDrag(engine::PointerEvent& event) override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    virtual engine::Vector2 calcInsidePos(engine::Vector2 localPos, engine::Vector2 sizeDelta,
                                          engine::Vector2 scale) const; // held in the manager's area
    ManagerBase* manager() const { return manager_.get(); }

private:
    engine::Vector2 placeFor(const engine::PointerEvent& event) const;

    mutable engine::Ref<engine::RectTransform> target_;
    bool isAreaIgnore_ = false;
    engine::Ref<ManagerBase> manager_;
    engine::Vector2 prePosition_, destinationPosition_;
    engine::Vector2 dragPosDifference_; // from the finger to the thing, as it was taken
    engine::Vector2 dragSrc_, dragDes_;
    bool isDragging_ = false, isMove_ = false;
    float rate_ = 0, moveTime_ = 0;
};

class ManagerBase : public ComponentEx {
public:
    enum class AxisLockType { None, X, Y }; // which coordinate stays at the destination's
    struct Slot {
        engine::Rect rect; // x, y: where the thing was, in its middle
        engine::Ref<ElemBase> elem;
    };
    using Told = std::function<void(ElemBase* current)>;

    Told ClickCallback, DownCallback, UpCallback, DragBeginCallback, DragEndCallback;
    std::function<bool(ElemBase* current)> DragCheckCallback; // false: it can't be dragged now
    std::optional<engine::Vector4> Area;                      // left, top, right, bottom

    virtual void setup(engine::Canvas* canvas); // none: the game's
    void addSlot(ElemBase* elem);
    void clearSlot() { slotList_.clear(); }
    std::vector<ElemBase*> AllElemBase() const;
    int ElemCount() const { return int(slotList_.size()); }
    void measureArea(); // the screen may have another size since
    static engine::Vector2 heldIn(engine::Vector4 area, engine::Vector2 pos, engine::Vector2 size);
    engine::Vector2 getScreen2LocalPosition(engine::Vector2 screen) const;
    void setViewEnabled(bool enabled);
    AxisLockType AxisLock() const { return axisLock_; }

    virtual void click(ElemBase* elem);
    virtual void down(ElemBase* elem);
    virtual void up(ElemBase* elem);
    virtual bool dragStart(ElemBase* elem);
    virtual void dragEnd(ElemBase* elem, engine::Vector2 dragEndLocalPos);
    virtual void moveDragElem(ElemBase* /*elem*/, engine::Vector2 /*dragEndLocalPos*/) {} // at each move

    void created() override;
    void fields(engine::Fields& f) override;

protected:
    std::vector<Slot> slotList_;

private:
    engine::Ref<engine::Canvas> canvas_;
    AxisLockType axisLock_ = AxisLockType::None;
    engine::Ref<engine::RectTransform> areaView_; // may be missing
    std::vector<engine::Ref<ElemBase>> elemList_;
    engine::Ref<engine::RectTransform> canvasRectTransform_;
    engine::Ref<engine::Camera> uiCamera_;
};
ENUM_NAMES(ManagerBase::AxisLockType, {"None", 0}, {"X", 1}, {"Y", 2})

}
