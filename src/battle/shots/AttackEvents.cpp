/*
 * Reads the events of a melee attack from the tables and finds those that fall due in a stretch of
 * motion time. getAttackEvents() goes through the motions of an attack type, getMotionEvents()
 * reads the numbered rows of each, and the attribute may then replace effect and sounds. Once
 * loaded, the lists are only searched by getEvents(), which hands out pointers into them, so they
 * must outlive its result and stay unchanged meanwhile.
 */
#include "battle/shots/AttackEvents.h"
#include "base/Format.h"
#include "battle/Util.h"
#include "core/Singleton.h"
#include "tables/battle/AttackeventTableAccessor.h"
#include "tables/battle/AttackeventeffectsetTableAccessor.h"
#include <algorithm>

bool AttackEvent::checkVariationFilter(uint8_t varId) const {
    return varFilter.empty() || std::ranges::find(varFilter, varId) != varFilter.end();
}

std::vector<const AttackEvent*> AttackEvents::getEvents(const std::string& motionId, float currentTime, float prevTime,
                                                        uint8_t varId) const {
    std::vector<const AttackEvent*> events;
    const auto motion = eventList.find(motionId);
    if (motion == eventList.end()) return events;
    const auto isNow = [&](float timing) { return prevTime <= timing && timing < currentTime; };
    for (const AttackEvent& event : motion->second) {
        if (!event.checkVariationFilter(varId)) continue;
        if (isNow(event.timing)) events.push_back(&event);
        // Adds the same event once for every repeat inside the window. With repeats at 0.2, 0.25
        // and 0.4, a frame from 0.2 to 0.3 adds it twice, besides the one for its main timing. The
        // result follows the order of the table, not that of the timings.
        events.insert(events.end(), size_t(std::ranges::count_if(event.repeatTiming, isNow)), &event);
    }
    return events;
}

AttackEvents AttackEventsExtension::getAttackEvents(const Table& acc, AttackType type, const std::string& attackId,
                                                    int attribute) {
    AttackEvents events;
    for (const std::string& motion : AttackDefine::getAttackTypeMotionIdList(type))
        events.eventList[motion] = getMotionEvents(acc, attackId, motion, attribute);
    return events;
}

static AttackEvent read(const AttackEventsExtension::Table& acc, const std::string& row) {
    AttackEvent event;
    event.motionId = acc.getMotionId(row);
    event.timing = acc.getEventTiming(row);
    // The number isn't checked; one outside the enum matches no case in
    // AttackBase::execAttackEvent() and has no effect there.
    event.eventType = AttackEventType(int(acc.getEventType(row)));
    event.varFilter = acc.getVarIds(row).toArray();
    event.justAttack = acc.getJustAttack(row);
    event.effectId = acc.getEffectId(row);
    event.seIds = acc.getSeIds(row).toArray();
    event.skillPointRatio = acc.getSkillPointRatio(row);
    event.attach = acc.getAttach(row) != 0;
    event.node = acc.getNode(row);
    event.offset = Util::arrayToVector3(acc.getOffset(row).toArray());
    event.rotation = Util::arrayToVector3(acc.getRotation(row).toArray());
    event.scale = Util::arrayToVector3(acc.getScale(row).toArray());
    event.poolSize = int(acc.getPoolSize(row));
    event.value = acc.getValue(row);
    event.repeatTiming = acc.getRepeatTiming(row).toArray();
    return event;
}

AttackEvents::List AttackEventsExtension::getMotionEvents(const Table& acc, const std::string& attackId,
                                                          const std::string& motionId, int attribute) {
    AttackEvents::List events;
    for (int i = 1; i <= MostEvents; ++i) {
        const std::string row = attackId + "_" + motionId + "_" + std::to_string(i);
        // Rows are numbered from 1 without gaps, as the first missing number ends the list: with
        // rows 1, 2 and 4, the fourth is never read.
        if (!acc.containsKey(row)) break;
        events.push_back(read(acc, row));
        // Has to follow the read, because it overwrites effectId and seIds in the event just
        // stored.
        overrideAttackEventEffectSet(acc.getOverrideEffectSet(row), attribute, events.back());
    }
    return events;
}

void AttackEventsExtension::overrideAttackEventEffectSet(const std::string& atkEffectSetId, int attribute,
                                                         AttackEvent& param) {
    if (atkEffectSetId.empty() || attribute == 0) return;
    const auto sets = Singleton<AttackeventeffectsetTableAccessor>::Instance();
    // The set id is itself a format string that takes the attribute, padded to five digits: 1002
    // goes in as 01002.
    const std::string row = base::format(atkEffectSetId, base::format("{0:00000}", attribute));
    if (!sets->containsKey(row)) return;
    // Effect and sounds are replaced separately, so a row that fills only one of them leaves the
    // other as the event had it.
    if (const std::string effect = sets->getEffectId(row); !effect.empty()) param.effectId = effect;
    if (const auto sounds = sets->getSeIds(row).toArray(); !sounds.empty()) param.seIds = sounds;
}
