#pragma once
#include "battle/hud/UIDropItems.h"
#include "ui/lists/ScrollHolder.h"

namespace UI {
class UIImageEx;
class UITextEx;
}
namespace Sub::UI::SimpleWindow {
class SimpleWindow;
}

// What a battle has brought so far, as the pause and a defeat show it: cubes, then boxes, then all else.
namespace BattleUI::DropItem {

namespace Holders = Common::PageLayout::BaseHolders;

struct ElemInfo : Holders::ElemInfo {
    explicit ElemInfo(const UIDropItems::Info& drop);
    base::Hash CatId() const override { return tresureType ? base::Hash() : id; } // nobody knows yet what a box holds

    base::Hash id;
    int tresureType = 0, amount = 0;
    float sortPriority = 0; // of the catalog; boxes stay in the order in which they came
    int group = 0;          // cubes, boxes, all else
};

class Elem : public Holders::Elem<ElemInfo> {
public:
    void fields(engine::Fields& f) override;

protected:
    void reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Holders::Entry& info) override;

private:
    engine::Ref<UI::UITextEx> amount_;
    engine::Ref<UI::UIImageEx> img_;        // of a box
    std::vector<engine::Colour> treasures_; // by type, from 1
};

class ScrollHolder : public Holders::RowList<ElemInfo, Elem, Holders::ElementPrefab> {
public:
    void setup(Holders::TexManager* texMngr);
    void show(const UIDropItems& drops);
    void closeDetailWindow();

    void destroyed() override;

private:
    void openDetail(const ElemInfo& drop);

    engine::Ref<Sub::UI::SimpleWindow::SimpleWindow> detWin_;
};

}
