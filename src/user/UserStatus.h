#pragma once
#include "core/Singleton.h"
#include "user/Actress.h"
#include "user/AnalyzeSlots.h"
#include "user/ArbeitData.h"
#include "user/ArmaList.h"
#include "user/Consume.h"
#include "user/EventAnnouceInfo.h"
#include "user/ExpItems.h"
#include "user/Festa.h"
#include "user/Items.h"
#include "user/NewMarkData.h"
#include "user/Party.h"
#include "user/Resource.h"
#include "user/Title.h"
#include "user/TutorialData.h"
#include "user/User.h"

class BattleResult;
class BattleStartSetting;

namespace WebApi::Decoder {
class CommonCapacitiesType;
class CommonEventAnnounceType;
class CommonInventoryType;
class CommonUnitV2Type;
}

// What the signed-in player owns and has done, as the server told it last. A new one after every restart, filled when
// the game scene begins and kept up to date with the answers that follow.
//
// Records are replaced when an answer names them: keep a shared_ptr only as long as an old one will do.
class UserStatus {
public:
    static Singleton<UserStatus>::Pointer Instance() { return Singleton<UserStatus>::Instance(); }
    UserStatus();
    ~UserStatus();

    // The whole state, from the result of "api/v2/user/get_property". What the answer doesn't hold stays as it is. It
    // throws at the first record that can't be read; what came before is in place by then.
    template <class Property>
    void updateUserParams(const Property& property);

    // What a call has changed. Each record may be missing.
    void updateUserParams(const WebApi::Decoder::CommonInventoryType& inventory,
                          const WebApi::Decoder::CommonResourceType& resource,
                          const WebApi::Decoder::CommonMaxResourceType& maxResource);

    // The end of a battle: also levels and capacities.
    void updateUserParams(const WebApi::Decoder::CommonProfileType& profile,
                          const WebApi::Decoder::CommonResourceType& resource,
                          const WebApi::Decoder::CommonMaxResourceType& maxResource,
                          const WebApi::Decoder::CommonCapacitiesType& capacities,
                          const WebApi::Records<WebApi::Decoder::CommonUnitV2Type>& units,
                          const WebApi::Records<WebApi::Decoder::CommonActressType>& actresses,
                          const WebApi::Decoder::CommonInventoryType& inventory);

    int64_t getResourceCount(base::Hash catalogId); // -1 for what can't be counted

    void setEventAnnouce(const WebApi::Records<WebApi::Decoder::CommonEventAnnounceType>& infoes);
    const UserData::EventAnnouceInfo* findeEventAnnounce(UserData::EventAnnouceInfo::Target target) const; // the last
    void removeEventAnnounce(UserData::EventAnnouceInfo::Target target);

    int64_t MaxTotalArmamentAmount() const { return maxTotalArmamentAmount_; } // weapons and equipment together
    int64_t MaxTotalArmamentLimit() const { return maxTotalArmamentLimit_; }   // how far that can be extended
    int64_t MaxTotalCubeAmount() const { return maxTotalCubeAmount_; }
    void setMaxTotalArmorAmount(int64_t amount) { maxTotalArmamentAmount_ = amount; }
    bool IsBingoOpen() const { return isBingoOpen_; }
    void setBingoOpen(bool isOpen) { isBingoOpen_ = isOpen; }

    UserData::User userData;
    UserData::Resource resource;
    base::OrderedMap<base::Hash, std::shared_ptr<UserData::Actress>> actressList;
    base::OrderedMap<base::Hash, std::shared_ptr<UserData::Chara>> characterList;
    UserData::EquipList equipmentList;
    UserData::WepList weaponList;
    std::vector<base::Hash> accessoryList; // as they came, also twice
    std::vector<base::Hash> costumeList;
    UserData::PlayerParty partySetting;
    UserData::Items itemList;
    UserData::Memocas memocaList;
    UserData::ExResource exResourceList;
    std::vector<UserData::Title> titleList;
    std::vector<UserData::Consume> consumeList;
    UserData::ExpItems expItemList;
    UserData::NewMarkData newMarkData;
    UserData::TutorialData tutorialData;
    UserData::AnalyzeSlots analyzeSlots;
    std::vector<UserData::EventAnnouceInfo> eventAnnounce;
    UserData::FestaResources festaResources;
    UserData::ArbeitData arbeitData;
    UserData::Festa festa;
    std::shared_ptr<BattleStartSetting> battleSetting; // of the battle that is being started
    std::shared_ptr<BattleResult> btlResult;

private:
    void setCapacities(const WebApi::Decoder::CommonCapacitiesType& capacities);
    void setParties(const base::Value& parties);
    void updateActresses(const WebApi::Records<WebApi::Decoder::CommonActressType>& actresses);
    void recordGachaPoints(const WebApi::Decoder::CommonInventoryType& inventory);

    int64_t maxTotalArmamentAmount_ = 0, maxTotalArmamentLimit_ = 0, maxTotalCubeAmount_ = 0;
    bool isBingoOpen_ = false;
};
