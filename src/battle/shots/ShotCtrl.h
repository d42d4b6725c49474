#pragma once
#include "base/OrderedMap.h"
#include "battle/Util.h"
#include "battle/control/UnitLockCtrl.h"
#include "battle/shots/ShotCommandReserve.h"
#include "battle/shots/ShotDefine.h"
#include "battle/shots/ShotEvents.h"
#include "battle/shots/ShotReloader.h"
#include "engine/Routine.h"
#include "math/Xorshift.h"
#include <array>
#include <optional>

class BulletParams;
struct ShotWeaponExtension;
namespace Common {
class EffectBody;
}

// Fires what a shooter can fire: a character, one of an enemy's shots, a funnel. A command is a list of events, each of
// which waits for its own moment on the unit; when all have reported, the command is complete. Make it shared: its
// routines outlive it otherwise.
class ShotCtrl : public std::enable_shared_from_this<ShotCtrl> {
public:
    using CompleteEventCallback = std::function<void(bool abort)>;
    using Event = std::shared_ptr<ShotEvent>;
    static constexpr int EvShotIdMax = 255;

    ShotCtrl();
    ~ShotCtrl();

    // --- given its shots. Whatever they need is asked for here

    void setupCommandsetEvent(UnitBase* parent, const std::string& shotId);                    // a character's weapon
    void setupCommandsetEventEx(UnitBase* parent, const std::string& shotId, ExShotPart part); // of her equipment
    void setupSpCommandsetEvent(UnitBase* parent, const std::string& shotId);                  // in place of it
    void setupSkillEvent(UnitBase* parent, const std::string& shotId, int commandId, int registCommandId); // 0: its own
    void setupEvent(UnitBase* parent, const std::string& shotId, int commandId, int attribute);            // an enemy's
    void setupFunnelCtrlEventList(UnitBase* parent, const std::string& shotId, int attribute);             // anew
    void enableExShot(ExShotPart part, bool enable);
    static std::string getAttributeEffectId(const std::string& effectId, int attribute); // "": there is none
    static base::Hash getAttributeEffectHash(const std::string& effectId, int attribute);
    struct ShotCommand {
        std::string shotId;
        int commandId;
    };
    static std::optional<ShotCommand> convertEventBulletToShotCommand(const std::string& bulletId); // of a shot event

    // --- commands

    void execEvents(UnitBase* parent, ShotCommandType command, uint16_t flag, CompleteEventCallback callback); // counts
    void execEvents(UnitBase* parent, int commandId, uint16_t flag, CompleteEventCallback callback);
    void execSpEvents(UnitBase* parent, int commandId, CompleteEventCallback callback);
    void execEvent(UnitBase* parent, const Event& evt, BulletBase* bullet);
    void completeEvent(UnitBase* parent, const ShotEvent& evt, BulletBase* parentBullet);
    void abortShotEvent(UnitBase* parent, bool all, int prevCommandId, int nextCommandId); // all: also those of bullets
    void clearCompleteEventCallback() { completeEventCallback_ = nullptr; }
    bool hasCommand(const UnitBase* parent, int commandId) const;
    bool isExecuteEvent() const { return completeEventCount_ < eventCount_; }
    bool needShotCompleteCallback(int commandId) const;
    bool isEnableCancel() const { return enableCancelTime_ <= 0; }
    void update();

    int getRootCommandId(int commandId) const; // of an extended command: what it extends
    void overwriteRootCommandId(int commandId);
    void setPermitCommand(int commandId); // from the first one on, all others are refused
    void resetPermitCommand() { permitCommandList_.clear(); }
    bool checkPermitCommandId(int commandId) const;

    void execEventRoutine(UnitBase* parent, const std::string& id, BulletBase* parentBullet, engine::Routine routine);
    static void eventFreeze(UnitBase* parent, const ShotEvent& evt);
    static void setShotMotion(UnitBase* parent, const ShotEvent& evt, int index);
    static void resetMotionSpeed(UnitBase* parent);
    float getLookAtLerpScale() const { return lookAtLerpScale_; }

    // --- shots that bullets release

    void execEvShotEvent(UnitBase* parent, const std::string& bulletId, BulletBase* bullet);
    bool isActiveEvShot(int evShotId); // the bullet waits for it
    void abortEvShotRoutine(int evShotId);

    // --- while a charge is held

    bool ExecuteGatling() const { return executeGatling_; }
    void ExecuteGatling(bool execute) { executeGatling_ = execute; }
    bool FailedExecGatling = false; // it had no target, or she was ready to strike
    void setActiveGatling(const std::string& id) { activeGatlingId_.push_back(id); }
    bool isActiveGatling(const std::string& id) const;
    bool isActiveGatling() const { return !activeGatlingId_.empty(); }
    void completeGatling(UnitBase* parent);
    void resetGatling(UnitBase* parent);
    void setAddBulletParams(int bulletCount, float interval);
    int getAddBulletCount() const { return addBulletCount_; }
    void updateAddBullet(bool trigger);

    // --- other forms of its shots

    int getCommandVariation(int commandId) const;
    int getCommandVariation(ShotCommandCategory category) const;
    void setCommandVariation(UnitBase* parent, ShotCommandCategory category, int variation);
    void activateSpAltShot(UnitBase* parent, bool active);
    bool IsExecSpAltShot() const { return isExecSpAltShot_; }
    void loadShotWeaponExtension(const std::string& shotId, bool isAltShot);
    void setupShotExtensionParam(UnitBase* parent, bool isAltShot);

    float calcShotRange(const UnitBase* parent, int commandId) const; // for which the command is meant
    float calcFinishSpRange(const UnitBase* parent) const;
    float getStandardShotRange(int command, bool isAltShot) const; // of its bullets
    void setShotRangeBuff(int command, float buffPct, float buffAdd);
    void resetShotRangeBuff() { shotRangeBuffs_ = {}; }

    // --- what its events share

    const ShotDefine::ShotParams& getShotParams() const { return shotParams_; }
    void setShotParams(const ShotDefine::ShotParams& params) { shotParams_ = params; }
    void setMultiLockTarget(const UnitLockCtrl::MultiTargets& targets); // for the next command
    const Util::NodeCache::Nodes& getNodeList() const { return nodeCache_.getList(); }
    engine::Transform* getNode(UnitBase* unit, engine::Transform* parent, const std::string& name, bool useDefault) {
        return nodeCache_.getNode(unit, parent, name, useDefault);
    }
    PMath::Xorshift& Xorshift() { return xorshift_; }
    engine::Vector3 RandomVector(engine::Vector3 mask); // up to `mask` to either side
    ShotReloader& Reloader() { return reloader_; }
    ShotCommandReserve* getCommandReserve() { return &commandReserve_; }
    void resetCommandReserve() { commandReserve_.reset(); }
    int getExtendShotCommandCount() const { return extendShotCommandCount_; }
    const ShotEvents& getShotEvents() const { return normalShotEvents_; }
    const ShotEvents& getSkillShotEvents() const { return skillShotEvents_; }
    const ShotEvents& getAltShotEvents() const { return spAltShotEvents_; }

private:
    struct Preload;
    struct Hold { // what lasts of an effect event
        void end();
        std::vector<engine::Ref<Common::EffectBody>> effects;
        std::vector<int> sounds;
    };
    using Routines = base::OrderedMap<std::string, engine::Run>; // by event
    using Ranges = std::array<float, 9>;                         // by standard command
    static constexpr int StandardCommands = 8, MostFunnelCommands = 4;

    const ShotEvents& getShotEvents(const UnitBase* parent, int commandId) const;
    void preload(Preload& preload, const Event& evt, int attribute);
    void preloadBullet(Preload& preload, const Event& evt, int attribute, const BulletParams& params);
    void preloadSet(Preload& preload, const ShotEvents& set, ExShotPart part, bool isAltShot);
    void findCartridgeNodes(UnitBase* parent, const BulletParams& params, const ShotEvent& evt);
    void setupFunnelEvents(UnitBase* parent, int funnelId, int ownerCommandId);
    void setupEvShotEvent(Preload& preload);
    static void addCommands(ShotEvents& set, const std::string& shotId, int first, int count, bool isEmptyKept);
    void setupChargeEvent(UnitBase* parent, const Event& evt, const BulletParams& params);
    void setupChargeEvents(UnitBase* parent, const ShotEvents& events);

    ShotDefine::Trigger makeTrigger(UnitBase* parent, const Event& evt, BulletBase* bullet);
    engine::Routine makeRoutine(const ShotDefine::Trigger& trigger);
    engine::Routine execCommonEvent(ShotDefine::Trigger trigger);
    engine::Routine execConstraintEvent(ShotDefine::Trigger trigger);
    engine::Routine execEffectEvent(ShotDefine::Trigger trigger);
    std::shared_ptr<Hold> playEffects(const ShotDefine::Trigger& trigger);
    void act(UnitBase& parent, const ShotEvent& evt);
    void setConstraintEvent(UnitBase& parent, const ShotEvent& evt);
    void resetConstraintEvent(UnitBase& parent);
    int lookAtKey(const ShotEvent& evt) const;
    void updateLookAtLerpScale();
    void resetLookAtEvent();
    void removeEventRoutine(const std::string& id, const BulletBase* parentBullet);
    void report(bool abort);

    ShotEvents normalShotEvents_, skillShotEvents_, spAltShotEvents_;
    std::map<ExShotPart, std::pair<bool, ShotEvents>> exShotEventsList_; // whether it is enabled
    std::map<std::string, ShotEvents> evShotEvents_;                     // by shot id
    ShotReloader reloader_;
    Util::NodeCache nodeCache_;
    std::array<std::shared_ptr<const ShotWeaponExtension>, 2> shotWeaponExtension_; // of the weapon, and in its place
    UnitLockCtrl::MultiTargets targetList_;

    CompleteEventCallback completeEventCallback_;
    bool isReported_ = false; // each run calls back once
    int eventCount_ = 0, completeEventCount_ = 0;
    float enableCancelTime_ = 0;
    Routines eventRoutines_;
    base::OrderedMap<std::string, std::shared_ptr<Hold>> holds_; // effects and sounds that last, by event
    std::vector<int> permitCommandList_;
    std::map<ShotCommandCategory, int> rootCommandList_, commandVariation_;
    int extendShotCommandCount_ = 0;

    int evShotId_ = 0;
    std::map<int, Routines> evShotCtrlList_;

    bool isConstraintEvent_ = false;
    float lookAtLerpScale_ = 1;
    std::map<std::string, int> registCommandIdEventId_; // under which a skill has its event
    std::map<int, int> containLookAtEvent_;             // events that a command with a look waits for
    std::map<int, float> lookAtLerpScaleList_;

    float chargeTime_ = 0, addInterval_ = 0.125f;
    int addBulletCount_ = 0, maxBulletCount_ = 0;
    bool executeGatling_ = false;
    std::vector<std::string> activeGatlingId_;
    int completeGatlingCount_ = 0;

    bool isExecSpAltShot_ = false;
    Ranges standardShotRanges_{}, shotRangeBuffs_{};
    std::optional<Ranges> altShotRanges_;
    ShotDefine::ShotParams shotParams_;
    ShotCommandReserve commandReserve_;
    PMath::Xorshift xorshift_;
};
