#pragma once
#include "base/Value.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <array>
#include <functional>

namespace BattleUI::Builder {

class EditRect;
namespace DragMove {
class Manager;
}

// How large the player can make an element, and how it is called.
class EditParam : public ComponentEx {
public:
    const std::string& MsgId() const { return msgId_; }
    float MinScale() const { return minScale_; }
    float MaxScale() const { return maxScale_; }

    void fields(engine::Fields& f) override;

private:
    std::string msgId_;
    float minScale_ = 0.5f, maxScale_ = 3;
};

// Where the display's buttons and gauges lie, and how large they are. The player keeps up to four arrangements, in an
// option: for each element, by its name, a place and a scale in its own parent. At the parent's origin it lies as
// usual. The editor has a body of its own over pictures of the elements.
class Body : public ComponentEx {
public:
    static constexpr int SLOTS = 4;
    using Elements = std::vector<engine::Ref<engine::RectTransform>>;

    void setup();
    bool IsInit() const { return isInit_; }
    void build(bool useDefault);  // else as the player has it in the present slot
    std::function<void()> OnHeld; // they lie inside another screen, or are built as the player has them

    // --- in the editor

    void startEdit();
    void endEdit();
    void apply(); // stores what is seen in the present slot
    void reset(); // the same with the usual places
    bool IsEditing() const { return isEditing_; }
    bool IsChanged() const { return isChanged_; } // since it was last built
    const std::vector<engine::Ref<EditRect>>& ElemRectList() const { return elemRect_; }
    std::function<void(engine::RectTransform* element)> OnDragDown, OnDragEnd;

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    // Who arranged her buttons on a wide screen has them inside an upright one, too, and later where she wanted them.
    struct Wish {
        engine::Ref<engine::Transform> parent; // its own, where it isn't being edited
        engine::Vector2 wanted, held;          // in that parent
    };
    void learnWishes();
    void holdInside();

    using Slots = std::array<base::Value, SLOTS>; // a map in each: places by names
    static Slots loadJsonData();
    void saveJsonData();
    void setupEditElem(bool isHome); // in its own parent, or in the manager's rectangle

    engine::Ref<DragMove::Manager> manager_; // the editor's
    Elements uiList_, editList_;             // those that are kept; others that can be moved as well
    engine::Ref<EditRect> elemRectPrefab_;
    std::vector<engine::Ref<EditRect>> elemRect_;
    std::vector<Wish> wishes_; // of uiList_
    bool isHeld_ = false;      // the usual places of the display lie inside by themselves
    uint32_t layoutVersion_ = 0;
    bool isInit_ = false, isEditing_ = false, isChanged_ = false;
};

}
