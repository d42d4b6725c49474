#pragma once
#include "base/Hash.h"
#include "battle/shots/ShotDefine.h"
#include <vector>

// What happens at one moment of a shot. Read once, and shared by all who can fire it.
struct ShotEvent {
    float getExtraValue(size_t index, float defaultValue) const {
        return index < extra.size() ? extra[index] : defaultValue;
    }
    int getExtraValueInt(size_t index, int defaultValue) const;
    std::string getMotionId(int index) const; // they are gone through again and again. "": none
    float getMotionSpeed(int index) const;
    bool isExecuteJustType(bool isJust) const { return justType == 0 || justType == (isJust ? 1 : 2); }

    std::string id;
    int commandId = 0;
    float timing = 0; // seconds after the command begins
    ShotEventType eventType{};
    uint8_t justType = 0; // 1: only if let go just in time; 2: only if not
    uint8_t varId = 0;    // of the command's variations
    std::string effectId; // a bullet, a funnel, an effect or a skill
    std::vector<base::Hash> seIds;
    std::vector<std::string> motionIds;
    std::vector<float> motionSpeeds;
    bool motionFirst = false; // before each bullet
    float stamina = 0;
    bool attach = false, attachEndLifetimeEffect = false;
    std::vector<std::string> nodes; // that it leaves from, in turn
    float freeze = 0;
    bool forceFreeze = false;
    float actionFreeze = 0;
    ShotType shotType{};
    bool fixForward = false; // straight out of its node
    float interval = 0;      // seconds between two bullets; 0: all at once
    int count = 0;
    ShotAxisType axisType{};
    float angle = 0, angleEnd = 0; // of the spread, and of its outermost layer
    float skillPointRatio = 0;
    engine::Vector3 nodeOffset, bulletOffset;
    float owLimitAngle = 0; // below 0: the one of the request
    engine::Vector3 randomNodeOffset;
    bool attachLookTarget = false;
    ShotBulletAngleType bulletAngleType{};
    std::vector<float> bulletAngleParams;
    float useEnergy = 0, chargeTime = 0;
    bool moveEnd = false;
    float justRange = 0;
    int recoilType = 0;
    float recoilForce = 0;
    float cancelTime = 0; // seconds for which nothing may break the command off
    int poolSize = 0;
    std::vector<float> extra; // by kind of event
    ExShotPart part = ExShotPart::None;
};
