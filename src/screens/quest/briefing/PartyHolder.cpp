#include "screens/quest/briefing/PartyHolder.h"
#include "app/Configs.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "engine/widgets/Canvas.h"
#include "screens/catalog/CatalogIcon.h"
#include "screens/catalog/detail/ArmamentDetailWin.h"
#include "screens/catalog/detail/CharaDetailWin.h"
#include "screens/catalog/detail/FestaAdvChara.h"
#include "screens/party/PartyEditManager.h"
#include "screens/quest/briefing/Supporter.h"
#include "screens/quest/lists/Sorted.h"
#include "screens/shop/CatalogDetail.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "ui/input/UIGraphicPointerInsideChecker.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "ui/windows/Toast.h"
#include "user/Unit.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

PresetData::PresetData(const Preset& units) {
    if (!units) return;
    for (const auto each : units)
        units_.set(int(units_.size()),
                   std::make_shared<UserData::Unit>(
                       std::make_shared<UserData::Chara>(each.Unit(), each.Weapons(), each.Equipments()), false));
}

namespace PartyHolder {

COMPONENT(OneChara)
COMPONENT(Elem)
COMPONENT(ScrollHolder)

using Common::Attribute;
using Common::Helper::CalcCharacterParameter;
using Type = OneChara::CharaType;

// --- a character

void OneChara::AttriParam::fields(engine::Fields& f) {
    f("baseParam", baseParam);
    f("attrParam", attrParam);
    f("attrIcon", attrIcon);
}

void OneChara::fields(engine::Fields& f) {
    f("visRoot_", visRoot_);
    f("hideRoot_", hideRoot_);
    f("ttlLeader_", ttlLeader_);
    f("ttlNormal_", ttlNormal_);
    f("ttlSupporter_", ttlSupporter_);
    f("ttlPresetLeader_", ttlPresetLeader_);
    f("ttlPresetNormal_", ttlPresetNormal_);
    f("face_", face_);
    f("wepS_", wepS_);
    f("wepL_", wepL_);
    f("nobody_", nobody_);
    f("hp_", hp_);
    f("atkS_", atkS_);
    f("atkL_", atkL_);
    f("advnRoot_", advnRoot_);
    f("advnWepS_", advnWepS_);
    f("advnWepL_", advnWepL_);
    f("attrTextColor_", attrTextColor_);
    f("advIcon_", advIcon_);
    f("gpic_", gpic_);
}

void OneChara::setup(TexClusterForImage::ManagerRoot* texMngr) {
    texMngr_ = texMngr;
    for (const auto& icon : {face_, wepS_, wepL_}) icon->setup(texMngr);
}

// What a weapon adds by its element: the strongest of its values.
void OneChara::AttriParam::setup(const Common::AttrTextColor::Handler& colours, base::Hash weapon, int baseValue,
                                 const AttrInfo& attribute) const {
    baseParam->setValue(baseValue);
    const auto* line = weapon == base::Hash() ? nullptr : Singleton<Weapon_BaseTableAccessor>::Instance()->get(weapon);
    if (!line || line->attribute.snd == Attribute::Nothing) {
        attrIcon->setIdx(-1);
        attrParam->setValue({}, true);
        attrParam->setColour(engine::Colour::white());
        return;
    }
    attrIcon->setIdx(attribute.index);
    attrParam->setValue(attribute.value, true);
    attrParam->setColour(colours.getBattleColor(attribute.index));
}

void OneChara::reset(ScrollHolder& list, const UnitPtr& unit, CharaType type) {
    list_ = &list;
    player_ = unit;
    charaType_ = type;
    const UserData::Chara* chara = unit ? unit->Character().get() : nullptr;
    visRoot_->setActive(chara);
    hideRoot_->setActive(!chara);
    const bool mayCome = !isSupporter() || list.TakesSupporter;
    nobody_->setText(Configs::getMessageStr(mayCome ? "P_QUESTTOP_MSG_LBL_NOBODY" : "P_QUESTTOP_MSG_LBL_NO_SUPPORTER"));
    ttlLeader_->setActive(type == Type::Leader);
    ttlNormal_->setActive(type == Type::Normal);
    ttlPresetLeader_->setActive(type == Type::PresetLeader);
    ttlPresetNormal_->setActive(type == Type::PresetNormal);
    ttlSupporter_->setActive(isSupporter());
    if (!chara) return;
    face_->load(*chara);
    chara->WepShort() ? wepS_->load(*chara->WepShort()) : wepS_->release();
    chara->WepLong() ? wepL_->load(*chara->WepLong()) : wepL_->release();

    const bool isHers = !isSupporter() && !isPreset(); // the festa pays by her own party
    advIcon_->object()->setActive(isHers);
    if (isHers) advIcon_->refresh(chara->Id());
    const CalcCharacterParameter worth(*unit);
    const auto idOf = [](const auto& weapon) { return weapon ? weapon->Id() : base::Hash(); };
    hp_->setValue(worth.Hp().Total(), true);
    atkS_.setup(*attrTextColor_, idOf(worth.setting.wepS), worth.SAtk().Total(), worth.WepSAttr().infoS);
    atkL_.setup(*attrTextColor_, idOf(worth.setting.wepL), worth.LAtk().Total(), worth.WepLAttr().infoL);
}

void OneChara::update() {
    fInput_.update(gpic_->IsPointerInside());
    if (fInput_.IsLastTapped && fInput_.LastTappedParam.isShortTap) tapped();
    const auto chara = player_ ? player_->Character() : nullptr; // an empty place has a unit without anybody
    if (!chara) return;
    if (fInput_.IsLastDragged && fInput_.LastDraggedParam.isCompHoldFirst) held(fInput_.LastDraggedParam.dstPos);
    const auto fits = [this](const auto& weapon) { return weapon && hasAttr(weapon->Id(), list_->tgtWeakAttr); };
    const bool isNear = fits(chara->WepShort()), isFar = fits(chara->WepLong());
    advnWepS_->setActive(isNear);
    advnWepL_->setActive(isFar);
    advnRoot_->setActive(isNear || isFar);
}

void OneChara::tapped() {
    if (isPreset()) list_->onTapPreset();
    if (isSupporter()) list_->openSupporterSelect();
}

// On her picture it is about her, on a weapon about that.
void OneChara::held(engine::Vector2 position) {
    if (isPreset() || charaType_ == Type::StoryNPC)
        return Common::Toast::tell(isPreset() ? "P_QUESTTOP_MSG_BRIEF_PRESET_LONGTAP"
                                              : "P_QUESTTOP_MSG_BRIEF_NPC_LONGTAP");
    const auto chara = player_->Character();
    const auto isOn = [&](const auto& icon) {
        engine::RectTransform& rect = *icon->rectTransform();
        const engine::Vector2 local = ::UI::RectTransTransformer(&rect).screenToLocal(position), half = rect.size() / 2;
        return std::abs(local.x) <= half.x && std::abs(local.y) <= half.y;
    };
    engine::RectTransform* parent = Common::CatalogDetail::topOfWindows();
    const auto weapon = chara->WepShort() && isOn(wepS_)  ? chara->WepShort()
                        : chara->WepLong() && isOn(wepL_) ? chara->WepLong()
                                                          : nullptr;
    if (weapon) return Common::DetailWin::Armament::Body::create(texMngr_, parent, weapon, nullptr);
    Common::DetailWin::Chara::Body::create(texMngr_, parent, chara, !isSupporter(), nullptr);
}

// --- a party

void Elem::fields(engine::Fields& f) {
    ElementCore::fields(f);
    f("tanspRoot_", tanspRoot_);
    f("charaPrefab_", charaPrefab_);
    f("charaRoot_", charaRoot_);
    f("presetFrame_", presetFrame_);
}

void Elem::firstInitialize(TexClusterForImage::ManagerRoot* manager) {
    ElementBase::firstInitialize(manager);
    for (int slot = 0; slot <= Supporter; slot++) {
        OneChara* chara = engine::instantiate(charaPrefab_.get(), charaRoot_.get());
        chara->object()->setActive(true);
        chara->rectTransform()->setAnchoredPosition(
            {(float(slot) - Supporter / 2.f) * charaPrefab_->rectTransform()->sizeDelta().x, 0});
        chara->setup(manager);
        charaObj_.emplace_back(chara);
    }
}

void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Sub::UI::FastScrollHolder::Entry& entry) {
    ElementBase::reset(parent, entry);
    const auto info = Info();
    auto& list = static_cast<ScrollHolder&>(parent);
    presetFrame_->setActive(info->preset);
    const auto party =
        info->preset
            ? nullptr
            : PartyTop::PartyEditManager::Instance()->getParty(UserData::PlayerParty::Mode::Normal, info->index);
    const UserData::Party::Slots none;
    const UserData::Party::Slots& units = info->preset ? info->preset->Units() : party ? party->Units() : none;
    const Type leader = info->preset ? Type::PresetLeader : Type::Leader,
               others = info->preset ? Type::PresetNormal : Type::Normal;
    for (int slot = 0; slot < Supporter; slot++) {
        const UnitPtr* unit = units.find(slot);
        charaObj_[size_t(slot)]->reset(list, unit ? *unit : nullptr, slot == 0 ? leader : others);
    }
    const UnitPtr& helper = list.SupporterSetting;
    const bool isTwice = helper && list.IsNpcSupporter && isAmong(units, *helper->Character());
    charaObj_[Supporter]->reset(list, isTwice ? nullptr : helper,
                                list.IsNpcSupporter ? Type::StoryNPC : Type::Supporter);
}

void Elem::update(float dt) {
    ElementBase::update(dt);
    if (!Info() || static_cast<ScrollHolder*>(Parent())->NowEditting) return;
    for (const auto& chara : charaObj_) chara->update();
}

void Elem::setPotisionVisRate(float rate) {
    ElementBase::setPotisionVisRate(rate);
    tanspRoot_->setAlpha(rate);
    tanspRoot_->setTakesHits(rate > 0.5f);
}

// --- all of them

void ScrollHolder::fields(engine::Fields& f) {
    HolderBase::fields(f);
    f("elementPrefab_", elementPrefab_);
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, Actions actions) {
    setupCore(texMngr, elementPrefab_);
    actions_ = std::move(actions);
}

void ScrollHolder::push(const Info& info) {
    pushSorted(*this, info, [](const ElemInfo& a, const ElemInfo& b) { return a.index < b.index; });
}

void ScrollHolder::setSupporter(UnitPtr unit, bool isNpcSupporter) {
    SupporterSetting = std::move(unit);
    IsNpcSupporter = isNpcSupporter;
}

void ScrollHolder::onFocusChanged(Sub::UI::FastScrollHolder::InnerElemData& from,
                                  Sub::UI::FastScrollHolder::InnerElemData& to) {
    HolderBase::onFocusChanged(from, to);
    if (actions_.onFocusChange) actions_.onFocusChange();
}

}

}
