#pragma once
#include "battle/shots/AttackDefine.h"
#include <map>

namespace MsgPackTable {
class AttackeventTableAccessorBase;
}

// What happens at one moment of a melee motion. Moments go from 0 to 1.
struct AttackEvent {
    bool checkVariationFilter(uint8_t varId) const; // an empty filter lets all through

    std::string motionId;
    float timing = 0;
    AttackEventType eventType{};
    std::vector<uint8_t> varFilter;
    int8_t justAttack = 0; // 1: only in a just attack; 2: only in others
    std::string effectId;  // or a bullet, or a skill
    std::vector<std::string> seIds;
    float skillPointRatio = 0;
    bool attach = false; // it follows its node
    std::string node;
    engine::Vector3 offset;   // of a move: where to
    engine::Vector3 rotation; // of a move: seconds and speed; of shotguns: how far they scatter
    engine::Vector3 scale = engine::Vector3::one();
    int poolSize = 2;
    float value = 0; // a direction, a speed or a force
    std::vector<float> repeatTiming;
};

// The events of a melee attack, by motion.
struct AttackEvents {
    using AttackEvent = ::AttackEvent;
    using List = std::vector<AttackEvent>;
    // From `prevTime` to just before `currentTime`. One that repeats can come several times.
    std::vector<const AttackEvent*> getEvents(const std::string& motionId, float currentTime, float prevTime,
                                              uint8_t varId) const;

    std::map<std::string, List> eventList;
};

struct AttackEventsExtension {
    using Table = MsgPackTable::AttackeventTableAccessorBase;
    static constexpr int MostEvents = 32; // of a motion
    static AttackEvents getAttackEvents(const Table& acc, AttackType type, const std::string& attackId, int attribute);
    static AttackEvents::List getMotionEvents(const Table& acc, const std::string& attackId,
                                              const std::string& motionId, int attribute);
    // Effect and sounds as the attribute has them.
    static void overrideAttackEventEffectSet(const std::string& atkEffectSetId, int attribute, AttackEvent& param);
};
