/*
 * Builds the entries that the strip lists, and lays out the rows of the skill list. The create
 * functions turn a character, piece, costume, present or skill into an ElemInfo, adding its mark,
 * status or texts where it has them. For skills, the parameter lines and the character stored in
 * the entry are read later by SkillElem, which fills its labels and parameter lines and sets its
 * own height from them. SkillHolder sets up the list of these rows and passes taps on.
 */
#include "screens/catalog/strip/StripHolder.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "engine/RectTransform.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/SkillParts.h"
#include "sound/Player.h"
#include "ui/text/UITextEx.h"
#include "user/Chara.h"
#include "user/UserStatus.h"

namespace Common::UI::BtmCatHolder::Holder {

COMPONENT(SkillParamElem)
COMPONENT(SkillElem)
COMPONENT(SkillHolder)

using base::Hash;

// --- an entry

std::shared_ptr<ElemInfo> ElemInfo::createForChara(std::shared_ptr<UserData::Chara> chara, bool isSelected,
                                                   const Gear::InUse& inUse) {
    auto info = std::make_shared<ElemInfo>(std::move(chara), inUse);
    info->isSelected = isSelected;
    return info;
}

std::shared_ptr<ElemInfo> ElemInfo::createForArma(std::shared_ptr<UserData::Arma> piece, Status status, bool isSelected,
                                                  Hash tgtCharaId, const Gear::InUse& inUse) {
    auto info = std::make_shared<ElemInfo>(std::move(piece), inUse);
    info->status = std::move(status);
    info->isSelected = isSelected;
    // Takes the first wearer who isn't the one choosing: with wearers T, B, C and T choosing, B is
    // stored. If nobody else wears the piece, the field stays as the constructor left it.
    for (const auto& wearer : inUse.wearersOf(info->category, info->UniId())) {
        if (wearer->Id() == tgtCharaId) continue;
        info->EquippedCharaId = wearer->Id();
        break;
    }
    return info;
}

std::shared_ptr<ElemInfo> ElemInfo::createForCostume(Hash id, bool isSelected) {
    auto info = std::make_shared<ElemInfo>(id);
    info->isSelected = isSelected;
    return info;
}

std::shared_ptr<ElemInfo> ElemInfo::createForPresent(Hash id, int64_t amount) {
    return std::make_shared<ElemInfo>(id, amount);
}

std::shared_ptr<ElemInfo> ElemInfo::createForSkill(Hash id, Hash baseCharaId, bool isSelected) {
    auto info = std::make_shared<ElemInfo>(id);
    const auto table = Singleton<SkillactiveTableAccessor>::Instance();
    info->isSelected = isSelected;
    // An id without a catalogue line keeps the description it was constructed with.
    if (const auto* line = CatalogTableAccessor::lineOf(id)) info->desc = Configs::getMessageStr(line->getDesc());
    info->spriteName_ = table->getIcon(id);
    // No parameter texts become an empty list, for which resetParamElems hides the whole block.
    info->SpSkillParamDesc = table->getParamDesc(id).value_or(ParamDesc());
    info->BaseCharaId = baseCharaId;
    return info;
}

// --- a skill

void SkillParamElem::fields(engine::Fields& f) {
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
}

// Without info the element is hidden and its old texts stay, unseen, until it is used again.
void SkillParamElem::reset(const SkillactiveTableAccessor::ParamDescElem* info, int maxUseCnt) {
    object()->setActive(info);
    if (!info) return;
    nameLbl_->setText(info->name.value_or(""));
    // The use count is passed as the argument for a placeholder in the text.
    descLbl_->setText(base::format(info->desc.value_or(""), maxUseCnt));
}

void SkillElem::fields(engine::Fields& f) {
    PageLayout::BaseHolders::Elem<ElemInfo>::fields(f);
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
    f("margin_", margin_);
    f("prmElemTmpl_", lines_.prmElemTmpl_);
    f("prmElemsRoot_", lines_.prmElemsRoot_);
    f("prmViewElemH_", lines_.prmViewElemH_);
    f("prmViewMargin_", lines_.prmViewMargin_);
}

// Fills the parameter lines, two to a row, and returns the height they take up. Three lines need
// (3 + 1) / 2 = 2 rows, which at 30 each plus the margin of 8 makes 68.
float SkillElem::resetParamElems(const ElemInfo& info, Lines& lines) {
    const auto status = UserStatus::Instance();
    const auto* chara = status->characterList.find(info.BaseCharaId);
    // If the character isn't in the user's list, the count is worked out with 100 for spStockPer.
    const int uses = DetailWin::maxUseCountOf(info.id, chara ? (*chara)->UpgBonus().spStockPer : 100);
    const size_t count = info.SpSkillParamDesc.size();
    lines.prmElemsRoot_->object()->setActive(count > 0);
    // Returns 0 without the margin, so a skill with no lines leaves no gap. The old elements
    // needn't be reset, as their root is inactive.
    if (count == 0) return 0;
    // Elements are only ever added, and those made for an earlier skill are used again. After a
    // skill with 4 lines, one with 2 fills the first two and the loop below hides the rest.
    while (lines.prmElems_.size() < count)
        lines.prmElems_.push_back(engine::instantiate(lines.prmElemTmpl_.get(), lines.prmElemsRoot_.get()));
    for (size_t i = 0; i < lines.prmElems_.size(); i++)
        lines.prmElems_[i]->reset(i < count ? &info.SpSkillParamDesc[i] : nullptr, uses);
    // Integer division of count + 1 rounds up, so an odd last line gets a row to itself.
    const float height = float((count + 1) / 2) * lines.prmViewElemH_;
    lines.prmElemsRoot_->setSizeDelta({0, height});
    return height + lines.prmViewMargin_;
}

void SkillElem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const PageLayout::BaseHolders::Entry& entry) {
    const auto info = std::static_pointer_cast<ElemInfo>(entry);
    nameLbl_->setText(info->name);
    descLbl_->setText(info->desc);
    const float lines = resetParamElems(*info, lines_);
    // The texts have to be set by now, since the height is measured from them. Parameter lines of
    // 68, a description of 40 and the margin of 125 give 233.
    rectTransform()->setHeight(lines + descLbl_->calcPreferredSize().y + margin_);
    PageLayout::BaseHolders::Elem<ElemInfo>::reset(parent, entry);
}

// Returns the height: the list slides up and down, and the rows differ in that direction.
float SkillElem::calcWidth() { return rectTransform()->size().y; }

void SkillHolder::setup(PageLayout::BaseHolders::TexManager* texMngr, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .slidableDirection = PageLayout::BaseHolders::SlidableDirectionType::BothUpDown,
               .onShortTapped = [onTapped](const Info& info) {
                   ::Sound::Player::playSE("button_positive");
                   // The callback may be empty; the sound is played either way.
                   if (onTapped) onTapped(info);
               }});
}

}
