#pragma once
#include "battle/shots/ShotCommandReserve.h"
#include "battle/shots/ShotDefine.h"
#include "battle/shots/ShotReloader.h"
#include "math/Xorshift.h"
#include <functional>
#include <string>

// Fires what a unit can fire.
class ShotCtrl {
public:
    using CompleteEventCallback = std::function<void(bool abort)>;

    void setupEvent(UnitBase*, const std::string&, int, int) {}
    bool hasCommand(UnitBase*, int) const { return false; }
    void setupSkillEvent(UnitBase*, const std::string& /*shotId*/, int /*command*/, int /*commandId*/) {}
    void setShotRangeBuff(int /*command*/, float /*pct*/, float /*add*/) {}
    void resetShotRangeBuff() {}
    int getCommandVariation(ShotCommandCategory) const { return 0; }
    void setCommandVariation(UnitBase*, ShotCommandCategory, int) {}
    void setShotParams(const ShotDefine::ShotParams& params) { shotParams_ = params; }
    void setupCommandsetEvent(UnitBase*, const std::string&) {}
    void setupCommandsetEventEx(UnitBase*, const std::string&, ExShotPart) {}
    void setupSpCommandsetEvent(UnitBase*, const std::string&) {}
    void loadShotWeaponExtension(const std::string&, bool) {}
    void setupShotExtensionParam(UnitBase*, bool) {}
    void enableExShot(ExShotPart, bool) {}
    // Nothing fires yet, and every shot is over at once.
    void execEvents(UnitBase*, int, uint16_t, CompleteEventCallback callback) {
        if (callback) callback(false);
    }
    void execSpEvents(UnitBase*, int, CompleteEventCallback callback) {
        if (callback) callback(false);
    }
    void activateSpAltShot(UnitBase*, bool) {}
    void setMultiLockTarget(const auto&) {}
    void overwriteRootCommandId(int) {}
    void setPermitCommand(int) {}
    void resetPermitCommand() {}
    int getExtendShotCommandCount() const { return 0; }
    float getStandardShotRange(int, bool) const { return 0; }
    float getLookAtLerpScale() const { return 1; }
    bool isEnableCancel() const { return true; }
    bool ExecuteGatling() const { return false; }
    ShotReloader& Reloader() { return reloader_; }
    ShotCommandReserve* getCommandReserve() const { return nullptr; }
    void resetCommandReserve() {}
    PMath::Xorshift& Xorshift() { return xorshift_; }
    static std::string getAttributeEffectId(const std::string& effectId, int) { return effectId; }
    static std::string convertEventBulletToShotCommand(const std::string& id, int& command) {
        const size_t at = id.rfind('_');
        command = at == std::string::npos ? 0 : std::atoi(id.c_str() + at + 1);
        return id.substr(0, at);
    }
    void abortShotEvent(UnitBase*, bool, int, int) {}
    bool isExecuteEvent() const { return false; }
    bool IsExecSpAltShot() const { return false; }
    float calcShotRange(UnitBase*, int) const { return 0; }
    float calcFinishSpRange(UnitBase*) const { return 0; }
    void update() {}

private:
    ShotDefine::ShotParams shotParams_;
    ShotReloader reloader_;
    PMath::Xorshift xorshift_;
};
