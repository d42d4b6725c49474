/*
 * Works out, for each state of a figure, the name of the clip that fills its animation slot. The
 * selector gathers the states and hands them with the chosen ids to the one shared manager. There
 * the read methods turn ids into numbers kept in fields, and processCore joins those numbers into
 * clip names through numberOf. The fields outlive a request, so each mode has to read or reset
 * what its states depend on before it calls processCore. Home motions are the exception: the
 * selector names them itself, without the manager.
 */
#include "debug/viewers/AnimationRuleEditor.h"
#include "base/Convert.h"
#include "base/Format.h"
#include "base/Text.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "debug/viewers/ModelSetting.h"
#include "tables/avatar/AvatarattachmentTableAccessor.h"
#include "tables/avatar/AvatarpartsTableAccessor.h"
#include "tables/avatar/Mirel_State_ListTableAccessor.h"
#include <map>

namespace Sandbox::MirelViewer {

using Manager = AnimationRuleEditorManager;
using Selector = AnimationSelectorViewer;
using Common::Avatar::AnimationRule;

static std::string threeDigits(int number) { return base::format("{0:D3}", number); }
static std::optional<int> numberIn(const std::string& id) { // "arm1_001_01" has 1
    const auto pieces = base::split(id, "_");
    return pieces.size() > 1 ? base::tryParse<int>(pieces[1]) : std::nullopt;
}

// --- what a request is about

void Manager::readBody(const std::string& id) {
    // "body_012_01_a" gives 012 for chrNumber_ and a for boneId_. Both checks come before the
    // first assignment, so a rejected id leaves the fields as they were.
    const auto pieces = base::split(id, "_");
    if (pieces.size() < 4) throw Diagnostics::SystemError("\"" + id + "\" is no body: it names no skeleton");
    const auto number = numberIn(id);
    if (!number) throw Diagnostics::SystemError("\"" + id + "\" has no number, so it has no motions");
    chrNumber_ = threeDigits(*number);
    boneId_ = pieces[3];
}

void Manager::readWeapons(const Ids& ids) {
    const auto table = Singleton<AvatarattachmentTableAccessor>::Instance();
    shortWepAnimType_ = base::toInteger<int>(table->getAnimationType(ids.shortWeapon));
    longWepAnimType_ = base::toInteger<int>(table->getAnimationType(ids.longWeapon));
    // The number for modes that don't call readSpAttack. Where it is called it must come after
    // this method, or its value would be overwritten with 1.
    spAtkAnimType_ = 1;
}

void Manager::readSpAttack(const Ids& ids) {
    const auto table = Singleton<AvatarattachmentTableAccessor>::Instance();
    spAtkAnimType_ = base::toInteger<int>(table->getAnimationType(ids.spAttack));
    spAtkAnimType2_ = table->getAnimationType2(ids.spAttack);
}

void Manager::readGear(const Ids& ids) {
    const auto parts = Singleton<AvatarpartsTableAccessor>::Instance();
    // "arm1_wind_01" has no motions of its own.
    armNumber_ = threeDigits(numberIn(parts->getModelName(ids.arm)).value_or(0));
    // "leg1_005_01" gives 005; a name without a number gives 000.
    legNumber_ = threeDigits(numberIn(parts->getModelName(ids.leg)).value_or(0));
    interlockMeleeId_ = base::toInteger<int>(parts->getInterlockId(ids.arm));
}

Manager::Clips Manager::getBattleMode(const States& states, const Ids& ids) {
    readBody(ids.body);
    readWeapons(ids);
    readSpAttack(ids);
    readGear(ids);
    // The combos use the special attack's two numbers, so they can be copied only after
    // readSpAttack.
    spComboId_ = spAtkAnimType_;
    spComboId2_ = spAtkAnimType2_;
    return processCore(states, {"chr", "arm", "leg"});
}
Manager::Clips Manager::getOptimaizeMode(const States& states, const Ids& ids) {
    readBody(ids.body);
    readWeapons(ids);
    readGear(ids);
    return processCore(states, {"chr", "arm", "leg"});
}
Manager::Clips Manager::getHomeMode(const States& states, const std::string& body, const std::string& personality) {
    readBody(body);
    chrSettingNum_ = personality;
    return processCore(states, {"hom"});
}
Manager::Clips Manager::getCustomHomeMode(const States& states, const Ids& ids, const std::string& personality) {
    readBody(ids.body);
    readWeapons(ids);
    readSpAttack(ids);
    // Gear isn't read for this mode; fixed values replace those that an earlier battle or hangar
    // request left in the shared manager.
    armNumber_ = legNumber_ = "000";
    interlockMeleeId_ = -1;
    chrSettingNum_ = personality;
    return processCore(states, {"cstm"});
}

// --- its clips

std::optional<Manager::Number> Manager::numberOf(const std::string& state) const {
    using Rule = Number (*)(const Manager&);
    // Plain functions that take the manager as an argument: the tables below are static and built
    // once, so they must not hold the values of one request.
    static constexpr Rule character = [](const Manager& m) { return Number{m.chrNumber_}; },
                          arm = [](const Manager& m) { return Number{m.armNumber_}; },
                          leg = [](const Manager& m) { return Number{m.legNumber_}; },
                          home = [](const Manager& m) { return Number{m.chrSettingNum_}; },
                          longWeapon = [](const Manager& m) { return Number{threeDigits(m.longWepAnimType_)}; },
                          shortWeapon = [](const Manager& m) { return Number{threeDigits(m.shortWepAnimType_)}; },
                          combo = [](const Manager& m) { return Number{threeDigits(m.spComboId_), m.spComboId2_}; };
    static const std::map<std::string, Rule> rules{
        {"longWeapon", longWeapon},
        {"customHomeLongWeapon", longWeapon},
        {"shortWeapon", shortWeapon},
        {"customHomeShortWeapon", shortWeapon},
        {"spAttack", [](const Manager& m) { return Number{threeDigits(m.spAtkAnimType_), m.spAtkAnimType2_}; }},
        {"homeCommon", home},
        {"homeSpecific", home},
        {"customHomeCommon", home},
        {"customHomeSpecific", home},
        {"activeSkill", character},
        {"hangerSpecial", character},
        {"armSkillOneshot", character},
        {"legSkillOneshot", character},
        {"interlockCombat", [](const Manager& m) { return Number{threeDigits(m.interlockMeleeId_)}; }},
        {"armSkillLoop", arm},
        {"armSkillAdd", arm},
        {"legSkillLoop", leg},
        {"legSkillAdd", leg},
        {"spCombo", combo},
        {"spComboShot", combo}};
    // For states that have no row in the table. These are found by their own name, whereas the
    // rules above are keyed by category.
    static const std::map<std::string, Rule> withoutRow{{"u01", character}, {"v04", arm}, {"w04", leg}};
    const auto table = Singleton<Mirel_State_ListTableAccessor>::Instance();
    const bool isKnown = table->containsKey(state);
    const auto& from = isKnown ? rules : withoutRow;
    // A row decides which map is searched: with one, the state's category is looked up, without
    // one the state itself. So u01 takes the character's number only while the table doesn't list
    // it. No match gives nullopt.
    const auto rule = from.find(isKnown ? table->getCategoryName(state) : state);
    return rule == from.end() ? std::nullopt : std::optional(rule->second(*this));
}

Manager::Clips Manager::processCore(const States& states, const std::vector<const char*>& tags) const {
    Clips clips;
    for (const std::string& state : states) {
        const auto number = numberOf(state);
        // Without a rule the state gets no entry, rather than one with a made-up name.
        if (!number) continue;
        // A second number of 2 adds "_02"; 0 or less adds nothing. State u01 with tag chr, number
        // 012 and bone a maps anim_u01_chr to anim_u01_012_chr_a. Every tag makes its own entry,
        // so a battle request has three for each state.
        const std::string second = number->second >= 1 ? base::format("_{0:D2}", number->second) : "";
        for (const std::string tag : tags)
            clips.set("anim_" + state + "_" + tag,
                      "anim_" + state + "_" + number->first + second + "_" + tag + "_" + boneId_);
    }
    return clips;
}

// --- the selector

static void addOnce(Selector::States& all, const std::string& state) {
    if (std::find(all.begin(), all.end(), state) == all.end()) all.push_back(state);
}

Selector::Clips Selector::getBattleAnimClipPairs(const Request& r) {
    // The states come from the battle_viewer list alone; those in the request play no part.
    return Singleton<Manager>::Instance()->getBattleMode(getStateIds("battle_viewer"), r.ids);
}
Selector::Clips Selector::getOptimaizeAnimClipPairs(const Request& r) {
    States states;
    // The list's states come first, then the request's; one that is in both is kept once, at its
    // first place.
    for (const std::string& state : getStateIds("organization_viewer")) addOnce(states, state);
    for (const std::string& state : r.states) addOnce(states, state);
    return Singleton<Manager>::Instance()->getOptimaizeMode(states, r.ids);
}
Selector::Clips Selector::getCustomHomeAnimClipPairs(const Request& r) {
    // The loop states are added before the manager is asked, because it names clips only for the
    // states it is given.
    return Singleton<Manager>::Instance()->getCustomHomeMode(addCustomHomeLoopViewer(r.states), r.ids,
                                                             ModelSettingManager::Instance().Anim.personalId);
}

// Each motion has one that goes before it: n12 and o12, p12 and q12.
Selector::Clips Selector::getHomeAnimClipPairs(const Request& r) {
    Clips clips;
    const auto pieces = base::split(r.ids.body, "_");
    // A body id with fewer than four pieces leaves the skeleton's part empty here, where readBody
    // would throw.
    const std::string end =
        "_" + ModelSettingManager::Instance().Anim.personalId + "_hom_" + (pieces.size() > 3 ? pieces[3] : "");
    for (const std::string& state : r.states) {
        // Only n and p states start a pair; others are skipped, since the partner is made from the
        // next letter. With personality 003 and skeleton a, n12 yields anim_n12_003_hom_a and
        // anim_o12_003_hom_a. An empty state fails both tests, so state[0] is always a real
        // letter.
        if (!state.starts_with('n') && !state.starts_with('p')) continue;
        const std::string other = char(state[0] + 1) + state.substr(1);
        for (const std::string& each : {state, other}) clips.set("anim_" + each + "_hom", "anim_" + each + end);
    }
    return clips;
}

Selector::States Selector::addCustomHomeLoopViewer(const States& states) {
    // Each pair runs from a state to the one a letter further on, as aa to ab.
    static const std::map<std::string, std::string> loops{{"aa", "ab"}, {"ac", "ad"}, {"ae", "af"}, {"ag", "ah"},
                                                          {"ai", "aj"}, {"ak", "al"}, {"am", "an"}};
    return withLoops(states, loops);
}

}
