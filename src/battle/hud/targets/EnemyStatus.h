#pragma once
#include "core/ComponentEx.h"
#include <memory>

class EnemyBase;
namespace UI {
class UITextEx;
}

namespace BattleUI {

class BarAnimBase;
class UIStatusIconCtrl;

// Who an enemy is and how it fares: name, level, hit points, what ails it and what it resists.
class EnemyStatus : public ComponentEx {
public:
    EnemyStatus();
    ~EnemyStatus() override;

    virtual void set(EnemyBase* enemy); // null: nobody
    virtual void update();              // each frame, by who shows it
    virtual void setHp(float ratio);
    virtual void setResist(EnemyBase* enemy);
    void clear();
    EnemyBase* Enemy() const { return target_; }

    void fields(engine::Fields& f) override;

protected:
    void setName(const std::string& name);
    void setLv(int level);
    void setBuf(EnemyBase* enemy);
    void resetBuf();
    void setResistText();
    void resetResist();

    engine::Ref<engine::Object> nameObj_, resistText_;
    engine::Ref<UI::UITextEx> name_, lv_;
    engine::Ref<BarAnimBase> hpBar_;
    engine::Ref<UIStatusIconCtrl> bufCtrl_, resistCtrl_;
    engine::Ref<EnemyBase> target_;
    struct Icons; // what it resists
    std::unique_ptr<Icons> resistIcons_;
};

}
