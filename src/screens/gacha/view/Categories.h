/*
 * Declares the views that change the character on the stage by a timer: Season builds on Acs, and
 * both Acs and Normal on Featuring. Featuring holds the footer, the timed switch and the way to a
 * draw, while the subclasses adapt the switch time, the labels and the conditions for a draw.
 */
#pragma once
#include "screens/gacha/view/CategoryRoot.h"

namespace UI {
class UITextEx;
}

// The categories that show one character after another.
namespace Pages::Frame::GachaTop::SubPages::GachaView::CategoryRoot {

class GachaFooter;

class Featuring : public Base {
public:
    void show(GachaView::Main* parent, TexManager* texMngr) override;
    void update(float dt) override;
    std::shared_ptr<UserData::Chara> FirstChara() override;

protected:
    // Shows the next one when the time has come.
    struct SMStateIdle : StateMachine::StateIdle {
        SMStateIdle(StateMachine::StateCheckGacha& parent, float switchTime)
            : StateIdle(parent), switchTime_(switchTime) {}
        void tick() override;
        float switchTime_;
    };
    // Called from the constructor of the state machine, which keeps the state. Acs and Season
    // switch after these 17.5, while Normal overrides this with 11.
    std::unique_ptr<StateMachine::StateIdle> getStateIdle(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateIdle>(parent, 17.5f);
    }
    virtual void onPlayTapped(CostType costType, bool isBulk);
    virtual void refreshInfoView(const GachaManager::GachaInfo&) {}

    // Bound in fields() of Normal and of Acs, under different names. show() and update() use it
    // without a null check, so a new subclass has to bind it too.
    engine::Ref<GachaFooter> footer_;
    std::shared_ptr<GachaManager::GachaInfo> lastGInfo_;
};

// Characters, with what they can do.
class Normal : public Featuring {
public:
    void fields(engine::Fields& f) override;

protected:
    struct SMStateIdle : Featuring::SMStateIdle {
        explicit SMStateIdle(StateMachine::StateCheckGacha& parent) : Featuring::SMStateIdle(parent, 11) {}
        void tick() override;
    };
    std::unique_ptr<StateMachine::StateIdle> getStateIdle(StateMachine::StateCheckGacha& parent) override {
        return std::make_unique<SMStateIdle>(parent);
    }
};

// How many prizes there are.
class Acs : public Featuring {
public:
    void fields(engine::Fields& f) override;

protected:
    void refreshInfoView(const GachaManager::GachaInfo& gacha) override;
    engine::Ref<::UI::UITextEx> prizeCntLbl_, cnvTktNameLbl_, cnvTktDscLbl_; // the latter two may be missing
};

class Season : public Acs {
public:
    static bool mayPlay(const GachaManager::GachaInfo& gacha, TexManager* texMngr); // else the player is told why not

protected:
    void refreshInfoView(const GachaManager::GachaInfo& gacha) override;
    void onPlayTapped(CostType costType, bool isBulk) override;
};

// The format is the key of a message, not the text itself; the count is filled into the message
// found under it.
std::string prizeCountOf(const GachaManager::GachaInfo& gacha, const char* format);

}
