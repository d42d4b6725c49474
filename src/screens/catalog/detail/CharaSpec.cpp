/*
 * Fills the top block of the character window from a single UserData::Chara. The row calls setup
 * first, which hands the texture manager to the icons, then reset, which loads the picture and
 * runs showLimits, showValues, showGood and showGear in turn. The last of these also sets the
 * height of the block by the number of accessories, and the row reads that height once reset has
 * returned.
 */
#include "screens/catalog/detail/CharaSpec.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "screens/catalog/detail/TappableIcon.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"

namespace Common::DetailWin {

COMPONENT(CharaSpec)

using base::Hash;
using Parameter = Helper::CalcCharacterParameter;

// This bounds three things that must agree: the icons bound in fields, the last index of the table
// in placesOf and the number of accessories showGear keeps.
constexpr int MostAccessories = 16;

void CharaSpec::fields(engine::Fields& f) {
    f("icon_", icon_);
    f("rarity_", rarity_, 5);
    f("fesAdvCharaIcon_", fesAdvCharaIcon_);
    f("fesAdvCharaDetail_", fesAdvCharaDetail_);
    f("lv_", lv_);
    f("lvMax_", lvMax_);
    f("lvLimit_", lvLimit_);
    f("lvLimitDenomi_", lvLimitDenomi_);
    f("capa_", capa_);
    f("capaLimitBreak_", capaLimitBreak_);
    f("capaLimit_", capaLimit_);
    f("capaLimitDenomi_", capaLimitDenomi_);
    f("hp_", hp_);
    f("lAtk_", lAtk_);
    f("sAtk_", sAtk_);
    f("def_", def_);
    f("spd_", spd_);
    f("hpAdd_", hpAdd_);
    f("lAtkAdd_", lAtkAdd_);
    f("sAtkAdd_", sAtkAdd_);
    f("defAdd_", defAdd_);
    f("spdAdd_", spdAdd_);
    f("lAtr_", lAtr_);
    f("sAtr_", sAtr_);
    f("lAttrIcon_", lAttrIcon_);
    f("sAttrIcon_", sAttrIcon_);
    f("goodAttrIcon_", goodAttrIcon_);
    f("attrTextColor_", attrTextColor_);
    f("goodWeapon_", goodWeapon_);
    f("goodWeaponIcon_", goodWeaponIcon_);
    f("goodAttr_", goodAttr_);
    f("wepL_", wepL_);
    f("wepS_", wepS_);
    f("equA_", equA_);
    f("equL_", equL_);
    f("costume_", costume_);
    f("acs_", acs_, MostAccessories);
    f("addValuePlus_", addValuePlus_);
    f("addValueMinus_", addValueMinus_);
    f("defaultHeight_", defaultHeight_);
    f("armsLineHeight_", armsLineHeight_);
}

// Has to run before reset, as the icons need the texture manager before they load pictures.
void CharaSpec::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    icon_->setup(texMngr);
    for (const auto& icon : {wepL_, wepS_, equA_, equL_, costume_}) icon->setup(texMngr);
    for (const auto& icon : acs_) icon->setup(texMngr);
}

void CharaSpec::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    // The data of this block has to be a UserData::Chara, since the result of the cast is used at
    // once.
    const auto chara = std::dynamic_pointer_cast<UserData::Chara>(info->data);
    const Hash id = chara->Id();
    const size_t rarity = CatalogTableAccessor::rarityOf(id);
    // Lights the first marks and turns off the rest: rarity 3 leaves marks 0 to 2 on and 3 and 4
    // off.
    for (size_t i = 0; i < rarity_.size(); i++) rarity_[i]->setActive(i < rarity);
    const std::string image = Singleton<Chara_BaseTableAccessor>::Instance()->getImage(id);
    icon_->load(image, image);
    fesAdvCharaIcon_->refresh(id);
    fesAdvCharaDetail_->refresh(id);
    showLimits(*chara);
    showValues(chara);
    showGood(id);
    showGear(*chara);
}

static std::string ofMost(int most) {
    return base::format(Configs::getMessageStr("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_DENOMI"), most);
}

void CharaSpec::showLimits(const UserData::Chara& chara) {
    const Hash id = chara.Id();
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    const int most = table->getMaxLv(id), gradeUps = table->getGradeupLimit(id);
    // Levels gained are what the character's present limit has above the table's own. With a table
    // limit of 70, a present one of 75 and 10 grade-ups, the block shows 5 and the text for "of
    // 10"; from 10 gained on it shows the text for the maximum.
    const int gained = chara.LvData().MaxLv() - most;
    lv_->setValue(chara.LvData().Lv());
    lvMax_->setValue(chara.LvData().MaxLv());
    lvLimit_->setValue(gained);
    lvLimitDenomi_->setText(gained < gradeUps ? ofMost(gradeUps)
                                              : Configs::getMessageStr("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_MAX"));

    // Works out the cost this character would have at another level and upgrade count, and gives 0
    // if there is no data for them.
    const auto capacityAt = [&](int lv, int upgCnt) {
        const auto data = UserData::Chara::getBaseParamFromLevel(id, lv, upgCnt, 0, {});
        return data ? data->Cost() : 0;
    };
    // The range runs from level 1 without upgrades to the table's top level with all grade-ups.
    // With least 20, greatest 50 and a present capacity of 30, the block shows 30, a gain of 10
    // and the text for "of 30". At 20 the gain mark is hidden, and at 50 the text for the maximum
    // appears.
    const int capacity = chara.LvData().Cost(), least = capacityAt(1, 0), greatest = capacityAt(most, gradeUps);
    capa_->setValue(capacity);
    capaLimitBreak_->setActive(capacity != least);
    capaLimit_->setValue(capacity - least);
    capaLimitDenomi_->setText(greatest == capacity ? Configs::getMessageStr("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_MAX")
                                                   : ofMost(greatest - least));
}

void CharaSpec::showValues(const std::shared_ptr<UserData::Chara>& chara) {
    Parameter prm(chara);
    // Shows the total, and beside it the part that comes from skills. That part is hidden at zero
    // and otherwise coloured by its sign, so a loss of 5 takes addValueMinus_.
    const auto show = [this](::UI::NumericText::Root& number, SpecAddValue& added, const Parameter::Param& value) {
        number.setValue(value.Total());
        added.object()->setActive(value.skillUp != 0);
        if (value.skillUp) added.reset(value.skillUp, value.skillUp > 0 ? addValuePlus_ : addValueMinus_);
    };
    show(*hp_, *hpAdd_, prm.Hp());
    show(*lAtk_, *lAtkAdd_, prm.LAtk());
    show(*sAtk_, *sAtkAdd_, prm.SAtk());
    show(*def_, *defAdd_, prm.Def());
    show(*spd_, *spdAdd_, prm.Spd());
    showAttribute(*lAttrIcon_, *lAtr_, prm.Attr().infoL.index, prm.Attr().infoL.value);
    showAttribute(*sAttrIcon_, *sAtr_, prm.Attr().infoS.index, prm.Attr().infoS.value);
}

void CharaSpec::showAttribute(AttrIcon::Handler& icon, ::UI::NumericText::Root& number, int index, int value) {
    // A value below 1 counts as no attribute: the icon gets -1, the number turns grey and has no
    // value. The colour table is asked only when there is an attribute, so it never sees the index
    // of a missing one.
    const bool hasAttribute = value >= 1;
    icon.setIdx(hasAttribute ? index : -1);
    number.setColour(hasAttribute ? attrTextColor_->getColor(index) : engine::Colour{0.5f, 0.5f, 0.5f, 1});
    number.setValue(hasAttribute ? std::optional<double>(value) : std::nullopt);
}

void CharaSpec::showGood(Hash id) {
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    // Zero means no preference in all three. Weapon kinds count from 1 and icons from 0, so kind 3
    // takes icon 2. If both weapons are set, the long one gets the icon.
    const int far = table->getGoodLWeapon(id), near = table->getGoodSWeapon(id), attribute = table->getGoodAttr(id);
    if (far || near) goodWeapon_->setText(Configs::getMessageStr("DETAILWIN_MSG_GOOD_WEAPON"));
    if (far)
        goodWeaponIcon_->setLIcon(far - 1);
    else if (near)
        goodWeaponIcon_->setSIcon(near - 1);
    // Attributes start at 4 here, so 4 gives icon 0 and 5 gives icon 1; -1 stands for none.
    goodAttrIcon_->setIdx(attribute ? attribute - 4 : -1);
}

// --- what she wears

int CharaSpec::linesOf(int accessories) { return accessories < 3 ? 1 : accessories < 10 ? 2 : 3; }

std::vector<int> CharaSpec::placesOf(int accessories) {
    // Row n lists n icon numbers, one for each of n accessories in order. Up to 9 accessories use
    // icons 0 to 8 only, and from 10 on icons from 9 upwards join in, which is where linesOf goes
    // from two lines to three. Change the two together.
    static const std::vector<int> acsIconMap_g[] = {{},
                                                    {0},
                                                    {0, 1},
                                                    {2, 3, 4},
                                                    {2, 3, 4, 5},
                                                    {2, 3, 4, 5, 6},
                                                    {2, 3, 4, 5, 6, 7},
                                                    {2, 3, 4, 5, 6, 7, 8},
                                                    {0, 1, 2, 3, 4, 5, 6, 7},
                                                    {0, 1, 2, 3, 4, 5, 6, 7, 8},
                                                    {2, 3, 4, 5, 6, 9, 10, 11, 12, 13},
                                                    {2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13},
                                                    {2, 3, 4, 5, 6, 7, 9, 10, 11, 12, 13, 14},
                                                    {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14},
                                                    {2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15},
                                                    {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14},
                                                    {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15}};
    // The clamp keeps the index inside the 17 rows: -1 gives the empty row and 20 gives the row
    // for 16.
    return acsIconMap_g[std::clamp(accessories, 0, MostAccessories)];
}

void CharaSpec::showGear(const UserData::Chara& chara) {
    wepL_->load(chara.WepLong());
    wepS_->load(chara.WepShort());
    equA_->load(chara.ArmEquip());
    equL_->load(chara.LegEquip());
    costume_->load(chara.CostumeId(), -1, -1);

    std::vector<Hash> worn;
    // Empty slots are dropped, so the accessories close up: slots A, empty, B become A, B and go
    // to icons 0 and 1.
    std::ranges::copy_if(chara.AcsSlots(), std::back_inserter(worn), [](Hash id) { return id != Hash(); });
    // Anything past the sixteenth is cut, so that places has an entry for each one left.
    worn.resize(std::min<size_t>(worn.size(), MostAccessories));
    const std::vector<int> places = placesOf(int(worn.size()));
    // Starts with an empty id for each icon, so that icons without an accessory are loaded with
    // the empty id too. With three worn, icons 2, 3 and 4 get them.
    std::vector<Hash> shown(acs_.size());
    for (size_t i = 0; i < worn.size(); i++)
        if (size_t(places[i]) < shown.size()) shown[size_t(places[i])] = worn[i];
    for (size_t i = 0; i < acs_.size(); i++) acs_[i]->load(shown[i], -1, -1);
    // Counts lines by what is worn, not by the slots.
    rectTransform()->setHeight(defaultHeight_ + float(linesOf(int(worn.size()))) * armsLineHeight_);
}

}
