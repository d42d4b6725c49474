#pragma once
#include "core/ComponentEx.h"
#include "ui/input/FingerInput.h"
#include "ui/input/RectTransTransformer.h"

namespace UI {
class UIGraphicPointerInsideChecker;
class UIImageEx;
}

// A row of tabs. A tap selects one; a finger that drags over the row shows which one it would be.
namespace Common::UI::TabButton {

class Root;

class Elem : public ComponentEx {
public:
    static constexpr float SEL_IMG_FADE_HL = 0.05f, HLD_IMG_FADE_HL = 0.05f, TAP_IMG_FADE_HL = 0.07f;
    static constexpr float SCALE_FADE_HL = 0.01f, SCALE_RATE = 0.9f; // of a held tab

    void setup(Root* parent, int index);
    void update(float dt, bool isHolded, bool isSelected);
    static void setColA(::UI::UIImageEx* img, float a);
    TabButton::Root* Parent() const { return parent_; }
    int Index() const { return index_; }

    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> selectedImg_, holdedImg_;
    engine::Ref<engine::RectTransform> scalingRoot_;
    engine::Ref<::UI::UIImageEx> tappedImg_; // flashes when the tab becomes the selected one
    engine::Ref<TabButton::Root> parent_;
    int index_ = 0;
    float selImgA_ = 1, hldImgA_ = 1, tapImgA_ = 0, curScale_ = 1;
};

class Root : public ComponentEx {
public:
    static constexpr float SEL_CSR_POS_FADE_HL = 0.05f, HLD_CSR_POS_FADE_HL = 0.03f, HLD_CSR_A_FADE_HL = 0.05f;
    static constexpr const char *SE_NAME_TAP = "common_tab_tap", *SE_NAME_HOLD = "common_tab_hold";

    int selectedIndex = 0;
    std::function<void(int oldIndex, int newIndex)> onChanged; // after a tap
    void tap(int index);                                       // as the player does
    static float fadeHL(float hl, float dt, float src, float dst);

    void created() override;
    void parentChanged() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    struct Cursor {
        float index = 0; // where it is, in tabs
        int tgtIndex = 0;
    };
    int tabAt(engine::Vector2 screen) const;
    void hold(int index);
    void stepHoldCursor(float dt);
    void step(Cursor& cursor, engine::RectTransform* rect, float hl, float dt, std::optional<int> target);

    engine::Ref<::UI::UIGraphicPointerInsideChecker> rootPIC_;
    engine::Ref<engine::RectTransform> elemParent_; // its rectangle spans the row
    std::vector<engine::Ref<Elem>> elements_;       // from left to right
    engine::Ref<engine::RectTransform> selCursorRect_;
    engine::Ref<::UI::UIImageEx> hldCursorImg_;
    float csrMargin_ = 0.01f; // between a cursor and the ends of the row, as a share of it
    ::UI::RectTransTransformer elemParentRTT_{nullptr};
    InputSystem::FingerInput fingerInput_{false};
    int holdedIndex_ = -1, lastHldIndex_ = -1;
    Cursor selCursor_, hldCursor_;
    float hldAlpha_ = 0;
};

}
