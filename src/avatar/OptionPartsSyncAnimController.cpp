/*
 * Translates the body's motions into the states that arm gear, leg gear or jets play, with one
 * table for each of the five forms. Construction fills all the tables and makes that of form 0 the
 * live one; changeState() later swaps in another. Gear for arms and legs that is built from an
 * attachment follows the body only between startSkill() and endSkill().
 */
#include "avatar/OptionPartsSyncAnimController.h"
#include "avatar/AnimationRule.h"
#include "avatar/AttachmentParts.h"
#include "base/Convert.h"
#include "core/Singleton.h"
#include "engine/Stream.h"
#include "tables/avatar/AvataroptionpartssyncanimationlistTableAccessor.h"

namespace Common::Avatar {

using Option = OptionPartsSyncAnimController;

Option::OptionPartsSyncAnimController(Targets targets, Category category, bool isBattleUnique)
    : PartsSyncAnimController(std::move(targets)) {
    setupState(category, isBattleUnique);
    // Has to follow setupState(), since it copies the table of the current form, which is empty
    // before that.
    Option::setupSyncData();
}
Option::OptionPartsSyncAnimController(Targets targets, Category category)
    : OptionPartsSyncAnimController(std::move(targets), category, false) {}
Option::OptionPartsSyncAnimController(const AttachmentParts& part, Category category)
    : OptionPartsSyncAnimController(part.ChildrenTemplate(), category, part.OptionPartsSkillStates().isBattleUnique) {
    // Arms and legs begin out of step and wait for startSkill(); other categories follow at once.
    needSync_ = category != Category::Arm && category != Category::Leg;
}

Option::StateNames Option::getOrgMap(Category category) {
    StateNames names;
    const auto table = Singleton<AvataroptionpartssyncanimationlistTableAccessor>::Instance();
    for (const std::string& state : table->Keys()) {
        // A state whose flag is off still gets an entry, an empty one. That leaves the part as it
        // is, whereas a missing entry would send it to its default state.
        if (category == Category::Arm)
            names[state] = table->getArmAnimationFlag(state) ? table->getCallArmState(state) : "";
        if (category == Category::Leg)
            names[state] = table->getLegAnimationFlag(state) ? table->getCallLegState(state) : "";
        if (category == Category::Vernier)
            names[state] = table->getVernierAnimationFlag(state) ? table->getCallVernierState(state) : "";
    }
    if (category == Category::Arm || category == Category::Leg) {
        const std::string letter = category == Category::Arm ? "k" : "l";
        names["skill_on"] = letter + "02";
        names["skill_off"] = letter + "04";
        names["state_change"] = letter + "000";
    }
    return names;
}

// "k01" is k101 in the first form, and k91 in the plain one of gear that is unique.
static std::string nameInForm(const std::string& name, int form, bool isBattleUnique) {
    std::string category, number;
    if (!AnimationRule::parseStateId(name, category, number)) return name;
    // Parsing drops leading zeros before the form is added: k and 02 in form 2 give k202, k and
    // 000 in form 3 give k300.
    if (form > 0) return category + std::to_string(base::parse<int>(number) + form * 100);
    const bool isSkill = isBattleUnique && name.size() == 3 && (name[0] == 'k' || name[0] == 'l') && name[1] == '0' &&
                         name[2] >= '1' && name[2] <= '4';
    return isSkill ? category + "9" + name[2] : name;
}

void Option::setupState(Category category, bool isBattleUnique) {
    StateNames names = getOrgMap(category);
    for (int form = 0; form < STATE_MAX; ++form) {
        // `names` is not reset between forms, so what is blanked here stays blank in all later
        // ones.
        if (form == (isBattleUnique ? 0 : 1)) { // from here on skills leave it as it is
            if (category == Category::Arm) names["r01"] = names["v01"] = "";
            if (category == Category::Leg) names["r02"] = names["w01"] = "";
        }
        StateNames own;
        for (const auto& [state, name] : names) own[state] = nameInForm(name, form, isBattleUnique);
        stateInfo_[size_t(form)] = convertHashMap(own);
    }
}

void Option::request(const std::string& avatarState, float transDuration, float fixedTime) {
    if (needSync_) requestBase(avatarState, transDuration, fixedTime);
}
void Option::startSkill(bool crossFade, float transDuration) {
    clearAnim();
    // Goes past request(), which would drop it while needSync_ is still false.
    requestBase("skill_on", crossFade ? transDuration : 0, 0);
    needSync_ = true;
}
void Option::endSkill(bool crossFade, float transDuration) {
    clearAnim();
    requestBase("skill_off", crossFade ? transDuration : 0, 0);
    needSync_ = false;
}
void Option::changeState(int state) {
    if (state < 0 || state >= STATE_MAX) return;
    // Until the frame has passed, requests still use the old form's table.
    change_ = engine::oneFrame().subscribe([this, state](const engine::Unit&) {
        currentState_ = state;
        setupSyncData();
        requestBase("state_change", 0.1f, 0);
    });
}

}
