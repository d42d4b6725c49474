#pragma once
#include "engine/Math.h"
#include "engine/Texture.h"
#include "screens/catalog/detail/DetailList.h"
#include "screens/catalog/detail/Recipes.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace UI {
class SliderEx;
class UIFlipButton;
class UIImageEx;
class UITextEx;
namespace NumericText {
class Root;
}
}

namespace Common::DetailWin {

// What an armament can become: a node for each, and how the chosen one compares.
class EvoTree : public DetailCompenent {
public:
    static constexpr float COMP_HEIGHT = 32, DESC_HEIGHT = 165, NodeGap = 16;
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
    struct After { // something that it can become
        engine::Ref<engine::Object> obj_;
        engine::Ref<::UI::UIFlipButton> btn_;
        engine::Ref<CatalogIcon::AutoHandler> icon_;
        engine::Ref<::UI::UITextEx> type_;
        engine::Ref<::UI::NumericText::Root> phase_;
        engine::Ref<::UI::UITextEx> name_;
        engine::Ref<engine::Object> selectionFrame_, notSelectionFrame_;
        base::Hash id_;
        void select(bool isSelected) const;
        void fields(engine::Fields& f);
    };
    struct Comp { // a value, as a share of the present one
        static constexpr float TIME = 1;
        engine::Ref<engine::Object> obj_;
        engine::Ref<engine::CanvasGroup> cg_;
        engine::Ref<::UI::UITextEx> name_;
        engine::Ref<::UI::UIImageEx> nameDeco_;
        engine::Ref<::UI::SliderEx> under100_, over100_;
        engine::Ref<::UI::NumericText::Root> value_;
        float from = 0, to = 0, shown = 0, time = TIME;
        void begin(float value);
        void step(float dt);
        void show(float ratio);
        void fields(engine::Fields& f);
    };
    struct SelectArrow {
        engine::Ref<engine::Object> selectFrame_, notSelectFrame_;
        void fields(engine::Fields& f);
    };
    struct SelectArrows { // to so many nodes
        engine::Ref<engine::Object> obj_;
        std::vector<SelectArrow> selecter_;
        void select(int branch) const; // below 0: none
        void fields(engine::Fields& f);
    };

    void setAfterItems(base::Hash id);
    std::string setDesc(base::Hash id);
    void setCompItem(base::Hash id, base::Hash baseId);
    static void setEvoType(::UI::UITextEx& text, base::Hash id);
    static void setEvoPhase(::UI::NumericText::Root& number, base::Hash id);

    engine::Ref<engine::RectTransform> component_, top_;
    engine::Ref<CatalogIcon::AutoHandler> base_;
    engine::Ref<::UI::UITextEx> baseType_;
    engine::Ref<::UI::NumericText::Root> basePhase_;
    std::vector<SelectArrows> arrows_; // by number of nodes
    std::vector<After> after_;
    std::vector<Comp> comp_;
    engine::Ref<::UI::UITextEx> desc_;
    engine::Ref<engine::Sprite> normalCompCur_, specialCompCur_;
    engine::Colour normalCompColor_ = engine::Colour::white(), specialCompColor_ = engine::Colour::white();

    std::vector<Recipe> recipes_;
    size_t targets_ = 0; // nodes that are shown
    bool isReset_ = false;
};

}
