/*
 * Keeps the units that a stage prescribes, turned from the server's records into party slots;
 * empty slots mean that the player brings her own party.
 */
#pragma once
#include "net/webapi/records/CommonUnit.h"
#include "user/Party.h"

namespace Pages::Frame::QuestTop::SubPages::StoryBriefing {

// The party that a stage prescribes. Most don't.
class PresetData {
public:
    using Preset = WebApi::Records<WebApi::Decoder::CommonPresetUnitType>;
    PresetData() = default;
    explicit PresetData(const Preset& units);
    bool IsEnabled() const { return !units_.empty(); }
    const UserData::Party::Slots& Units() const { return units_; }

private:
    UserData::Party::Slots units_;
};

}
