/*
 * Declares the two panels that a detail list uses for the figures of a weapon and of a piece of
 * equipment. Both override setup and reset of DetailCompenent and call the base version first.
 */
#pragma once
#include "screens/catalog/detail/DetailList.h"

namespace Common::AttrIcon {
class Handler;
}
namespace Common::CatalogIcon {
class AutoHandler;
}
namespace Common::AttrTextColor {
class Handler;
}
namespace UI {
class UITextEx;
}

// The figures of an armament.
namespace Common::DetailWin {

// One panel serves long and short weapons; reset decides which half is seen.
class WeaponSpec : public DetailCompenent {
public:
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> evoType_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> cost_;
    // Holds the long attack figure. After reset exactly one of lAtkObj_ and sAtkObj_ is active.
    engine::Ref<engine::Object> lAtkObj_;
    engine::Ref<::UI::UITextEx> lAtk_;
    engine::Ref<engine::Object> sAtkObj_;
    engine::Ref<::UI::UITextEx> sAtk_, atr_;
    engine::Ref<AttrIcon::Handler> attrIcon_;
    // Gives the text colour for an attribute index, with -1 for none.
    engine::Ref<AttrTextColor::Handler> attrTextColor_;
    engine::Ref<::UI::UITextEx> type_;
};

class EquipSpec : public DetailCompenent {
public:
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UITextEx> evoType_;
    engine::Ref<CatalogIcon::AutoHandler> icon_;
    engine::Ref<::UI::UITextEx> hp_, cost_, def_, spd_;
    // Wraps the weight class so that it can be hidden as a whole.
    engine::Ref<engine::Object> typeObj_;
    engine::Ref<::UI::UITextEx> type_;
};

}
