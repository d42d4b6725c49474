/*
 * Turns rows of the shot event table into ShotEvent objects and answers questions about them. A
 * row is found by a key made of shot, command and event number; readEvent fills an event from it,
 * and the lists hold shared pointers, so copying a list does not copy its events. ShotEventCache
 * has a list read when a shot's command is first asked for and hands out the stored one from then
 * on. Its lists of effect ids therefore cover only what has been read by that time.
 */
#include "battle/shots/ShotEvents.h"
#include "base/Convert.h"
#include "battle/Util.h"
#include "battle/shots/ShotEventCache.h"
#include "core/Singleton.h"
#include "tables/battle/ShoteventTableAccessor.h"

// --- one event

int ShotEvent::getExtraValueInt(size_t index, int defaultValue) const {
    return index < extra.size() ? base::toInteger<int>(extra[index]) : defaultValue;
}
// The index wraps round: with 3 motions, index 4 gives motion 1. It should not be negative, as it
// is converted to an unsigned number first.
std::string ShotEvent::getMotionId(int index) const {
    if (motionIds.empty()) return "";
    const std::string& id = motionIds[size_t(index) % motionIds.size()];
    // These two short ids are replaced by full motion names; others pass unchanged.
    return id == "bMS" ? "movingShot" : id == "bMF" ? "movingFinish" : id;
}
// 0 means that no speed is given; callers then leave the speed alone.
float ShotEvent::getMotionSpeed(int index) const {
    return motionSpeeds.empty() ? 0 : motionSpeeds[size_t(index) % motionSpeeds.size()];
}

// --- of a command

const ShotEvents::List* ShotEvents::find(int command) const {
    const auto found = eventList.find(command);
    return found == eventList.end() ? nullptr : &found->second;
}
// Takes events from prevTime up to, but not including, currentTime. Calls that follow on from each
// other thus return each event once: a timing of 0.1 is not in 0 to 0.1, but is in 0.1 to 0.2.
ShotEvents::List ShotEvents::getEvents(int command, float currentTime, float prevTime) const {
    List events;
    if (const List* all = find(command))
        for (const auto& event : *all)
            if (prevTime <= event->timing && event->timing < currentTime) events.push_back(event);
    return events;
}
// The first range above 0 counts, not the largest: 0, 0.2 and 0.5 give 0.2.
float ShotEvents::getJustRange(const List& events) {
    for (const auto& event : events)
        if (event->justRange > 0) return event->justRange;
    return 0;
}

// --- from the tables

std::string ShotEventsHelper::makeShotKey(const std::string& shotId, int command, int eventId) {
    // Shot "a", command 1 and event 2 make "a_1_2".
    return shotId + "_" + std::to_string(command) + "_" + std::to_string(eventId);
}

static ShotEvent readEvent(const ShotEventsExtension::Table& acc, base::Hash row) {
    // One number carries two settings. Anything but 0 attaches, and a tens digit above 0 also sets
    // attachEndLifetimeEffect: 1 only attaches, 11 does both.
    const float attach = acc.getAttach(row);
    return {.id = acc.getId(row),
            .commandId = acc.getCommandType(row),
            .timing = acc.getEventTiming(row),
            .eventType = ShotEventType(acc.getEventType(row)),
            .justType = acc.getJustType(row),
            .varId = acc.getVarId(row),
            .effectId = acc.getEffectId(row),
            .seIds = acc.getSeIds(row).toArray(),
            .motionIds = acc.getMotionIds(row).toArray(),
            .motionSpeeds = acc.getMotionSpeeds(row).toArray(),
            .motionFirst = acc.getMotionFirst(row),
            .stamina = acc.getStamina(row),
            .attach = attach != 0,
            .attachEndLifetimeEffect = base::toInteger<int>(attach) / 10 % 10 > 0,
            .nodes = acc.getNodes(row).toArray(),
            .freeze = acc.getFreeze(row),
            .forceFreeze = acc.getForceFreeze(row),
            .actionFreeze = acc.getActionFreeze(row),
            .shotType = ShotType(acc.getShotType(row)),
            .fixForward = acc.getFixForward(row) != 0,
            .interval = acc.getInterval(row),
            .count = base::toInteger<int>(acc.getCount(row)),
            .axisType = ShotAxisType(acc.getAxisType(row)),
            .angle = acc.getAngle(row),
            .angleEnd = acc.getAngleEnd(row),
            .skillPointRatio = acc.getSkillPointRatio(row),
            .nodeOffset = Util::arrayToVector3(acc.getNodeOffset(row).toArray()),
            .bulletOffset = Util::arrayToVector3(acc.getBulletOffset(row).toArray()),
            .owLimitAngle = acc.getOwLimitAngle(row),
            .randomNodeOffset = Util::arrayToVector3(acc.getRandomNodeOffset(row).toArray()),
            .attachLookTarget = acc.getAttachLookTarget(row) != 0,
            .bulletAngleType = ShotBulletAngleType(acc.getBulletAngleType(row)),
            .bulletAngleParams = acc.getBulletAngleParams(row).toArray(),
            .useEnergy = acc.getUseEnergy(row),
            .chargeTime = acc.getChargeTime(row),
            .moveEnd = acc.getMoveEnd(row),
            .justRange = acc.getJustRange(row),
            .recoilType = base::toInteger<int>(acc.getRecoilType(row)),
            .recoilForce = acc.getRecoilForce(row),
            .cancelTime = acc.getCancelTime(row),
            .poolSize = base::toInteger<int>(acc.getPoolSize(row)),
            .extra = acc.getExtra(row).toArray()};
}

// Events are numbered from 1 without gaps, as reading ends at the first missing number: of rows 1,
// 2 and 4 only two are read. They stay in the order of their numbers, which need not be that of
// their timings.
ShotEvents::List ShotEventsExtension::getEvents(const Table& acc, const std::string& shotId, int command) {
    ShotEvents::List events;
    for (int id = 1; id <= ShotDefine::MaxEventId; ++id) {
        const std::string key = ShotEventsHelper::makeShotKey(shotId, command, id);
        if (!acc.containsKey(key)) break;
        events.push_back(std::make_shared<ShotEvent>(readEvent(acc, base::hashName(key))));
    }
    return events;
}

// A command exists if it has an event 1. Below 16 gaps are skipped, from 16 on the first gap ends
// the search: commands 1, 5, 16, 17 and 19 give 17. If nothing is found up to 16, the result is
// -1.
int ShotEventsExtension::findMaxCommandIndex(const Table& acc, const std::string& shotId) {
    int last = -1;
    for (int command = 0; command < ShotDefine::EnemyCommandTypeFindCountMax; ++command) {
        if (acc.containsKey(ShotEventsHelper::makeShotKey(shotId, command, 1)))
            last = command;
        else if (command >= ShotDefine::EnemyCommandTypeFindCountMin)
            break;
    }
    return last;
}

// --- read once

int ShotEventCache::findMaxCommandIndex(const std::string& shotId) const {
    return ShotEventsExtension::findMaxCommandIndex(*Singleton<ShoteventTableAccessor>::Instance(), shotId);
}
const ShotEventCache::Events& ShotEventCache::getShotEventList(const std::string& shotId, int command) {
    auto& shot = cache_[shotId];
    const auto found = shot.find(command);
    // An empty list is stored too, so a command without events is looked up in the table only
    // once.
    if (found != shot.end()) return found->second;
    // The assignment yields the element inside the map, so the reference returned is not to a
    // temporary. Map elements do not move when others are added.
    return shot[command] =
               ShotEventsExtension::getEvents(*Singleton<ShoteventTableAccessor>::Instance(), shotId, command);
}
// Each id comes once, at its first place in the order of shot ids and then commands.
std::vector<std::string> ShotEventCache::collectEffectIds(std::initializer_list<ShotEventType> types) const {
    std::vector<std::string> ids;
    for (const auto& [shotId, commands] : cache_)
        for (const auto& [command, events] : commands)
            for (const auto& event : events)
                if (!event->effectId.empty() && std::ranges::find(types, event->eventType) != types.end() &&
                    std::ranges::find(ids, event->effectId) == ids.end())
                    ids.push_back(event->effectId);
    return ids;
}
std::vector<std::string> ShotEventCache::getCacheBulletList() const {
    return collectEffectIds({ShotEventType::Bullet});
}
std::vector<std::string> ShotEventCache::getCacheEffectList() const {
    // For EffectSet this is the id as the event has it; playEffects finds the actual effect from
    // it and the attribute when it is played.
    return collectEffectIds({ShotEventType::Effect, ShotEventType::EffectSet, ShotEventType::EffectV2});
}
