/*
 * Turns a list of animation states into pairs of clip names, the controller's own and the one to
 * play instead. The constructor ties states to rule methods through their category. A request then
 * runs in three steps: begin() resets the fields, the read methods fill them from the tables, and
 * run() asks the rules, which only read those fields and append pairs. The static functions of
 * AnimationRule forward to one shared manager, so what a request leaves in the fields can reach
 * the next one.
 */
#include "avatar/AnimationRuleManager.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"
#include "tables/avatar/Chara_State_SettingTableAccessor.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"
#include "tables/characters/Chara_BaseTableAccessor.h"
#include "tables/characters/Ex_ActressTableAccessor.h"
#include "tables/gear/Equipment_BaseTableAccessor.h"
#include "tables/skills/SkillactiveTableAccessor.h"
#include "tables/skills/SkillspextensionTableAccessor.h"

namespace Common::Avatar {

using Manager = AnimationRuleManager;

// The battle rules append one pair for each of these tags, so a state yields three clips.
static constexpr const char* BattleTags[] = {"chr", "arm", "leg"};

// "chr1_005_01_001" has four pieces; one that isn't there is empty.
static std::string piece(const std::string& name, int index) {
    const std::vector<std::string> pieces = base::split(name, "_");
    return size_t(index) < pieces.size() ? pieces[size_t(index)] : "";
}
// A piece that is missing or isn't a number counts as 0.
static int numberIn(const std::string& name, int index) { return base::tryParse<int>(piece(name, index)).value_or(0); }

// --- the table of rules

Manager::AnimationRuleManager() {
    // Keyed by category, not by state. Where two categories share a rule, the rule can't tell them
    // apart except by the state it is given.
    static const std::map<std::string, Handler, std::less<>> rules{
        {"longWeapon", &Manager::RuleDependLongWeapon},
        {"shortWeapon", &Manager::RuleDependShortWeapon},
        {"spAttack", &Manager::RuleSpAttack},
        {"homeCommon", &Manager::RuleHomeMotion},
        {"homeSpecific", &Manager::RuleHomeMotion},
        {"hangerSpecial", &Manager::RuleHanger},
        {"interlockCombat", &Manager::RuleInterlockMelee},
        {"armSkillOneshot", &Manager::RuleArmOneShot},
        {"legSkillOneshot", &Manager::RuleLegOneShot},
        {"armSkillLoop", &Manager::RuleArmLoop},
        {"legSkillLoop", &Manager::RuleLegLoop},
        {"spCombo", &Manager::RuleSpComboMelee},
        {"spComboShot", &Manager::RuleSpComboShot},
        {"armSkillAdd", &Manager::RuleArmAdd},
        {"legSkillAdd", &Manager::RuleLegAdd},
        {"customHomeCommon", &Manager::RuleCustomHomeMotion},
        {"customHomeSpecific", &Manager::RuleCustomHomeMotion},
        {"customHomeLongWeapon", &Manager::RuleCustomHomeLongWeapon},
        {"customHomeShortWeapon", &Manager::RuleCustomHomeShortWeapon}};
    const auto states = Singleton<Mirel_State_ListTableAccessor>::Instance();
    // A state whose category isn't listed above gets no rule here and adds no pairs, so the
    // controller's own clip stays.
    for (const std::string& state : states->Keys())
        if (const auto rule = rules.find(states->getCategoryName(state)); rule != rules.end())
            addHandle(state, rule->second);
    // Priority 1 puts this ahead of a rule that b23 got from its category at BasePriority.
    // RuleStartDemo returns false for a normal start, and then the category's rule has its turn.
    addHandle("b23", &Manager::RuleStartDemo, 1);
    addHandle("homeMove", &Manager::RuleHomeMove);
}

void Manager::addHandle(const std::string& state, Handler rule, int priority) {
    auto& all = stateRules_[state];
    // Inserting before the first lower priority keeps the list sorted, with equals in the order
    // they were added. Adding 0 to 1, -1 gives 1, 0, -1.
    const auto before = std::find_if(all.begin(), all.end(), [&](const auto& other) { return other.first < priority; });
    all.insert(before, {priority, rule});
}

Manager::Pairs Manager::getPairList(const States& states) const {
    Pairs all;
    for (const std::string& state : states)
        if (const auto rules = stateRules_.find(state); rules != stateRules_.end())
            for (const auto& [priority, rule] : rules->second)
                if ((this->*rule)(state, all)) break;
    return all;
}

Manager::Clips Manager::run(const States& states) const {
    Clips clips;
    for (const auto& [clip, replacement] : getPairList(states)) clips.set(clip, replacement);
    return clips;
}

// --- what a request is about

void Manager::begin(const Ids& ids, const Param* param) {
    ids_ = ids;
    // Only the pointer is kept, so the caller's Param has to live until run() is done. It may be
    // null.
    param_ = param;
    chrStateSettingIdHash_ = {};
    // For a body named chr1_005_01_001 the number is 5 and the bone id "001". The bone id stays
    // text, since it goes into clip names with its zeros.
    chrNumber_ = numberIn(ids.body, 1);
    boneId_ = piece(ids.body, 3);
    // isAdd is carried over from the gear before, while all else is cleared. In modes that don't
    // call readGear() the two add rules therefore still follow the last battle's gear.
    for (Gear* gear : {&arm_, &leg_}) *gear = {.skillAnimId = {}, .isAdd = gear->isAdd};
    // With -1, RuleInterlockMelee adds nothing until a mode reads an id.
    interlockMeleeId_ = -1;
}

Manager::Clips Manager::getBattleMode(const States& states, const Ids& ids, const Param* param) {
    begin(ids, param);
    // Has to follow begin(), which would clear the gear again, and come before run(), whose rules
    // read it.
    readGear();
    readSpCombo();
    return run(states);
}
Manager::Clips Manager::getOptimaizeMode(const States& states, const Ids& ids, const Param* param) {
    begin(ids, param);
    // Dropped from the manager's copy only; the caller's ids stay as they were.
    ids_.spAttack.clear();
    // Read here because readGear() isn't called: the arm and leg stay cleared, so the one-shot and
    // loop rules add nothing.
    interlockMeleeId_ = base::toInteger<int>(Singleton<AvatarpartsTableAccessor>::Instance()->getInterlockId(ids.arm));
    return run(states);
}
Manager::Clips Manager::getHomeMode(const States& states, const Ids& ids, const Param* param) {
    // Weapons and parts are left out, so a weapon rule asked in this mode falls back to its fixed
    // number. The custom home below passes them on.
    begin({.charaBase = ids.charaBase, .body = ids.body, .arm = {}, .leg = {}}, param);
    readHome();
    return run(states);
}
Manager::Clips Manager::getCustomHomeMode(const States& states, const Ids& ids, const Param* param) {
    begin(ids, param);
    readHome();
    return run(states);
}

void Manager::readHome() {
    // Two steps lead to the motions: the character's base row names the actress, and her row names
    // the setting that addMotions() looks up.
    const base::Hash actress = Singleton<Chara_BaseTableAccessor>::Instance()->getExActressId(ids_.charaBase);
    chrStateSettingIdHash_ = Singleton<Ex_ActressTableAccessor>::Instance()->getMotionSetting(actress);
}

void Manager::readGear() {
    arm_ = gearOf(ids_.arm);
    leg_ = gearOf(ids_.leg);
    interlockMeleeId_ = base::toInteger<int>(Singleton<AvatarpartsTableAccessor>::Instance()->getInterlockId(ids_.arm));
}

Manager::Gear Manager::gearOf(const std::string& partId) {
    const auto equipment = Singleton<Equipment_BaseTableAccessor>::Instance();
    const uint8_t mask = equipment->getUniqueMotionMask(partId);
    // Bits of the mask: 1 makes the piece both looping and unique, 2 unique only, 4 additive only.
    // A looping piece counts as unique too, which addOneShot() has to allow for.
    const bool isLoop = hasUniqueAnimation(mask, UniqueAnimIndex::InLoopOut);
    return {.skillAnimId =
                Singleton<SkillactiveTableAccessor>::Instance()->getEnterMotionId(equipment->getActiveSkill(partId)),
            .number = numberIn(Singleton<AvatarpartsTableAccessor>::Instance()->getModelName(partId), 1),
            .isUnique = isLoop || hasUniqueAnimation(mask, UniqueAnimIndex::OneShot),
            .isLoop = isLoop,
            .isAdd = hasUniqueAnimation(mask, UniqueAnimIndex::Add)};
}

void Manager::readSpCombo() {
    const auto skills = Singleton<SkillactiveTableAccessor>::Instance();
    const auto attachments = Singleton<AvatarattachmentTableAccessor>::Instance();
    // Both numbers come from the special attack itself, even where only one of its extra skills
    // makes it a melee combo below.
    const int type = base::toInteger<int>(attachments->getAnimationType(ids_.spAttack));
    const int type2 = attachments->getAnimationType2(ids_.spAttack);
    const std::string category = skills->getDetailCategoryName(ids_.spAttack);
    bool isMelee = category == "acsk_sp_combo";
    for (const std::string& id : Singleton<SkillspextensionTableAccessor>::Instance()->getExtraSpIds(ids_.spAttack))
        isMelee |= skills->getDetailCategoryName(id) == "acsk_sp_combo";
    // Only the attack's own category counts here, unlike for melee. An altshot attack with an
    // extra sp_combo skill thus sets both the melee and the shot ids.
    const bool isShot = category == "acsk_sp_altshot";
    // -1 tells the combo rules that there is nothing to replace.
    spComboMeleeId_ = isMelee ? type : -1;
    spComboMeleeId2_ = isMelee ? type2 : -1;
    spComboShotId_ = isShot ? type : -1;
    spComboShotId2_ = isShot ? type2 : -1;
}

// --- names

std::string Manager::generateOriginalClipName(const std::string& state, const std::string& tag) {
    // State b23 with tag arm gives anim_b23_arm, the name under which the replacement is filed.
    return base::format("anim_{0}_{1}", state, tag);
}
std::string Manager::generateBaseOverrideCripName(const std::string& state, int number, const std::string& tag,
                                                  const std::string& boneId) {
    // The number is padded to three digits: u01, 5, chr and 001 give anim_u01_005_chr_001.
    return base::format("anim_{0}_{1:D3}_{2}_{3}", state, number, tag, boneId);
}
std::string Manager::generateExOverrideCripName(const std::string& state, int number, int second,
                                                const std::string& tag, const std::string& boneId) {
    // The second number gets two digits: b23, 12, 3, arm and 001 give anim_b23_012_03_arm_001.
    return base::format("anim_{0}_{1:D3}_{2:D2}_{3}_{4}", state, number, second, tag, boneId);
}

// --- the rules

bool Manager::addBase(const std::string& state, const std::string& clipState, int number, Pairs& pairs) const {
    // The clip to replace is named by `state`, the one to play by `clipState`. They differ where a
    // state borrows another's motion, as b23 does with u01.
    for (const char* tag : BattleTags)
        pairs.emplace_back(generateOriginalClipName(state, tag),
                           generateBaseOverrideCripName(clipState, number, tag, boneId_));
    // Always true, so that a rule can return this call directly and end the search for its state.
    return true;
}

bool Manager::addWeapon(const std::string& state, const std::string& weapon, int otherwise, const char* tag,
                        Pairs& pairs) const {
    // Without a weapon the caller's fallback number is used, otherwise the animation type from the
    // attachment table.
    const int number =
        weapon.empty()
            ? otherwise
            : base::toInteger<int>(Singleton<AvatarattachmentTableAccessor>::Instance()->getAnimationType(weapon));
    // No tag means a battle state with its three clips; with a tag there is a single pair.
    if (!tag) return addBase(state, state, number, pairs);
    pairs.emplace_back(generateOriginalClipName(state, tag), generateBaseOverrideCripName(state, number, tag, boneId_));
    return true;
}
bool Manager::RuleDependLongWeapon(const std::string& state, Pairs& pairs) const {
    // Without a long weapon the clips numbered 001 are used.
    return addWeapon(state, ids_.longWeapon, 1, nullptr, pairs);
}
bool Manager::RuleDependShortWeapon(const std::string& state, Pairs& pairs) const {
    // Without a short weapon the clips numbered 004 are used.
    return addWeapon(state, ids_.shortWeapon, 4, nullptr, pairs);
}
bool Manager::RuleCustomHomeLongWeapon(const std::string& state, Pairs& pairs) const {
    return addWeapon(state, ids_.longWeapon, 1, "cstm", pairs);
}
bool Manager::RuleCustomHomeShortWeapon(const std::string& state, Pairs& pairs) const {
    return addWeapon(state, ids_.shortWeapon, 4, "cstm", pairs);
}

bool Manager::addCombo(const std::string& state, int number, int second, Pairs& pairs) const {
    // A second number below 1 means there is none, and the shorter form of the name is used:
    // number 12 gives _012_ with 0 and _012_03_ with 3.
    if (second < 1) return addBase(state, state, number, pairs);
    for (const char* tag : BattleTags)
        pairs.emplace_back(generateOriginalClipName(state, tag),
                           generateExOverrideCripName(state, number, second, tag, boneId_));
    return true;
}
bool Manager::RuleSpAttack(const std::string& state, Pairs& pairs) const {
    const auto attachments = Singleton<AvatarattachmentTableAccessor>::Instance();
    if (!attachments->containsKey(ids_.spAttack)) return true; // the controller's own motions
    return addCombo(state, base::toInteger<int>(attachments->getAnimationType(ids_.spAttack)),
                    attachments->getAnimationType2(ids_.spAttack), pairs);
}
bool Manager::RuleSpComboMelee(const std::string& state, Pairs& pairs) const {
    // Without a melee combo the left side is already true: nothing is added and the state is
    // settled. The rules below that use || work the same way.
    return spComboMeleeId_ == -1 || addCombo(state, spComboMeleeId_, spComboMeleeId2_, pairs);
}
bool Manager::RuleSpComboShot(const std::string& state, Pairs& pairs) const {
    return spComboShotId_ == -1 || addCombo(state, spComboShotId_, spComboShotId2_, pairs);
}
bool Manager::RuleInterlockMelee(const std::string& state, Pairs& pairs) const {
    // Here 0 counts as no interlock as well as -1.
    return interlockMeleeId_ <= 0 || addBase(state, state, interlockMeleeId_, pairs);
}
bool Manager::RuleHanger(const std::string& state, Pairs& pairs) const {
    return addBase(state, state, chrNumber_, pairs);
}

bool Manager::addOneShot(const std::string& state, const Gear& gear, const char* unique, Pairs& pairs) const {
    // Looping gear is sorted out first, because it is marked unique too and would otherwise get a
    // one-shot clip. Gear that is neither unique nor has a skill motion keeps the controller's
    // clip.
    if (gear.isLoop || (!gear.isUnique && gear.skillAnimId.empty())) return true;
    // A unique piece is numbered by its own model, a common skill motion by the character. An arm
    // numbered 12 plays v04 with 012; a common one plays its skill's motion with her number.
    return gear.isUnique ? addBase(state, unique, gear.number, pairs)
                         : addBase(state, gear.skillAnimId, chrNumber_, pairs);
}
bool Manager::RuleArmOneShot(const std::string& state, Pairs& pairs) const {
    return addOneShot(state, arm_, "v04", pairs);
}
bool Manager::RuleLegOneShot(const std::string& state, Pairs& pairs) const {
    return addOneShot(state, leg_, "w04", pairs);
}
bool Manager::RuleArmLoop(const std::string& state, Pairs& pairs) const {
    // The counterpart of addOneShot(): only looping gear gets a clip here, under the state's own
    // name and the piece's number.
    return !arm_.isLoop || addBase(state, state, arm_.number, pairs);
}
bool Manager::RuleLegLoop(const std::string& state, Pairs& pairs) const {
    return !leg_.isLoop || addBase(state, state, leg_.number, pairs);
}
bool Manager::RuleArmAdd(const std::string& state, Pairs& pairs) const {
    return !arm_.isAdd || addBase(state, state, arm_.number, pairs);
}
bool Manager::RuleLegAdd(const std::string& state, Pairs& pairs) const {
    return !leg_.isAdd || addBase(state, state, leg_.number, pairs);
}

// Her own row says what she does at home in each state.
bool Manager::addMotions(const std::string& state, const char* tag, Pairs& pairs) const {
    const auto settings = Singleton<Chara_State_SettingTableAccessor>::Instance();
    auto motions = settings->getStringArray(chrStateSettingIdHash_, state);
    // The state is tried as written first, then in lower case.
    if (!motions) motions = settings->getStringArray(chrStateSettingIdHash_, base::toLower(state));
    // The clip to replace follows from the motion's own second piece, not from `state`. With tag
    // hom and bone 001, a motion anim_z01_005 replaces anim_z01_hom with anim_z01_005_hom_001. The
    // motion becomes part of the format string, so braces in the table would be read as
    // placeholders.
    for (const std::string& motion : motions)
        pairs.emplace_back(generateOriginalClipName(piece(motion, 1), tag),
                           base::format(motion + "_{0}_{1}", tag, boneId_));
    return true;
}
bool Manager::RuleHomeMotion(const std::string& state, Pairs& pairs) const { return addMotions(state, "hom", pairs); }
bool Manager::RuleCustomHomeMotion(const std::string& state, Pairs& pairs) const {
    return addMotions(state, "cstm", pairs);
}

bool Manager::RuleStartDemo(const std::string& state, Pairs& pairs) const {
    // False hands the state on to its next rule, and a request without a Param counts as a normal
    // start.
    if (!param_ || param_->startDemoRuleType == AnimationRule::RuleType::Normal) return false;
    return addBase(state, "u01", chrNumber_, pairs);
}

bool Manager::RuleHomeMove(const std::string&, Pairs& pairs) const {
    // This one state stands for eight clips, each with the one played for it. z05 and z06 reuse
    // the clips of z01 and z02, and z03 becomes anim_z09_001_hom with the bone id behind it.
    static constexpr const char* ways[][2] = {{"z01", "z01"}, {"z02", "z02"}, {"z03", "z09"}, {"z04", "z10"},
                                              {"z05", "z01"}, {"z06", "z02"}, {"z07", "z11"}, {"z08", "z12"}};
    for (const auto& [state, clip] : ways)
        pairs.emplace_back(generateOriginalClipName(state, "hom"),
                           generateBaseOverrideCripName(clip, 1, "hom", boneId_));
    return true;
}

// --- for everybody

Manager& AnimationRule::get() { return *Singleton<Manager>::Instance(); }
// The four forwarders below share one manager and its fields, so calls from several threads would
// have to be kept apart by the caller.
AnimationRule::Clips AnimationRule::getBattleMode(const std::vector<std::string>& s, const Ids& ids, const Param* p) {
    return get().getBattleMode(s, ids, p);
}
AnimationRule::Clips AnimationRule::getOptimaizeMode(const std::vector<std::string>& s, const Ids& ids,
                                                     const Param* p) {
    return get().getOptimaizeMode(s, ids, p);
}
AnimationRule::Clips AnimationRule::getHomeMode(const std::vector<std::string>& s, const Ids& ids, const Param* p) {
    return get().getHomeMode(s, ids, p);
}
AnimationRule::Clips AnimationRule::getCustomHomeMode(const std::vector<std::string>& s, const Ids& ids,
                                                      const Param* p) {
    return get().getCustomHomeMode(s, ids, p);
}

// Some pieces have a motion of their own.
static std::string skillState(base::Hash equipmentId, const char* own, const char* common) {
    const auto equipment = Singleton<Equipment_BaseTableAccessor>::Instance();
    const std::string skill = equipment->getActiveSkill(equipmentId);
    // No enter motion means no state at all, whatever the mask says.
    if (Singleton<SkillactiveTableAccessor>::Instance()->getEnterMotionId(skill).empty()) return "";
    // Only the looping bit counts: a piece that is unique by its one-shot bit alone still gets the
    // common state.
    return Manager::hasUniqueAnimation(equipment->getUniqueMotionMask(equipmentId), Manager::UniqueAnimIndex::InLoopOut)
               ? own
               : common;
}
std::string AnimationRule::getArmSkillState(base::Hash equipmentId) { return skillState(equipmentId, "v01", "r01"); }
std::string AnimationRule::getLegSkillState(base::Hash equipmentId) { return skillState(equipmentId, "w01", "r02"); }

bool AnimationRule::parseStateId(std::string_view state, std::string& category, std::string& number) {
    category.clear();
    number.clear();
    // One letter is tried before two. In b23 the rest after one is 23, which gives b and 23; in
    // ae01 it is e01, no number, so the second try gives ae and 01. The size test keeps the rest
    // from being empty.
    for (size_t letters : {1, 2})
        if (state.size() > letters && base::tryParse<int>(state.substr(letters))) {
            category = state.substr(0, letters);
            number = state.substr(letters);
            return true;
        }
    return false;
}

}
