#pragma once
#include "base/Hash.h"
#include "engine/Math.h"
#include <optional>
#include <string>
#include <vector>

// What the table says of a special attack with further forms: which one follows, when, and how she comes out of it.
struct SpExtensionParams {
    static std::optional<SpExtensionParams> loadExtenstionParams(const std::string& skillId); // none without a row

    engine::Colour ShineColor{0, 0, 0, 0};
    std::vector<std::string> ExtraSpIds; // the further forms
    uint8_t DeriveType = 0;
    float DeriveTimeOut = 0;
    uint8_t DefaultDeriveId = 0;
    std::vector<std::string> TriggerSetIds; // each leads to the form of the same place in DeriveIdx
    std::vector<uint8_t> DeriveIdx;
    uint8_t UseHitCheck = 0;
    std::string HitCheckNodeName;
    float HitCheckRadius = 0;
    float EnableFinishSpTiming = 0, DisableFinishSpTiming = 0;
    float ReleaseSpModeFreeze = 1, ReleaseSpModeInvincible = 1;
    float TransAmInterval = 0.3f, TransAmKeep = 0.25f;
    std::vector<std::string> EffectIds, EffectNodes;
};

// The conditions of one such step.
struct SpDeriveTriggerParams {
    static SpDeriveTriggerParams loadDeriveTriggerParams(const std::string& triggerSetId);

    std::vector<base::Hash> TriggerIds; // none without a row
};
