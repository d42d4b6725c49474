#pragma once
#include "screens/catalog/detail/DetailList.h"
#include "screens/catalog/detail/EvoParts.h"
#include "screens/catalog/detail/Recipes.h"

namespace Common::DetailWin {

// What an armament can become: a node for each, and how the chosen one compares.
class EvoTree : public DetailCompenent {
public:
    static constexpr float COMP_HEIGHT = 32, DESC_HEIGHT = 165;
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    // A drag or a long press over the tree chooses nothing.
    void onHoldingBegin() override { isReset_ = false; }
    void onHolding(const InputSystem::FingerInput::DraggedParam& param) override;
    void onHoldingEnd() override { isReset_ = false; }
    static bool isDrag(engine::Vector2 from, engine::Vector2 to);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void setAfterItems(base::Hash id);
    bool setDesc(base::Hash id); // false: there is none

    engine::Ref<engine::RectTransform> component_, top_;
    engine::Ref<CatalogIcon::AutoHandler> base_;
    engine::Ref<::UI::UITextEx> baseType_;
    engine::Ref<::UI::NumericText::Root> basePhase_;
    std::vector<EvoArrows> arrows_; // by number of nodes
    std::vector<EvoNode> after_;
    EvoValues values_;
    engine::Ref<::UI::UITextEx> desc_;

    std::vector<Recipe> recipes_;
    size_t targets_ = 0; // nodes that are shown
    bool isReset_ = false;
};

}
