// Which skills a character gets from herself and what she wears.
#include "battle/bullets/BulletParams.h"
#include "battle/bullets/EffectManager.h"
#include "battle/control/PlayerActionCtrl.h"
#include "battle/control/UnitMainCtrl.h"
#include "battle/shots/AttackCtrl.h"
#include "battle/shots/ShotDefine.h"
#include "battle/skills/ActiveSkill.h"
#include "battle/skills/PassiveSkill.h"
#include "battle/skills/SpExtensionParams.h"
#include "battle/skills/UnitSkillCtrl.h"
#include "battle/skills/UnitSpSkillCtrl.h"
#include "battle/skills/UnitTriggerSet.h"
#include "battle/units/UnitBattleParam.h"
#include "core/Attribute.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/gear/MemocaTableAccessor.h"
#include "tables/gear/Weapon_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tables/skills/SkillpassiveTableAccessor.h"
#include "user/Chara.h"

using Common::Attribute;

static SkillactiveTableAccessor& skillRows() { return *Singleton<SkillactiveTableAccessor>::Instance(); }
// An id whose hash equals a default-made one counts as not given, so the test is on the hash and
// not on the text.
static bool isGiven(const std::string& id) { return StrId::cnv(id) != base::Hash(); }

// Any of the four pieces may be null; its steps are then passed over. The order matters: the skill
// lists are filled first, because the flat list, the visual effector and presetTriggers at the end
// all read them.
void UnitSkillCtrl::setupSkills(const UserData::Chara& chara, const std::string& specialSkillId,
                                const UserData::Equip* armEquip, const UserData::Equip* legEquip,
                                const UserData::Wep* longWep, const UserData::Wep* shortWep) {
    setup();
    setupCharaSkill(chara, specialSkillId);
    setupPartsSkill(SkillType::First, armEquip, AttachPlace::Arm);
    setupPartsSkill(SkillType::Second, legEquip, AttachPlace::Leg);
    // Weapons bring passive skills only; the buttons First and Second belong to what she wears on
    // arms and legs.
    if (longWep) addPassiveSkills(longWep->LvData().PsvSkills(), AttachPlace::LongWep);
    if (shortWep) addPassiveSkills(shortWep->LvData().PsvSkills(), AttachPlace::ShortWep);
    setupMemocaSkill({armEquip, legEquip, longWep, shortWep});
    // Without a weapon, or without a row for it, the result is an empty value, so a category from
    // an earlier setup doesn't stay behind. The return type is taken from the field to let the
    // bare braces stand for that empty value.
    auto categoryOf = [](const UserData::Wep* weapon) -> decltype(LongWeaponCategory) {
        const auto rows = Singleton<Weapon_BaseTableAccessor>::Instance();
        if (!weapon || !rows->containsKeyHash(weapon->Id())) return {};
        return UnitCtrl::Skill::SkillTrigger::WeaponCategory(int(rows->get(weapon->Id())->category),
                                                             rows->getType(weapon->Id()));
    };
    LongWeaponCategory = categoryOf(longWep);
    ShortWeaponCategory = categoryOf(shortWep);

    // Holds the same skills as the map, without their buttons. It is cleared first so that a
    // second setup doesn't list them twice, and a skill put into the map later has to be added
    // here too.
    activeSkillValueList_.clear();
    for (const auto& [button, skill] : activeSkillList_) activeSkillValueList_.push_back(skill);
    visualEffector_.setup(parentUnit_);
    visualEffector_.addControlPassiveSkills(passiveSkillList_);
    for (const auto& skill : activeSkillValueList_) visualEffector_.addControlPassiveSkills(skill->PassiveSkills());
    presetTriggers();
}

// Conditions that count the uses of a skill were made before all skills were there.
void UnitSkillCtrl::presetTriggers() {
    for (const auto& skill : passiveSkillList_) skill->presetTriggers();
    // Further forms of the special attack are put only into this map, so the loop over the button
    // skills would miss their passives.
    for (const auto& [id, active] : activeSpSkillList_)
        for (const auto& skill : active->PassiveSkills()) skill->presetTriggers();
    for (const auto& active : activeSkillValueList_)
        for (const auto& skill : active->PassiveSkills()) skill->presetTriggers();
    spSkillCtrl_->presetTriggers();
    if (parentUnit_->ActionCtrl() && parentUnit_->ActionCtrl()->getTriggerSet())
        parentUnit_->ActionCtrl()->getTriggerSet()->presetTriggers(parentUnit_);
}

// --- the special attack

void UnitSkillCtrl::setupCharaSkill(const UserData::Chara& chara, const std::string& specialSkillId) {
    if (specialSkillId.empty()) return; // nor has she skills of her own then
    // The id asked for is kept as it came, while the code below works with the one that has a row.
    // The two differ when the table doesn't know the first and the fallback row steps in.
    spSkillId_ = specialSkillId;
    const std::string id = skillRows().containsKey(specialSkillId) ? specialSkillId : "spSkill_0002";
    uint8_t attribute = Singleton<Chara_BaseTableAccessor>::Instance()->getGoodAttr(chara.Id());
    // The character's own good attribute goes first; the second attribute of the skill's row
    // counts only when she has none.
    if (attribute == 0 || attribute == Attribute::Nothing) attribute = skillRows().getAttribute2nd(id);
    activeSkillAttribute_[0] = BulletParams::convAttribute(skillRows().getAttribute1st(id), attribute);

    // All forms are made alike, on the special button and with the same attribute and grade bonus,
    // and differ only in their id.
    auto create = [&](const std::string& formId) {
        return ActiveSkill::create({.unit = parentUnit_,
                                    .id = formId,
                                    .buttonType = SkillType::Special,
                                    .commandType = ShotCommandType::Special,
                                    .charaGoodAttribute = attribute,
                                    .iconCtrl = iconCtrl_,
                                    .gradeBonus = &chara.UpgBonus()});
    };
    const auto special = create(id);
    activeSkillList_.set(int(SkillType::Special), special);
    // Put in before the extra forms, so that the test below also finds the main one. With main
    // form A and extras A, B, B, A is passed over and B is made once.
    activeSpSkillList_.set(id, special);
    // The unit's general attack type follows the main form; the extra forms don't change it.
    if (UnitBattleParam* params = parentUnit_->getBattleParam())
        params->attackParams.attackParamType = AttackParamType(special->AttackParamType());
    if (const auto extension = SpExtensionParams::loadExtenstionParams(id)) {
        for (const std::string& extra : extension->ExtraSpIds)
            if (!activeSpSkillList_.contains(extra)) activeSpSkillList_.set(extra, create(extra));
        setupExtension(*extension);
    }
    // Stands after the special attack, but hangs on it: the early return above skips these
    // passives as well.
    addPassiveSkills(chara.LvData().PsvSkills(), AttachPlace::Chara);
}

// Spreads the values to those who use them later: the derived control picks the next form,
// activeSkillTriggerCallback reads the freeze and invincible times when the shots end, and
// transAmEffectOnParam reads colour, interval and keep.
void UnitSkillCtrl::setupExtension(const SpExtensionParams& extension) {
    spSkillCtrl_->getSpDerivedCtrl().setup(parentUnit_, extension);
    ReleaseSpModeFreezeTime = extension.ReleaseSpModeFreeze;
    ReleaseSpModeInvincibleTime = extension.ReleaseSpModeInvincible;
    SpTransAmColor = extension.ShineColor;
    SpTransAmInterval = extension.TransAmInterval;
    SpTransAmKeep = extension.TransAmKeep;
    if (parentUnit_->MainCtrl()) parentUnit_->MainCtrl()->setSpShineColor(extension.ShineColor);
    // Asked for during setup, ahead of use: the derived control plays the first of these effects
    // when the moment for a tap comes.
    if (EffectManager::Instance())
        for (const std::string& effect : extension.EffectIds)
            EffectManager::Instance()->requestCreateEffectTemplate(effect, 8);
}

// --- what she wears

void UnitSkillCtrl::setupPartsSkill(SkillType button, const UserData::Equip* equip, AttachPlace place) {
    const auto rows = Singleton<Equipment_BaseTableAccessor>::Instance();
    // A piece without an id counts as nothing worn, so it brings neither a skill nor passives nor
    // extra shots.
    if (!equip || equip->Id() == base::Hash()) return;
    const std::string skillId = rows->getActiveSkill(equip->Id());
    // Stays null if the piece names no skill or one without a row. Its passives are added all the
    // same; only the attack type further down is left alone.
    std::shared_ptr<ActiveSkill> skill;
    if (isGiven(skillId) && skillRows().containsKey(skillId)) {
        // Both attributes come from the skill's row here; the character's good attribute, which
        // goes first for the special attack, plays no part.
        activeSkillAttribute_[size_t(button)] =
            BulletParams::convAttribute(skillRows().getAttribute1st(skillId), skillRows().getAttribute2nd(skillId));
        skill = ActiveSkill::create(
            {.unit = parentUnit_,
             .id = skillId,
             .buttonType = button,
             .equipmentId = equip->Id(),
             .commandType = button == SkillType::First ? ShotCommandType::Skill1 : ShotCommandType::Skill2,
             .iconCtrl = iconCtrl_});
        activeSkillList_.set(int(button), skill);
    }
    addPassiveSkills(equip->LvData().PsvSkills(), place);

    if (UnitBattleParam* params = parentUnit_->getBattleParam(); params && skill) {
        const WeaponPart part = button == SkillType::First ? WeaponPart::Arm : WeaponPart::Leg;
        // The slot itself can be empty, so it is tested apart from the parameters that hold it.
        if (auto& weapon = params->weaponParams.paramSet[size_t(part)])
            weapon->attackParamType = AttackParamType(skill->AttackParamType());
    }
    PlayerActionCtrl* action = parentUnit_->ActionCtrl();
    // What follows changes shots and attacks, which need an action control. A unit without one
    // still has the skills set up above.
    if (!action) return;
    using Category = Equipment_BaseTableAccessor::Category;
    if (const std::string shotId = rows->getExShotId(equip->Id()); isGiven(shotId)) {
        // Here the category in the table decides the slot, not the button or the place passed in.
        // A category other than Arm or Leg sets no shot.
        const Category category = rows->get(equip->Id())->category;
        if (category == Category::Arm) action->setupExShotEvents(ExShotPart::Arm, shotId);
        if (category == Category::Leg) action->setupExShotEvents(ExShotPart::Leg, shotId);
    }
    const std::string attackId = rows->getExAttackId(equip->Id()), comboId = rows->getExComboId(equip->Id());
    // The two ids are of use only as a pair; with one of them missing the attack control isn't
    // touched.
    if (isGiven(attackId) && isGiven(comboId) && action->getAttackCtrl())
        action->getAttackCtrl()->setupEx(attackId, comboId);
}

// The order of the array must be that of the AttachPlace values from Memoca_Arm on. The long
// weapon stands at index 2, so its cards get Memoca_Arm + 2. A null piece is skipped without
// moving the others up.
void UnitSkillCtrl::setupMemocaSkill(const std::array<const UserData::Arma*, 4>& armaments) {
    const auto cards = Singleton<MemocaTableAccessor>::Instance();
    const auto passives = Singleton<SkillpassiveTableAccessor>::Instance();
    for (size_t i = 0; i < armaments.size(); ++i) {
        if (!armaments[i]) continue;
        std::vector<base::Hash> ids;
        for (int slot = 0; slot < armaments[i]->MemocaSlotNum(); ++slot) {
            const base::Hash card = armaments[i]->getMemoca(slot);
            // An empty slot isn't looked up in the card table, and a card that names no skill is
            // dropped on the next line.
            const std::string skillId = card == base::Hash() ? "" : cards->getPassiveSkillId(card);
            if (!skillId.empty()) ids.push_back(passives->getHashFromKey(skillId));
        }
        addPassiveSkills(ids, AttachPlace(int(AttachPlace::Memoca_Arm) + int(i)));
    }
}

// Each is followed by those that its row adds; these add none.
void UnitSkillCtrl::addPassiveSkills(std::span<const base::Hash> ids, AttachPlace place) {
    auto add = [&](base::Hash id) {
        passiveSkillList_.push_back(
            PassiveSkill::create({.id = id, .unit = parentUnit_, .place = place, .iconCtrl = iconCtrl_}));
    };
    // With ids A, none, B, where A's row adds X, the list grows by A, X, B, all with the same
    // place. An id given twice makes two skills, since nothing here looks for doubles.
    for (base::Hash id : ids) {
        if (id == base::Hash()) continue;
        add(id);
        for (base::Hash additional : Singleton<SkillpassiveTableAccessor>::Instance()->getAdditionalPassiveId(id))
            add(additional);
    }
}

// All details together make a single passive skill, not one each, and an empty list makes none.
// presetTriggers reaches it only if it is in the list by the time that runs.
void UnitSkillCtrl::addBattleRuleSkills(std::span<const base::Hash> detailIds, AttachPlace place) {
    if (detailIds.empty()) return;
    const auto skill = PassiveSkill::createForDetail(detailIds, parentUnit_, place, iconCtrl_);
    skill->setSync(false);
    passiveSkillList_.push_back(skill);
}
