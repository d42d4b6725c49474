#pragma once
#include "user/Party.h"
#include "user/UserStatus.h"

// The player's parties for battles of her own, and the one that she saw last.
namespace Pages::Frame::QuestTop::SubPages::StoryBriefing::Parties {

inline int showingNormalPartyIdx = 0;

inline int count() { return UserStatus::Instance()->partySetting.getPartyCount(UserData::PlayerParty::Mode::Normal); }
inline std::shared_ptr<UserData::Party> get(int index) {
    return UserStatus::Instance()->partySetting.getParty(UserData::PlayerParty::Mode::Normal, index);
}

}
