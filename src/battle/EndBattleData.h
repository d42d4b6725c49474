#pragma once
#include "net/webapi/records/Frontier.h"
#include "net/webapi/records/Stage.h"
#include "user/Actress.h"
#include "user/ArmaList.h"
#include "user/Chara.h"

// What the server says to the end of a stage. Making it also brings the player's state up to date.
class EndBattleData {
public:
    template <class X>
    using Records = WebApi::Records<X>;
    using Single = WebApi::Decoder::CommonSingleEndStageOutputDetailType;
    using Multi = WebApi::Decoder::Api::Multiquest::EndStage::ResultType;
    using Frontier = WebApi::Decoder::Api::Frontier::EndStage::ResultType;

    explicit EndBattleData(const Single& detail); // also of the tutorial
    explicit EndBattleData(const Multi& result);
    explicit EndBattleData(const Frontier& result);

    // The player on one side of the battle.
    struct Propaty {
        WebApi::Decoder::CommonProfileType profileData;
        WebApi::Decoder::CommonResourceType resourceData;
        WebApi::Decoder::CommonMaxResourceType maxResourceData;
        base::OrderedMap<base::Hash, std::shared_ptr<UserData::Actress>> actressList;
        base::OrderedMap<base::Hash, std::shared_ptr<UserData::Chara>> characterList;
    };
    struct Drop {
        static constexpr int TYPE_NONE = 0, TYPE_BRONZE = 1, TYPE_SILVER = 2, TYPE_GOLD = 3;

        std::string id; // of the catalog
        int amount = 0, type = TYPE_NONE;
        float sortPriority = 0;
        base::Hash advantageCharaId; // whose advantage brought it; 0: nobody's
        int perfectBonusCount = 0;   // of a bonus for so many perfect stages

        int CompareTo(const Drop& other) const; // no strict order: sort with `sortDrops`
    };
    static void sortDrops(std::vector<Drop>& drops);
    struct Inventory {
        UserData::EquipList equipmentList;
        UserData::WepList weaponList;
    };
    struct Mission {
        Records<WebApi::Decoder::CommonStageMissionType> missions;
        std::vector<WebApi::Decoder::CommonRewardType> rewards; // of all of them
        Records<WebApi::Decoder::CommonQuestSectionType> quest;
    };

    int userExp = 0, userMultiExp = 0, unitExp = 0, gold = 0, energy = 0, convertedEnergy = 0, actressPoint = 0;
    Propaty before, after;
    std::vector<Drop> dropList;
    Inventory inventory;
    // Lists that this kind of battle hasn't test false.
    Records<WebApi::Decoder::CommonRewardType> clearRewardList;
    std::optional<Mission> stgMisReward;
    Records<WebApi::Decoder::CommonRewardType> compMisRewardList;
    Records<WebApi::Decoder::CommonRewardIdType> actressPointRewardIds;
    base::Hash newChapterId; // that the victory has opened; 0: none
    bool isContribute = false;
    WebApi::Decoder::CommonUserLevelFluctuationType userLvFluctuate;
    Frontier apiResultFro;

private:
    template <class Detail>
    void take(const Detail& detail);
};
