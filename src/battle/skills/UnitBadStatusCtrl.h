#pragma once
#include "base/OrderedMap.h"
#include "battle/skills/BadStatusParam.h"
#include "core/ComponentEx.h"
#include <unordered_map>

class ActionRestrict;
class AdditionalTime;
class ApplySkill;
class BadStatusBase;
class BlowOut;
class BulletBase;
class SlipDamage;
class UnitBase;
class UnitBattleParam;
struct AdditionalInfo;
namespace BattleUI {
class UIStatusIconCtrl;
}
namespace Common::Network {
struct EnemyBadStatusPacket;
struct PlayerBadStatusPacket;
}

// What ails a unit. Hits fill a value for each ailment, which ebbs away; at its threshold the ailment breaks out, and
// the next time it takes more. A status id names the ailment, category × 10000 + type its kind.
class UnitBadStatusCtrl : public ComponentEx {
public:
    using BadStatusBase = ::BadStatusBase;
    using BadStatusParam = ::BadStatusParam;
    using ExParam = BadStatusExParam;
    using ActionRestrict = ::ActionRestrict;
    using BlowOut = ::BlowOut;
    using SlipDamage = ::SlipDamage;
    using ApplySkill = ::ApplySkill;
    using AdditionalTime = ::AdditionalTime;
    using IconCtrl = BattleUI::UIStatusIconCtrl;
    using WreakList = base::OrderedMap<std::string, float>; // by status id
    static constexpr int INVALID_CATEGORY_TYPE = -1;

    UnitBadStatusCtrl();
    ~UnitBadStatusCtrl() override;

    // --- hits

    void onDamage(BulletBase* bullet, const AdditionalInfo& additionalInfo);
    void addWreakValue(const std::string& statusId, float value);
    float getWreakValue(const std::string& statusId) const;
    static WreakList createWreakList(const std::string& wreakId, float valueRatio);
    static void addSkillWreakValue(WreakList& list, const WreakList& skillList, float damageRatio);

    // --- ailments break out

    bool activateBadStatus(const std::string& statusId, bool isSyncExecute); // true: its value is used up
    void forceActivateBadStatus(const std::string& statusId, const ExParam& exParam);
    float getActivateThreshold(const std::string& statusId) const;
    void resetActivateThreshold() { activateThresholdList_.clear(); }
    void receiveBadStatus(const Common::Network::PlayerBadStatusPacket& packet);
    void receiveEnemyBadStatus(const Common::Network::EnemyBadStatusPacket& packet);

    // --- and pass

    void reset();
    void resetBadStatus(const std::string& statusId);
    void resetActiveBadStatus(const std::string& statusId);
    void resetActiveBadStatus(int category, int type);
    void resetWreakValue(const std::string& statusId);
    void resetWreakValue(int category, int type);

    bool isActiveActionRestrict() const;
    bool isActiveActionRestrictDetailed() const; // also where it will break out with the next update
    bool isActiveSlipDamage() const { return isActiveCategory(1); }
    bool isActiveBadStatus() const { return !activeBadStatusList_.empty(); }
    bool isActiveBadStatus(const std::string& statusId) const { return getActiveBadStatus(statusId); }
    BadStatusBase* getActiveBadStatus(const std::string& statusId) const; // null: none
    float getActiveBadStatusTime(const std::string& statusId) const;
    float getSkillResistValue(int categoryType) const; // from buffs
    bool BadStatusSkillReset() const { return badstatusSkillReset_; }

    // --- seen

    void setIconCtrl(IconCtrl* iconCtrl);
    void onCurrentUnitReserve();
    void onReserveUnitEnter();

    // --- the tables

    static std::shared_ptr<const BadStatusParam> getBadStatusParam(const std::string& statusId); // null without a row
    static std::string convertStatusIDToBadstatusId(const std::string& statusId) { return "bst_" + statusId; }
    static int combineBadstatusCategoryType(int category, int type);
    static std::pair<int, int> divideBadstatusCategoryType(int categoryType); // -1, -1 for one below 0
    static int getCategoryTypeValueFromStatusId(const std::string& statusId);
    using Resists = std::vector<std::pair<int, float>>; // by kind
    static const Resists& getResistKeyValueList(const std::string& resistId);
    static std::unordered_map<int, float> getResistList(const std::string& resistId);
    static void clearCache();

    void update();
    bool EnableUpdate = true;

    void loaded() override;
    void started() override;
    void eachUpdate() override;
    void destroyed() override;

private:
    void calcWreakValue(const WreakList& list, const UnitBattleParam* resisting, BulletBase& bullet);
    engine::Vector3 blowDirection(const BulletBase& bullet) const;
    bool activateLockedValue(const std::string& statusId) const;
    void updateActivate();
    void updateBadStatus();
    bool setupBadStatus(const BadStatusParam& param, const ExParam& exParam);
    bool addTimeActivateBadstatus(int category, int type, float time);
    void addActivateThreshold(const std::string& statusId);
    void requestBadStatus(const BadStatusParam& param, const ExParam& exParam);
    void takeOnBattleLog(const BadStatusParam& param);
    bool isActiveCategory(int category) const;
    void end(const std::string& statusId);
    std::vector<std::string> idsOf(const auto& list, int category, int type) const;

    engine::Ref<UnitBase> parentUnit_;
    WreakList wreakValueList_;
    base::OrderedMap<std::string, std::shared_ptr<BadStatusBase>> activeBadStatusList_;
    std::unordered_map<std::string, float> activateThresholdList_; // of those that have broken out before
    float defaultActivateThreshold_ = 100;
    bool badstatusSkillReset_ = false; // a stun also ends skills
    ExParam blow_;                     // of the last hit that throws
    IconCtrl* statusIconCtrl_ = nullptr;
    std::vector<std::string> due_, ebbing_; // of one update
};
