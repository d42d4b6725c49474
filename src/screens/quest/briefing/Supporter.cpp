/*
 * Turns supporter records from the server into rows of a side panel and hands the tapped one to a
 * callback. setup() stores the supporters, the filter and the callback; show() then rebuilds the
 * rows through the filter, so setup() has to come first. A row may carry a null supporter, and the
 * rows as well as the callback have to cope with it. The wanted attribute lives on the scroll
 * holder, where the rows read it on their updates, so a new one shows without rebuilding the list.
 */
#include "screens/quest/briefing/Supporter.h"
#include "app/Configs.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/quest/briefing/Mascot.h"
#include "sound/Player.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/items/Title_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "ui/marks/ResourceIcon.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/Unit.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

// False for an empty hash, for an empty wanted attribute and for a weapon the table doesn't know,
// so callers needn't check beforehand.
bool hasAttr(base::Hash weapon, Supporter::WeakAttr wanted) {
    if (weapon == base::Hash() || wanted.Empty()) return false;
    const auto* line = Singleton<Weapon_BaseTableAccessor>::Instance()->get(weapon);
    return line && wanted.equal(line->attribute.snd);
}

// Compares the actress and not the character's own id, so two different characters of one actress
// count as the same girl. Empty slots and slots without a character are passed over.
bool isAmong(const UserData::Party::Slots& party, const UserData::Chara& girl) {
    return std::ranges::any_of(party, [&](const auto& slot) {
        const auto member = slot.second ? slot.second->Character() : nullptr;
        return member && member->ActressId() == girl.ActressId();
    });
}

namespace Supporter {

COMPONENT(Body)

SupportData::SupportData(const WebApi::Decoder::CommonSupporterType& supporter)
    : characterSetting(
          std::make_shared<UserData::Chara>(supporter.Unit(), supporter.Weapons(), supporter.Equipments())),
      isNpc(supporter.IsNpc()),
      followStatus(FollowStatus(supporter.Profile().FollowStatus())) {
    playerInfo.updateParams(supporter.Profile());
    // Without a reward the amount stays 0, and Elem::reset() hides the points for that.
    if (const auto reward = supporter.SupportReward()) {
        rewardCatId = StrId::cnv(reward.CatalogId());
        rewardCatAmount = int(reward.Amount());
    }
}

const std::shared_ptr<UserData::Unit>& SupportData::Unit() const {
    // Built once and then kept; unit_ is mutable because SupportPtr gives const access.
    if (!unit_ && characterSetting) unit_ = std::make_shared<UserData::Unit>(characterSetting, true);
    return unit_;
}

// --- a row

namespace Holder {

COMPONENT(Elem)
COMPONENT(ScrollHolder)

base::Hash ElemInfo::CatId() const { return supporter ? supporter->characterSetting->Id() : base::Hash(); }
const UserData::Chara* ElemInfo::CharaData4IconOV() const {
    return supporter ? supporter->characterSetting.get() : nullptr;
}

void Elem::fields(engine::Fields& f) {
    ElemCore::fields(f);
    f("name_", name_);
    f("desc_", desc_);
    f("titleIcon_", titleIcon_);
    f("lvLbl_", lvLbl_);
    f("lvRoot_", lvRoot_);
    f("spSkillRoot_", spSkillRoot_);
    f("spSkillIcon", spSkillIcon);
    f("spSkillName", spSkillName);
    f("isFollowedRoot_", isFollowedRoot_);
    f("pointRoot_", pointRoot_);
    f("point_", point_);
    f("pIcon_", pIcon_);
    f("advnRoot_", advnRoot_);
}

void Elem::firstInitialize(Common::PageLayout::BaseHolders::SlidableDirectionType slidableDirection,
                           Common::PageLayout::BaseHolders::TexManager* texManager) {
    ElemCore::firstInitialize(slidableDirection, texManager);
    if (titleIcon_) titleIcon_->setup(texManager);
    if (spSkillIcon) spSkillIcon->setup(texManager);
}

// Switches its roots for a missing supporter too, before the early return, so they don't keep the
// state of an entry shown earlier. What comes after the return needs a supporter.
void Elem::reset(Sub::UI::FastScrollHolder::HolderBase& parent, const Common::PageLayout::BaseHolders::Entry& entry) {
    ElemCore::reset(parent, entry);
    const SupportPtr supporter = Info()->supporter;
    const bool isThere = supporter != nullptr;
    // An NPC shows neither skill nor title: both hashes stay empty, and that hides their parts
    // below.
    const base::Hash skill = isThere && !supporter->isNpc ? supporter->characterSetting->SpSklId() : base::Hash();
    const base::Hash title = isThere && !supporter->isNpc ? supporter->playerInfo.Title() : base::Hash();
    name_->setText(isThere ? supporter->playerInfo.Name().value_or("") : "");
    desc_->setText(isThere ? supporter->playerInfo.Comment().value_or("")
                           : Configs::getMessageStr("SYSTEM_MSG_SUPPORTER_NOT_TAKE"));
    isFollowedRoot_->setActive(isThere && supporter->isFollow());
    lvRoot_->setActive(isThere);
    pointRoot_->setActive(isThere && supporter->rewardCatAmount > 0);
    spSkillRoot_->setActive(skill != base::Hash());
    if (titleIcon_) titleIcon_->object()->setActive(title != base::Hash());
    artImageRoot_->object()->setActive(isThere);
    if (!isThere) return;
    lvLbl_->setValue(supporter->playerInfo.Level(), true);
    pIcon_->reset(supporter->rewardCatId);
    point_->setValue(supporter->rewardCatAmount, true);
    if (titleIcon_ && title != base::Hash()) {
        const std::string picture = Singleton<Title_BaseTableAccessor>::Instance()->getImage(title);
        titleIcon_->load(picture, picture);
    }
    if (skill == base::Hash()) return;
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const std::string icon = skills->getIcon(skill);
    spSkillIcon->load(icon, icon);
    spSkillName->setText(Configs::getMessageStr(skills->getName(skill)));
}

// Looks at the weapons on each update and not in reset(), since the wanted attribute can change
// while the row stands. One fitting weapon of the two is enough; a missing weapon doesn't fit, and
// a row for nobody has no character and gets no mark.
void Elem::update(float dt) {
    ElemCore::update(dt);
    const auto info = Info();
    const UserData::Chara* chara = info ? info->CharaData4IconOV() : nullptr;
    // The cast holds as long as these rows stand in a ScrollHolder and no other list.
    const WeakAttr wanted = static_cast<ScrollHolder*>(Parent())->tgtWeakAttr;
    const auto fits = [&](const auto& weapon) { return weapon && hasAttr(weapon->Id(), wanted); };
    advnRoot_->setActive(chara && (fits(chara->WepShort()) || fits(chara->WepLong())));
}

void ScrollHolder::setup(TexClusterForImage::ManagerRoot* texMngr, std::function<void(const Info&)> onTapped) {
    setupCore({.texMngr = texMngr,
               .elementPrefab = row_,
               .blankElementAlign = BlanckElementAlignType::BottomXBottomY,
               .holdingMode = Common::PageLayout::BaseHolders::HoldingModeType::NoChange,
               .slidableDirection = Common::PageLayout::BaseHolders::SlidableDirectionType::BothUpDown});
    onTapped_ = std::move(onTapped);
}

void ScrollHolder::onTappedCore(Sub::UI::FastScrollHolder::InnerElemData* elem) {
    if (elem && onTapped_) onTapped_(std::static_pointer_cast<ElemInfo>(elem->Info()));
}

}

// --- the panel

void Body::fields(engine::Fields& f) {
    f("holder_", holder_);
    f("anim_", panel_.anim_, "Panel; ReVisible!");
    f("spCtrl_", spCtrl_);
}

void Body::setup(TexClusterForImage::ManagerRoot* texMngr, std::vector<SupportPtr> supporters, IsOffered isOffered,
                 OnChosen onChosen) {
    datas_ = std::move(supporters);
    isOffered_ = std::move(isOffered);
    // A new set of supporters starts at position 0 and not where the former list was left.
    panel_.lastViewPos_ = 0;
    // onChosen is copied into the tap handler and gets null when the row for nobody is tapped.
    holder_->setup(texMngr, [onChosen](const Holder::ScrollHolder::Info& info) {
        ::Sound::Player::playSE("button_positive");
        onChosen(info->supporter);
    });
    if (spCtrl_) spCtrl_->setup();
}

void Body::resetupList(float viewPos) {
    holder_->removeAll();
    // An id is the index in datas_, not the place in the list: with three supporters and the
    // second refused, the rows get the ids 0 and 2. If all three are refused, the row for nobody
    // gets 3, the size, which no supporter can have. Without any supporters the list stays empty.
    for (size_t i = 0; i < datas_.size(); i++)
        if (isOffered_(datas_[i])) holder_->pushBack(std::make_shared<Holder::ElemInfo>(int(i), datas_[i]));
    // All are in the party already: only a choice closes the panel, so she can go without anybody.
    if (!datas_.empty() && holder_->ElemNum() == 0)
        holder_->pushBack(std::make_shared<Holder::ElemInfo>(int(datas_.size()), nullptr));
    holder_->resetViewPos(viewPos);
}

void Body::show(bool isAtOnce) {
    resetupList(panel_.lastViewPos_);
    if (spCtrl_) spCtrl_->reset();
    isAtOnce ? panel_.setVisibleAtOnce(true) : panel_.setVisible(true);
}

void Body::hide() {
    // The position for the next show() is taken from a visible panel only, so hiding a hidden one
    // keeps what was stored.
    if (panel_.visible_) {
        panel_.lastViewPos_ = holder_->ViewPos();
        if (spCtrl_) spCtrl_->hide();
    }
    panel_.setVisibleAtOnce(false); // what comes in its place isn't read through it
}

}

}
