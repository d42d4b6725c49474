#pragma once
#include "ui/controls/DragMove.h"
#include <array>

// A small elephant beside the supporters. It cries when it is tapped, can be carried about, and sulks when it was
// thrown away.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

namespace DragMove {

class Elem : public Common::UI::DragMove::ElemBase {
public:
    enum class ElemType { Grid, Mobile, Trash };
    ElemType Type() const { return type_; }
    void fields(engine::Fields& f) override;

private:
    ElemType type_ = ElemType::Grid;
};
ENUM_NAMES(Elem::ElemType, {"Grid", 0}, {"Mobile", 1}, {"Trash", 2})

// Knows over which of its other things the carried one is.
class Manager : public Common::UI::DragMove::ManagerBase {
public:
    using OnPlace = std::function<void(Elem* current, engine::Vector2 position)>; // null: over none
    OnPlace DragOutCallback, DragBeginHoverCallback;

    bool dragStart(Common::UI::DragMove::ElemBase* elem) override;
    void moveDragElem(Common::UI::DragMove::ElemBase* elem, engine::Vector2 position) override;
    void dragEnd(Common::UI::DragMove::ElemBase* elem, engine::Vector2 position) override;

private:
    engine::Ref<Elem> lastOverElem_, lastHoverElem_;
};

}

class MascotPluginCtrl : public ComponentEx {
public:
    struct Mascot {
        using Objects = std::vector<engine::Ref<engine::Object>>;
        enum class State { Idle, Hold, Hate, Hide };

        engine::Ref<engine::Object> root, collider;
        Objects idelMsgList, holdMsgList, hateMsgList; // what it says
        std::array<int, 4> transCount_{};              // taps, by state

        void reset(State state, bool forced); // not forced: by a tap
        int getTapCount(State state) const { return transCount_[size_t(state)]; }
        static int build(const Objects& objects, int index);
        static int buildRandom(const Objects& objects, int lastIndex); // never the same twice, where there are two
        void fields(engine::Fields& f);

        int lastIdelActiveIdx_ = -1, lastHoldActiveIdx_ = -1, lastHateActiveIdx_ = -1;
    };
    struct Trash {
        enum class State { Empty, Full, Hide };
        engine::Ref<engine::Object> empty, full;
        State state = State::Hide;
        void reset(State next);
        void fields(engine::Fields& f);
    };

    void setup();
    void reset(); // the panel opens
    void hide() { mascot_.reset(Mascot::State::Hide, true); }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void drop(DragMove::Elem* under, engine::Vector2 position);

    Mascot mascot_;
    Trash trash_;
    float showTrashLength_ = 300; // of a drag, until the box is there
    engine::Ref<DragMove::Manager> manager_;
    engine::Ref<DragMove::Elem> mascotElm_, trashElm_;
    Mascot::State defMascotState_ = Mascot::State::Idle;
    engine::Vector2 mascotDefPos_;
    bool isSetuped_ = false;
};

}
