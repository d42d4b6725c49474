#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"

namespace UI {
class UITextEx;
}

namespace BattleUI {

// What the battle has brought so far, with a counter for each kind of box and one for cubes.
class UIDropItems : public ComponentEx {
public:
    enum class TreasureType : int { NoneMask, Copper, Silver, Gold };
    struct Info {
        base::Hash catId;
        int tresureType = 0;
        int category = 10;   // of the catalog
        bool isMask = false; // it came in a box
        int amount = 0;
    };
    using Infos = std::vector<Info>;

    Info addItem(int treasureType, const std::string& catalogId, int amount);
    void reset();
    void onRemove();
    const Infos& TresureList() const { return tresureList_; }
    Infos CubeList() const;
    Infos NoneMaskList() const; // the others

    void fields(engine::Fields& f) override;

private:
    struct Item {
        void add(int amount);
        void clear();
        void fields(engine::Fields& f);
        engine::Ref<engine::Object> obj;
        engine::Ref<UI::UITextEx> text;
        int count = 0;
    };
    std::vector<Item> items_; // by type
    Infos noneMaskList_, tresureList_;
};

}
