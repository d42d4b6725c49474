/*
 * Keeps what one ailment on a unit shares with its derived kinds: category, type, priority, time
 * left, and the icon, sound and loop effect that go with it. Derived classes override setup,
 * update, reset and remove, and work on the protected fields and helpers. Whether the ailment
 * still lasts is asked through isActive, which a kind with its own course, such as BlowOut,
 * answers from its state instead of the time.
 */
#pragma once
#include "battle/hud/UIStatusIconCtrl.h"
#include "battle/skills/BadStatusParam.h"
#include "engine/Ref.h"

class UnitBase;
namespace Common {
class EffectBody;
}

// One ailment while it lasts. By itself it only shows its icons and its effect.
class BadStatusBase {
public:
    using IconCtrl = BattleUI::UIStatusIconCtrl;

    virtual ~BadStatusBase() = default;
    virtual void setup(UnitBase* unit, const BadStatusParam& param, IconCtrl* iconCtrl);
    virtual void update(UnitBase* unit);
    virtual void reset(UnitBase* unit);  // what it does to the unit ends
    virtual void remove(UnitBase* unit); // and it is gone
    virtual bool isActive() const { return time_ > 0; }

    float Time() const { return time_; }
    // Adds to what is left and does not replace it: 3 seconds left and 2 more make 5. Nothing here
    // caps the sum.
    void setAdditionalTime(float time) { time_ += time; }
    int getCategory() const { return category_; }
    bool checkCategoryAndType(int category, int type) const { return category_ == category && type_ == type; }
    bool checkCategory(const BadStatusParam& param) const { return checkCategoryAndType(param.category, param.type); }
    // True only if the newcomer ranks strictly higher: 2 against 3 passes, 3 against 3 does not.
    bool checkPriority(const BadStatusParam& param) const { return priority_ < param.priority; }

    void setIconCtrl(IconCtrl* iconCtrl) { iconCtrl_ = iconCtrl; }
    void activeIcon(UnitBase* unit, bool force);
    void removeIcon();
    void loopEffectActive(bool on, UnitBase* unit);
    void updateLoopEffectVisible(UnitBase* unit);

protected:
    void playSe(UnitBase* unit);
    void stopSe(UnitBase* unit);
    void updateLoopEffectPosition(UnitBase* unit);
    void setLoopEffectScale(engine::Vector3 scale);
    void playOneshotEffect(UnitBase* unit, float offset);
    static float getEnemyCollisionRadius(const UnitBase* unit);
    static void cutActions(UnitBase* unit); // her movement, attacks and charge, and skills where they can be cut

    int category_ = 0, type_ = 0, priority_ = 0;
    float time_ = 0;

private:
    std::string effectId_, seId_;
    std::vector<base::Hash> iconIds_;
    int seHandle_ = 0;
    engine::Ref<Common::EffectBody> loopEffectObj_;
    IconCtrl* iconCtrl_ = nullptr;
    std::vector<std::shared_ptr<IconCtrl::Handle>> iconHandleList_;
};
