/*
 * Builds the list blocks that describe skills: a piece's active skill, passive skills open or
 * locked, and the large block for a special skill. A block gets its texture manager in setup() and
 * its content in reset(), which reads the skill tables and, where a description is shown, grows
 * the block to fit it. Uses are reckoned in two ways: maxUseCountOf() scales a special skill's
 * limit by the grade-up percentage, while countOf() raises a piece's limit by the passive skills
 * of the character and of the cards in the piece. A negative limit stands for unlimited use.
 */
#include "screens/catalog/detail/SkillParts.h"
#include "app/Configs.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "engine/RectTransform.h"
#include "gfx/textures/ImageWithTexCluster.h"
#include "screens/catalog/Gear.h"
#include "screens/catalog/detail/DetailParts.h"
#include "screens/catalog/detail/TappableIcon.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Chara_Gradeup_BonusTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/skills/SkilldetailTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "ui/UIImageEx.h"
#include "ui/marks/Attributes.h"
#include "ui/text/NumericText.h"
#include "ui/text/UITextEx.h"
#include "user/CalcCharacterParameter.h"
#include "user/Chara.h"
#include <cmath>

namespace Common::DetailWin {

COMPONENT(ActiveSkill)
COMPONENT(PassiveSkill)
COMPONENT(LockPassiveSkill)
COMPONENT(SkillParamElem)
COMPONENT(SkillBody)

using base::Hash;

static auto actives() { return Singleton<SkillactiveTableAccessor>::Instance(); }

static void loadIcon(TexClusterForImage::ImageWithTexCluster& image, const std::string& name) {
    image.load(name, name);
}

// The limit in hundredths times a percentage counts ten-thousandths, and adding 9999 rounds up. A
// limit of 3 with 110 gives 33000, then 42999 / 10000 = 4; with 100 it stays 3, since 39999 /
// 10000 = 3. nearbyint() keeps a float just under a whole number from losing a hundredth.
int maxUseCountOf(Hash skill, int spStockPer) {
    const float limit = actives()->getActivateLimit(skill);
    return limit < 0 ? -1 : (int(std::nearbyint(limit * 100)) * spStockPer + 9999) / 10000;
}

// --- the skill of a piece

void ActiveSkill::fields(engine::Fields& f) {
    frame_.fields(f);
    f("icon_", icon_);
    f("name_", name_);
    f("desc_", desc_);
    f("count_", count_);
    f("countValue_", countValue_);
    f("countAdd_", countAdd_);
    f("atk_", atk_);
    f("atkValue_", atkValue_);
    f("attrGo_", attrGo_);
    f("attrIcon_", attrIcon_);
    f("attrColor_", attrColor_);
    f("attr_", attr_);
    f("addValuePlus_", addValuePlus_);
    f("addValueMinus_", addValueMinus_);
}

void ActiveSkill::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    // The test lets setup() run again without setting up the icon twice.
    if (!icon_->IsInitiaized()) icon_->setup(texMngr);
}

// Sums the details of the passive skills whose text value names the wanted category. Flat uses and
// percentages are kept apart because the caller applies the percentage to the limit alone. Details
// of 10 and 15 percent give an addPct of 0.25.
ActiveSkill::Raise ActiveSkill::getAddCounts(std::span<const Hash> psvSkills, const std::string& targetCat) {
    constexpr int AddCnt = 1501, AddPct = 1506, InBattle = 1;
    const auto passives = Singleton<SkillpassiveTableAccessor>::Instance();
    const auto details = Singleton<SkilldetailTableAccessor>::Instance();
    Raise raise;
    for (const Hash skill : psvSkills) {
        if (skill == Hash() || passives->getCheckTiming(skill) != InBattle) continue;
        const auto list = passives->getDetailList(skill);
        for (int i = 0; list && i < list.Count(); i++) {
            const Hash detail(list[i]);
            if (details->getValueStr(detail) != targetCat) continue;
            const int type = details->getType(detail);
            if (type == AddCnt) raise.addCnt += details->getValue(detail);
            if (type == AddPct) raise.addPct += details->getValue(detail) * 0.01f;
        }
    }
    return raise;
}

// Both sources add to the plain limit, so their percentages do not compound. With a limit of 4, 50
// percent from the character and one flat use from a card, that is 4 + 2 + 1 = 7 against a base of
// 4. Fractions round up once, at the end: 3 with 50 percent is 4.5 and becomes 5. Reductions
// cannot take the count below 0. Without a character the cards alone count.
ActiveSkill::Count ActiveSkill::countOf(const UserData::Equip& equip, const UserData::Chara* chara) {
    const Hash skill = StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(equip.Id()));
    const float limit = actives()->getActivateLimit(skill);
    const std::string category = actives()->getDetailCategoryName(skill);
    float all = limit;
    const auto raise = [&](std::span<const Hash> skills) {
        const Raise by = getAddCounts(skills, category);
        all += limit * by.addPct + by.addCnt;
    };
    if (chara) raise(chara->LvData().PsvSkills());
    std::vector<Hash> cards;
    for (int slot = 0; slot < equip.MemocaSlotNum(); slot++)
        if (const Hash card = equip.getMemoca(slot); card != Hash())
            cards.push_back(StrId::cnv(Singleton<MemocaTableAccessor>::Instance()->getPassiveSkillId(card)));
    raise(cards);
    return {int(std::ceil(limit)), std::max(0, int(std::ceil(all)))};
}

void ActiveSkill::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const auto equip = std::dynamic_pointer_cast<UserData::Equip>(info->data);
    if (!equip) return;
    const Hash skill = StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(equip->Id()));
    loadIcon(*icon_, actives()->getIcon(skill));
    name_->setText(message(actives()->getName(skill)));
    desc_->setText(message(actives()->getDesc(skill)));

    count_->object()->setActive(actives()->getActivateLimit(skill) >= 0); // else as often as one likes
    const Count count = countOf(*equip, info->subData.get());
    countValue_->setValue(count.count);
    const int added = count.count - count.base;
    countAdd_->object()->setActive(added != 0);
    if (added) countAdd_->reset(added, added > 0 ? addValuePlus_ : addValueMinus_);

    const std::string category = actives()->getDetailCategoryName(skill);
    const int type = actives()->getAttackType(skill);
    const auto isOf = [&](const char* part) { return category.find(part) != std::string::npos; };
    // Attack type 1 means the short attack and 2 the long one; with another type the category name
    // decides by containing ctk or stk. Either way the piece needs a value for that attack, so
    // type 2 with an LAtk of 0 shows no attack. Where both apply, the long attack wins below.
    const bool isTold = type == 1 || type == 2;
    const UserData::LvData& data = equip->LvData();
    const bool isLong = data.LAtk() && (isTold ? type == 2 : isOf(DETAIL_NAME_LONG));
    const bool isShort = data.SAtk() && (isTold ? type == 1 : isOf(DETAIL_NAME_SHORT));
    const Helper::CalcCharacterParameter::AttrParam attributes(&data, nullptr);
    atk_->object()->setActive(isLong || isShort);
    attrGo_->setActive(isLong || isShort);
    if (isLong || isShort) {
        atkValue_->setValue(isLong ? data.LAtk() : data.SAtk());
        const auto& attribute = isLong ? attributes.infoL : attributes.infoS;
        setAttrParameter(attribute.index, attribute.value);
    }
    frame_.show(info->isLast);
    grow(desc_->calcPreferredSize().y);
}

// A value below 1 counts as no attribute: the icon gets -1, the text turns grey and the number is
// empty. The index is not used for a colour then.
void ActiveSkill::setAttrParameter(int index, int value) {
    const bool hasAttribute = value >= 1;
    attrIcon_->setIdx(hasAttribute ? index : -1);
    attr_->setColour(hasAttribute ? attrColor_->getColor(index) : engine::Colour{0.5f, 0.5f, 0.5f, 1});
    attr_->setValue(hasAttribute ? std::optional<double>(value) : std::nullopt);
}

// --- passive skills

void PassiveSkill::fields(engine::Fields& f) {
    frame_.fields(f);
    f("name_", name_);
    f("desc_", desc_);
}

void PassiveSkill::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const auto table = Singleton<SkillpassiveTableAccessor>::Instance();
    name_->setText(message(table->getName(info->uid)));
    desc_->setText(message(table->getDesc(info->uid)));
    frame_.show(info->isLast);
    // The y position is negative going down, so subtracting it adds the gap above the text. With a
    // text 90 high at -40 in the last block, 90 + 40 + 28 = 158, and a block 120 high grows by 38.
    // A text that already fits gives a negative difference, which max() turns into 0, so the block
    // does not shrink.
    const float needed =
        desc_->calcPreferredSize().y - desc_->rectTransform()->anchoredPosition().y + (info->isLast ? 28.f : 0.f);
    grow(std::max(0.f, needed - rectTransform()->size().y));
}

void LockPassiveSkill::fields(engine::Fields& f) {
    frame_.fields(f);
    f("unlockLv_", unlockLv_);
}

void LockPassiveSkill::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    unlockLv_->setText(base::format(message("DETAILWIN_MSG_SKILL_LOCK_DESC"), info->skillOpenLv));
    frame_.show(info->isLast);
}

// --- the special skill

void SkillParamElem::fields(engine::Fields& f) {
    f("nameLbl_", nameLbl_);
    f("descLbl_", descLbl_);
}

// The description is itself a pattern that takes the number of uses, so it has to go through
// format().
void SkillParamElem::reset(const Desc* info, int maxUseCnt) {
    object()->setActive(info);
    if (!info) return;
    nameLbl_->setText(info->name.value_or(""));
    descLbl_->setText(base::format(info->desc.value_or(""), maxUseCnt));
}

void SkillBody::LimitBreak::fields(engine::Fields& f) {
    f("root_", root_);
    f("limit_", limit_);
}

void SkillBody::fields(engine::Fields& f) {
    f("frame_", frame_);
    f("skillIcon_", skillIcon_);
    f("skillName_", skillName_);
    f("skillDesc_", skillDesc_);
    f("skillNameRate_", skillNameRate_);
    f("prm_", prm_);
    f("times_", times_);
    f("spIcon_", spIcon_);
    f("spAddImage_", spAddImage_);
    f("spValue_", spValue_);
    f("spPer_", spPer_);
}

void SkillBody::setup(ScrollHolder::TexManager* texMngr, ScrollHolder::Elem* parent) {
    DetailCompenent::setup(texMngr, parent);
    for (const auto& image : {skillIcon_, spIcon_})
        if (image && !image->IsInitiaized()) image->setup(texMngr);
}

void SkillBody::showSkill(Hash skill) {
    loadIcon(*skillIcon_, actives()->getIcon(skill));
    skillName_->setText(message(actives()->getName(skill)));
    skillDesc_->setText(message(actives()->getDesc(skill)));
}

// The id's category picks the form: a character gets the full special block, a piece of equipment
// the skill alone. Another kind logs a warning, and the labels keep what they had.
void SkillBody::reset(const ScrollHolder::Info& info) {
    DetailCompenent::reset(info);
    const Hash id = info->data->Id();
    const auto category = CatalogTableAccessor::categoryOf(id);
    if (category == Gear::Category::Character) {
        showSpecial();
    } else if (Gear::isEquip(category)) {
        showSkill(StrId::cnv(Singleton<Equipment_BaseTableAccessor>::Instance()->getActiveSkill(id)));
        prm_->object()->setActive(false);
    } else {
        Diagnostics::Error::warn("指定の種類が違うっぽい");
    }
    grow(skillDesc_->calcPreferredSize().y + 22);
    // The frame leaves out 22 units of height and has doubled measures: a block of 300 by 122 gets
    // a frame of 600 by 200. The size is read after grow().
    if (frame_) frame_->setSize((rectTransform()->size() - engine::Vector2{0, 22}) * 2);
}

void SkillBody::showSpecial() {
    const UserData::BaseWithLvData& data = *elemInfo_->data;
    const Hash id = data.Id();
    const auto* chara = dynamic_cast<const UserData::Chara*>(&data);
    const auto table = Singleton<Chara_BaseTableAccessor>::Instance();
    const auto ids = table->getSpSkillIds(id);
    // Data that is not a UserData::Chara has no chosen skill, so the first one in the table is
    // used; with no list or an empty one, the hash is empty.
    const Hash skill = chara ? chara->SpSklId() : ids && ids.Count() ? Hash(ids[0]) : Hash();
    showSkill(skill);
    const bool isLongName = base::toUtf16(skillName_->text()).size() > SP_NAME_LONG;
    const float scale = skillNameRate_[isLongName];
    skillName_->transform()->setLocalScale({scale, scale, 1});

    const auto bonusOf = [&](int upgCnt) -> const auto& {
        return Singleton<Chara_Gradeup_BonusTableAccessor>::Instance()->get(table->getGradeupBonusPatternType(id),
                                                                            upgCnt);
    };
    // A Chara carries her own bonus; for other data it is looked up by the grade-up count. The
    // entries for count 0 and for the limit are the two ends against which progress is shown.
    const auto bonus = chara ? chara->UpgBonus() : bonusOf(data.LvData().UpgCnt());
    const auto least = bonusOf(0), greatest = bonusOf(table->getGradeupLimit(id));
    // A level cap above the table's own marks a character as graded up; otherwise both additions
    // below stay hidden.
    const bool isGradeUp = data.LvData().MaxLv() > table->getMaxLv(id);

    const int uses = maxUseCountOf(skill, bonus.spStockPer);
    times_.root_->setActive(uses >= 0 && isGradeUp);
    if (uses >= 0 && isGradeUp) {
        // With a limit of 2 and a stock of 150 percent now, 100 at the start and 200 at the end,
        // uses are 3, gained is 1 and most is 4 - 2 = 2. The text is then +1 with the pattern for
        // 2; once gained reaches most, the wording for the maximum replaces the pattern.
        const int gained = int(float(uses) - actives()->getActivateLimit(skill));
        const int most = maxUseCountOf(skill, greatest.spStockPer) - maxUseCountOf(skill, least.spStockPer);
        times_.limit_->setText("+" + std::to_string(gained) +
                               (gained < most ? base::format(message("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_DENOMI"), most)
                                              : message("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_MAX")));
    }
    const auto params = actives()->getParamDesc(skill);
    prm_->reset(params && !params->empty() ? &params->front() : nullptr, uses);

    // What exceeds 100 is the addition: 130 gives 30 and a fill of 0.3. At 100 or less the fill is
    // 0 and the label hidden.
    const int over = bonus.spPointMaxPer - 100, mostOver = greatest.spPointMaxPer - 100;
    spValue_->setValue(bonus.spPointMaxPer);
    if (spAddImage_) spAddImage_->setFillAmount(float(std::max(0, over)) / 100);
    spPer_.root_->setActive(over > 0 && isGradeUp);
    if (over > 0 && isGradeUp) {
        const std::string percent = message("DETAILWIN_MSG_SKILL_SP_PER");
        const std::string form = message("DETAILWIN_MSG_SKILL_SP_PER_OVER_FORMAT");
        // One pattern serves both cases with its places filled differently: the reachable maximum
        // goes before the percent text, the wording for having reached it goes after.
        spPer_.limit_->setText(
            over < mostOver
                ? base::format(form, over, base::format(message("DETAILWIN_MSG_SKILL_SP_OVER_PER"), mostOver), percent)
                : base::format(form, over, percent, message("DETAILWIN_MSG_PARAM_GRADEUP_LEVEL_MAX")));
    }
    if (spIcon_) loadIcon(*spIcon_, actives()->getButtonIcon(skill));
}

}
