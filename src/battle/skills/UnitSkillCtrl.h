/*
 * Declares the owner of all skills of a unit and of what they add up to. Active skills are looked
 * up by button or id to be run, and walked as one list to be updated; passive skills and buffs
 * have lists of their own. When one of them changes, updateSkillDetail_ goes up, and
 * updateSkillDetail gathers the details in force and refills the unit's buff record from them.
 * Skills of other players enter through receiveSyncSkill and are kept among the buffs.
 */
#pragma once
#include "base/OrderedMap.h"
#include "battle/control/StopDisposable.h"
#include "battle/hud/buttons/SkillType.h"
#include "battle/skills/OnSkillTriggerManager.h"
#include "battle/skills/SkillInfoTypes.h"
#include "battle/skills/SkillTrigger.h"
#include "battle/skills/SkillVisualEffector.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include "net/realtime/ObjId.h"
#include <array>
#include <optional>
#include <span>

struct SpExtensionParams;
class UnitSpSkillCtrl;
enum class ShotCommandType : int;
enum class SpType : int;
namespace BattleUI {
class UIStatusIconCtrl;
}
namespace Common::Network {
struct SkillCommandPacket;
}
namespace UnitCtrl::Skill {
class ActiveSkill;
class PassiveSkill;
class SkillBuffParams;
class SkillDetail;
// Declared with their underlying types, so that the class can pass them by value without the full
// definition. The types have to match those of the definitions, or the build fails.
enum class SkillAttachPlace : int;
enum class SkillCheckTiming : uint32_t;
}
namespace UserData {
class Arma;
class Chara;
class Equip;
class Wep;
}

// All skills of a unit: those on her three buttons, her own passive ones, and those that she has for a while. Whenever
// one comes on or goes, her buffs are added up anew from what is in force.
class UnitSkillCtrl : public ComponentEx {
public:
    using SkillType = BattleUI::SkillType;
    using SkillInfoTypes = ::SkillInfoTypes;
    using ActiveSkill = UnitCtrl::Skill::ActiveSkill;
    using PassiveSkill = UnitCtrl::Skill::PassiveSkill;
    using SkillDetail = UnitCtrl::Skill::SkillDetail;
    using ActiveSkillList = std::vector<std::shared_ptr<ActiveSkill>>;
    using PassiveSkillList = std::vector<std::shared_ptr<PassiveSkill>>;
    using AttachPlace = UnitCtrl::Skill::SkillAttachPlace;
    using CheckTiming = UnitCtrl::Skill::SkillCheckTiming;
    enum class ColorType : int { Gold, Blue, Red, Green, White };
    struct PowerColor {
        engine::Colour color;
        int effectType = 0;
    };

    UnitSkillCtrl();
    // Defined in the .cpp, where UnitSpSkillCtrl is complete: unique_ptr needs the whole type to
    // delete it, and this header just declares it.
    ~UnitSkillCtrl() override;

    // --- made

    void setup(); // finds its unit; enemies' skills run from here on
    // Empties the skill lists and the attributes. It doesn't call onDestroy; destroyed does that
    // for active skills before it comes here.
    void initialize();
    void setupSkills(const UserData::Chara& chara, const std::string& specialSkillId, const UserData::Equip* armEquip,
                     const UserData::Equip* legEquip, const UserData::Wep* longWep, const UserData::Wep* shortWep);
    void addBattleRuleSkills(std::span<const base::Hash> detailIds, AttachPlace place); // of the quest

    // --- active skills

    const ActiveSkillList& ActiveSkills() const { return activeSkillValueList_; } // by button; enemies have none
    ActiveSkill* getActiveSkill(SkillType type) const;                            // null: the button is empty
    bool isSkillReady(SkillType type) const;
    // Attributes 2 and 3 read as 2003; as long as the second is below 1000, / 1000 and % 1000 give
    // both back.
    int getActiveSkillAttribute(SkillType type) const; // first × 1000 + second; 0 for an empty button
    bool isExclusiveActiveSkill() const;
    bool isFreezingActiveSkills() const;
    // False if the button is empty or the skill itself declines.
    bool executeUnitMain(int button);
    bool executeSpUnitMain(const std::string& specialSkillId);
    void executeActiveSkill(SkillType type, uint32_t seed);
    void setExecRuntimeRandomSeed(SkillType type, uint32_t seed);
    void addSkillPoint(float points); // to each
    void addSkillPointRatio(float ratio, bool isCurrent);
    void onDamageAddSkillPoint(float base, float bulletRatio, float enemyRatio, float otherRatio,
                               float stepCancelRatio);

    // --- passive skills and buffs

    const PassiveSkillList& PassiveSkills() const { return passiveSkillList_; }
    const PassiveSkillList& BuffSkills() const { return unitBuffList_; }
    void activatePassiveSkillAttackTiming();
    void activatePassiveSkillDefenseTiming();
    void activatePassiveSkillActiveSkillTiming();
    void activatePassiveskillOneTimeCheck(); // as the battle begins
    // An infoType of 0 attaches the buff as UnitAction, any other as StageBuff with its bits
    // merged into ProcessType. isTimingNonCheck asks with NonCheck in place of Always. Nothing is
    // kept if the buff doesn't come on at once.
    void addBuff(base::Hash passiveSkillId, float effectTime, bool isTimingNonCheck, uint8_t infoType);
    uint32_t addSystemSkill(const std::string& passiveSkillId, float effectTime, bool isValidIconVisible); // 0: refused
    // Takes the number from addSystemSkill. 0, and a number whose skill has already left the list,
    // do nothing.
    void takeSystemSkill(uint32_t uniqueNumber);
    bool isActivateDetail(const SkillDetail* detail) const;
    int DetailListCount() const { return int(skillDetailList_.size()); }
    // Several requests before the next updateSkillDetail end in a single rebuild.
    void requestUpdateSkillDetail() { updateSkillDetail_ = true; }
    void updateSkillDetail(); // adds the buffs up anew if something has changed

    // --- other players

    void sendPassiveSkill(const Common::Network::SkillCommandPacket& packet);
    void receiveSyncSkill(const std::string& skillParam, uint8_t processType, uint8_t effectTarget, float effectTime);
    bool isValidTargetSelf(uint8_t targetFlags, uint8_t processType) const;
    bool isValidTargetResurve(uint8_t targetFlags) const;
    bool isValidTargetSupporter(uint8_t targetFlags) const;
    // Made on the first call and the same four from then on.
    static const std::array<ObjId, 4>& emptySyncObjIdTargets(); // name no unit

    // --- the special attack

    UnitSpSkillCtrl* getSpSkillCtrl() const { return spSkillCtrl_.get(); }
    const std::string& SpSkillId() const { return spSkillId_; }
    int setupSpSkill(UnitBase* unit, const std::string& id, SpType type);
    void activeSpSkill(const std::string& id);
    void abortSpSkill(bool force);
    void activeSkillTriggerCallback(ActiveSkill& skill, bool isBegin, bool isAbort);
    void executeBranchSpSkill(int index, bool skillCancel);
    void enableSpAltShotFinish();
    void disableSpAltShotFinish();
    bool isEnableSpAltShotFinish() const;
    void executeSpAltShotFinish();
    int getSpAltShotFinishCommand(ShotCommandType commandType) const; // -1: there is none
    bool IsExecSpSkill() const { return isExecSpSkill_; }
    // While this is set, updateGuards holds back super armour and invincibility from buffs.
    void IsExecSpSkill(bool isExec) { isExecSpSkill_ = isExec; }
    bool IsExecSpSkillFast() const; // from the press on
    bool IsSpSoftAbort = false;     // ends with its next shot event
    bool IsShortSpSkill = false, IsSpComboSkill = false;
    float ReleaseSpModeFreezeTime = 1, ReleaseSpModeInvincibleTime = 1;
    engine::Colour SpTransAmColor = engine::Colour::white();
    float SpTransAmInterval = 0.3f, SpTransAmKeep = 0.25f;

    static engine::Colour getFlashColor(ColorType type);
    static PowerColor getColorParams(int type);
    void spModelFlashOn(engine::Colour colour);
    void spModelFlashOff();
    void bodyModelFlashOn(engine::Colour colour);
    void bodyModelFlashOff();
    void transAmEffectOn(engine::Colour colour);
    void transAmEffectOnParam();
    void transAmEffectOff();

    // --- what happens to the unit

    void breakEffect();
    void breakActiveSkillEffect();
    void onDeadPlayer();
    void onRetryReset();
    void onContinueReset();
    void onCurrentPlayerExit();
    void onReservePlayerEnter();

    // --- the display

    void applySkillButton();
    void setIconCtrl(BattleUI::UIStatusIconCtrl* iconCtrl);
    void setEnableActiveDetailIcon(bool isVisible);
    // Requests, taken back as they are served. update serves them for the current player alone, so
    // on another unit they wait.
    bool IsRefreshSkillButton = false, IsRefreshSkillCoolTime = false; // with the unit's next turn on the field

    UnitCtrl::Skill::OnSkillTriggerManager& OnSkillTrigger() { return onSkillTriggerManager_; }
    UnitCtrl::Skill::SkillVisualEffector& VisualEffector() { return visualEffector_; }
    bool IsOwnerEnemy() const { return isOwnerEnemy_; }
    bool exArmShot() const;
    bool exLegShot() const;
    bool exArmAttack() const;
    std::optional<UnitCtrl::Skill::SkillTrigger::WeaponCategory> LongWeaponCategory, ShortWeaponCategory;
    // Off until set from outside, or by setup for an enemy. Without it skills neither run nor are
    // asked at attack, defence and active skills, while effects and guards are still kept up.
    bool EnableUpdate = false;

    // eachUpdate calls this unless updates are driven by hand, in which case the driver has to.
    void update();

    void loaded() override;
    void eachUpdate() override;
    void destroyed() override;

private:
    void setupCharaSkill(const UserData::Chara& chara, const std::string& specialSkillId);
    void setupExtension(const SpExtensionParams& extension);
    void setupPartsSkill(SkillType button, const UserData::Equip* equip, AttachPlace place);
    void setupMemocaSkill(const std::array<const UserData::Arma*, 4>& armaments);
    void addPassiveSkills(std::span<const base::Hash> ids, AttachPlace place);
    void presetTriggers();

    // Also null while the unit has no battle record, so callers have to test it. It sets the
    // record up on the way, which is why they ask anew instead of holding on to the pointer.
    UnitCtrl::Skill::SkillBuffParams* buffParams() const; // null without a unit
    void updateGuards();
    void updateUnitSkills();
    void updatePassiveSkills(const PassiveSkillList& skills);
    void refreshSkillButton();
    void refreshActiveCoolTime();
    void rebuildNow();
    void activateAt(CheckTiming timing, uint8_t unusual);
    void checkPassiveSkills(const PassiveSkillList& skills, CheckTiming timing, uint8_t unusual);
    void resetActiveDetailList();
    void tagFilterActiveDetailList();
    void resetOutsideBuffs();
    void execWrapAddingHitpoint();
    // Null if the skill isn't active; otherwise the same skill, now held in unitBuffList_.
    std::shared_ptr<PassiveSkill> keepIfActive(std::shared_ptr<PassiveSkill> skill);

    engine::Ref<UnitBase> parentUnit_;
    bool isOwnerEnemy_ = false;
    // Presses look here, whereas updates, points and sums walk activeSkillValueList_. A skill has
    // to be in both to work in full.
    base::OrderedMap<int, std::shared_ptr<ActiveSkill>> activeSkillList_;           // by button
    base::OrderedMap<std::string, std::shared_ptr<ActiveSkill>> activeSpSkillList_; // all forms of the special attack
    ActiveSkillList activeSkillValueList_;
    // Her own passive skills stay listed while they are inactive and can come on again. Buffs are
    // dropped at the first rebuild after they end.
    PassiveSkillList passiveSkillList_, unitBuffList_;
    // One place for each button, indexed by SkillType.
    std::array<int, 3> activeSkillAttribute_{};
    std::string spSkillId_;
    // Raised by whatever changes a skill, lowered by updateSkillDetail as it begins.
    bool updateSkillDetail_ = false;
    std::vector<std::shared_ptr<SkillDetail>> skillDetailList_; // in force. Each keeps its skill
    UnitCtrl::Skill::OnSkillTriggerManager onSkillTriggerManager_;
    UnitCtrl::Skill::SkillVisualEffector visualEffector_;
    std::unique_ptr<UnitSpSkillCtrl> spSkillCtrl_;
    bool isExecSpSkill_ = false;
    // Compared with the wanted state in updateGuards, so that the unit hears of changes and not of
    // each frame.
    bool superArmor_ = false, isInvincible_ = false; // as the unit was told last
    // Not owned here; setIconCtrl replaces it for the skills that exist and for those to come.
    BattleUI::UIStatusIconCtrl* iconCtrl_ = nullptr;
    engine::Serial spModelShining_, bodyModelShining_;
    StopHandle spModelShiningStop_ = std::make_shared<StopDisposable>();
    StopHandle bodyModelShiningStop_ = std::make_shared<StopDisposable>();
};
