/*
 * Turns a request into animation clips according to the mode that it carries. `getAnimClipPairs`
 * passes it to one virtual method for each mode, which gathers state names from the table, from
 * the request or from both and leaves the choice of clips to `AnimationRule`. The request is only
 * read and nothing of it is kept, so a subclass can replace one mode without touching the others.
 */
#include "avatar/AnimationSelector.h"
#include "core/Singleton.h"
#include "tables/avatar/Avatar_State_Set_ListTableAccessor.h"

namespace Common::Avatar {

using Selector = AnimationSelector;

// Keeps the order of first appearance. The search is linear, which suits short lists.
static void addOnce(Selector::States& all, const std::string& state) {
    if (std::find(all.begin(), all.end(), state) == all.end()) all.push_back(state);
}

Selector::Clips Selector::getAnimClipPairs(const Request& request) {
    switch (request.mode) {
    case AvatarSetting::AnimationMode::Battle: return getBattleAnimClipPairs(request);
    case AvatarSetting::AnimationMode::Organization: return getOptimaizeAnimClipPairs(request);
    case AvatarSetting::AnimationMode::Home: return getHomeAnimClipPairs(request);
    case AvatarSetting::AnimationMode::Custom_Home: return getCustomHomeAnimClipPairs(request);
    }
    // A mode outside the four cases gets no clips.
    return {};
}

Selector::Clips Selector::getBattleAnimClipPairs(const Request& r) {
    return AnimationRule::getBattleMode(getStateIds("battle"), r.ids, r.param);
}
Selector::Clips Selector::getOptimaizeAnimClipPairs(const Request& r) {
    States states;
    // The table's states go first, so one that the caller names as well keeps its place among
    // them.
    for (const std::string& state : getStateIds("organization")) addOnce(states, state);
    for (const std::string& state : r.states) addOnce(states, state);
    return AnimationRule::getOptimaizeMode(states, r.ids, r.param);
}
Selector::Clips Selector::getHomeAnimClipPairs(const Request& r) {
    return AnimationRule::getHomeMode(r.states, r.ids, r.param);
}
Selector::Clips Selector::getCustomHomeAnimClipPairs(const Request& r) {
    static const std::map<std::string, std::string> loops{
        {"ae", "af"}, {"ag", "ah"}, {"ai", "aj"}, {"ak", "al"}, {"am", "an"}};
    return AnimationRule::getCustomHomeMode(withLoops(r.states, loops), r.ids, r.param);
}

Selector::States Selector::getStateIds(const std::string& key) {
    return Singleton<Avatar_State_Set_ListTableAccessor>::Instance()->getStates(key).toArray();
}

Selector::States Selector::withLoops(const States& states, const std::map<std::string, std::string>& loops) {
    States all;
    for (const std::string& state : states) {
        addOnce(all, state);
        std::string category, number;
        AnimationRule::parseStateId(state, category, number);
        // A state that parses into "ae" and "01" brings "af01" with it, right behind unless it is
        // listed already.
        if (const auto loop = loops.find(category); loop != loops.end()) addOnce(all, loop->second + number);
    }
    return all;
}

}
