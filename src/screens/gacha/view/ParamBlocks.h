#pragma once
#include "core/ComponentEx.h"

namespace Sub::UI::CountdownTimer {
class Base;
}
namespace UI {
class UIImageEx;
class UITextEx;
}
namespace UserData {
class Chara;
}
namespace engine {
class Sprite;
}

namespace Pages::Frame::GachaTop::SubPages::GachaView::MonitorUI::Normal {

// One value of a character. It turns over to show another one.
class OnePrmBlock : public ComponentEx {
public:
    enum class PrmType { Hp, LAtk, SAtk, Def, Spd, Cost };
    static constexpr int PrmTypes = 6;

    PrmType prmType = PrmType::Hp;
    void init(std::shared_ptr<UserData::Chara> chara, PrmType type); // at once
    void update(float dt);
    void fields(engine::Fields& f) override;

private:
    void refreshView();
    void show(bool isFront, float height);

    engine::Ref<::UI::UITextEx> title_, value_;
    engine::Ref<::UI::UIImageEx> icon_;
    std::vector<engine::Ref<engine::Sprite>> sprites_; // by type; none: it has no icon
    float fadeTLen_ = 1, ttlPosWithIcon_ = 40.4f, ttlPosNoIcon_ = 8.9f;

    std::shared_ptr<UserData::Chara> chara_;
    PrmType lastPrmType_ = PrmType::Hp;
    float timeCnt_ = 0;
    bool iconVis_ = false;
};

// The time of day, as a camera writes it into its picture.
class Clock : public ComponentEx {
public:
    void setActive(bool active);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Sub::UI::CountdownTimer::Base> clock_;
};

}
