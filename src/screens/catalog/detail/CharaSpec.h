/*
 * Declares the block of figures and gear at the top of the character column. Its row calls setup
 * once the block is instantiated and reset after that; reset spreads the work over the private
 * show methods. The icons for accessories are chosen by placesOf and the height by linesOf, two
 * static functions that depend on nothing but the count.
 */
#pragma once
#include "engine/Math.h"
#include "screens/catalog/detail/DetailList.h"

namespace Common {
namespace AttrIcon {
class Handler;
}
namespace AttrTextColor {
class Handler;
}
namespace StrongWeapon {
class Handler;
}
namespace FestaAdvChara {
class DetailHandle;
class IconHandle;
}
}
namespace UI {
class UITextEx;
namespace NumericText {
class Root;
}
}

namespace Common::DetailWin {

class SpecAddValue;
class TappableIcon;

// A character's figures, and icons of all that she wears.
class CharaSpec : public DetailCompenent {
public:
    void setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) override;
    void reset(const ScrollHolder::Info& info) override;
    void fields(engine::Fields& f) override;

    static std::vector<int> placesOf(int accessories); // which of the icons show them
    // Up to 2 accessories take one line, 3 to 9 take two and 10 or more take three. None at all
    // still takes one.
    static int linesOf(int accessories);

private:
    using Number = engine::Ref<::UI::NumericText::Root>;
    using Text = engine::Ref<::UI::UITextEx>;

    void showLimits(const UserData::Chara& chara);
    void showValues(const std::shared_ptr<UserData::Chara>& chara);
    void showGood(base::Hash id);
    void showGear(const UserData::Chara& chara);
    // Serves both weapons, so the caller passes the icon and number of the side it means.
    void showAttribute(AttrIcon::Handler& icon, ::UI::NumericText::Root& number, int index, int value);

    engine::Ref<TexClusterForImage::ImageWithTexCluster> icon_;
    std::vector<engine::Ref<engine::Object>> rarity_;
    engine::Ref<FestaAdvChara::IconHandle> fesAdvCharaIcon_;
    engine::Ref<FestaAdvChara::DetailHandle> fesAdvCharaDetail_;
    Number lv_, lvMax_, lvLimit_;
    Text lvLimitDenomi_;
    Number capa_;
    engine::Ref<engine::Object> capaLimitBreak_;
    Number capaLimit_;
    Text capaLimitDenomi_;
    Number hp_, lAtk_, sAtk_, def_, spd_;
    engine::Ref<SpecAddValue> hpAdd_, lAtkAdd_, sAtkAdd_, defAdd_, spdAdd_;
    Number lAtr_, sAtr_;
    engine::Ref<AttrIcon::Handler> lAttrIcon_, sAttrIcon_, goodAttrIcon_;
    engine::Ref<AttrTextColor::Handler> attrTextColor_;
    Text goodWeapon_;
    engine::Ref<StrongWeapon::Handler> goodWeaponIcon_;
    Text goodAttr_;
    engine::Ref<TappableIcon> wepL_, wepS_, equA_, equL_, costume_;
    // Indexed by the numbers placesOf returns, not by the character's slots.
    std::vector<engine::Ref<TappableIcon>> acs_;
    engine::Colour addValuePlus_{0.2f, 0.6f, 0.3f, 1}, addValueMinus_{0.8f, 0.2f, 0.2f, 1};
    // The height is the first plus one second for each line: with these values 583.5 for one line,
    // 673.5 for two and 763.5 for three.
    float defaultHeight_ = 493.5f, armsLineHeight_ = 90;
};

}
