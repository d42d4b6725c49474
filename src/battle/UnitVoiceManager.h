#pragma once
#include "base/Hash.h"
#include "engine/Ref.h"
#include <deque>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <vector>

class UnitBase;

// What the characters say in a battle. Only the player's current one speaks, one line at a time, and a more important
// one cuts in.
class UnitVoiceManager {
public:
    static constexpr float HP_PERCENT = 0.1f, DAMAGE_M = 0.25f, DAMAGE_L = 0.6f, DELAY_VOICE_TIME = 2;

    enum class SituationType : int {
        None = 0,
        StageStart = 10,
        MaxSPPoint = 20,
        ArmSkill = 30,
        LegSkill = 40,
        SPSkillCommon = 50,
        SPSkillRare = 60,
        OtherUseBuff = 70,
        UnitChangeIn = 80,
        UnitChangeOut = 90,
        Dead = 100,
        ShortAttackS = 110,
        ShortAttackL = 120,
        LongAttackS = 130,
        LongAttackL = 140,
        DamageS = 150,
        DamageM = 160,
        DamageL = 170,
        HPLess = 180,
        GameOver = 190,
        Continue = 200,
        AreaClear = 210,
        StageClear = 220,
        SupporterUnitIn = 230,
        StepMove = 240,
    };

    static UnitVoiceManager* Instance() { return instance_g.get(); } // null outside of battles
    static void initialize();
    static void release() { instance_g.reset(); }
    void setupActressVoice(base::Hash voiceId,
                           std::function<void()> loadCompleatCallback); // once for each unit, in turn
    void preSetup();
    void update(float deltatime);

    bool IsEnableVoice() const { return isEnableVoice_; }
    void IsEnableVoice(bool value) { isEnableVoice_ = value; }

    // Each gives the voice's handle, or -1.
    int playVoiceUnit(const UnitBase* unit, SituationType situationType);
    int playVoice(base::Hash actressId, SituationType situationType, int index);
    int playVoiceDirectUnit(const UnitBase* unit, const std::string& voiceId);
    int playVoiceDirect(const std::string& voiceId, base::Hash actressId, int index);
    void playVoiceSPSkillEvent(const UnitBase* unit, const std::string& voiceIdPattern);

    // --- what happens. Silent for all units but the current one; without a unit that one is meant.

    void stageStart() { playVoiceCurrentUnit(SituationType::StageStart); }
    void areaClear() { playVoiceCurrentUnit(SituationType::AreaClear); }
    void stageClear() { playVoiceCurrentUnit(SituationType::StageClear); }
    void gameOver() { playVoiceCurrentUnit(SituationType::GameOver); }
    void gameContinue() { playVoiceCurrentUnit(SituationType::Continue); }
    void specialSkillChargeMax(const UnitBase* unit) { playVoiceCurrentUnit(SituationType::MaxSPPoint, unit); }
    void useActiveSkill(int buttonType, const UnitBase* unit);
    void receiveSkillBuff(const UnitBase* unit, int infoType); // UnitSkillCtrl::SkillInfoTypes
    void unitChangeIn();
    void unitChangeOut(bool isDead);
    void shortAttack(const UnitBase* unit, int atkType, int commandType, int commandId);
    void longAttack(const UnitBase* unit, int commandType);
    void receiveDamage(float damage, const UnitBase* unit);
    void receiceBadStatus(const UnitBase* unit) { playVoiceCurrentUnit(SituationType::DamageL, unit); }
    void HPLessPercent(const UnitBase* unit); // each frame
    void supporterUnitIn(const UnitBase* unit) { playVoiceUnit(unit, SituationType::SupporterUnitIn); }
    void stepMove(const UnitBase* unit, int direction); // to the left 0, to the right 1
    void resetDelayData();

private:
    struct Situation { // a row of the table
        int priority = 0;
        float playRatio = 0;
        std::vector<std::string> voiceIds; // with a place for the actress's word
    };
    struct Actress {
        std::string cueSheet;
        std::string word; // that her voices have in their names; "": she has none
    };
    struct Unit {
        bool isHPLessPlayed = false;
        int voiceHandle = -1;
        int priority = std::numeric_limits<int>::min(); // of what she says
    };
    void playVoiceCurrentUnit(SituationType type, const UnitBase* execUnit = nullptr);
    Unit* unitOf(int index);

    static inline std::unique_ptr<UnitVoiceManager> instance_g;
    bool isEnableVoice_ = true;
    std::map<SituationType, Situation> situations_;
    std::map<base::Hash, Actress> actresses_;
    std::deque<Unit> units_;  // by their place in the list
    Unit* current_ = nullptr; // who spoke last
    float delayTime_ = 0;
    engine::Ref<const UnitBase> delayUnit_;
    SituationType delaySituType_ = SituationType::None;
};
