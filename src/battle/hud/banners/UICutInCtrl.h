#pragma once
#include "core/ComponentEx.h"
#include <deque>
#include <memory>

namespace engine {
class Animator;
}

namespace BattleUI::CutIn {

// A banner over the battle that goes by itself.
class UICutInBase : public ComponentEx {
public:
    struct InfoBase {
        virtual ~InfoBase() = default;
    };
    using Request = std::shared_ptr<const InfoBase>;

    virtual void setup() {}
    virtual bool play(const InfoBase& info) = 0; // false: not one of its kind
    virtual bool isPlaying() const { return object()->isActive(); }

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

protected:
    bool hasEnded() const; // its animation has
    virtual void end() { object()->setActive(false); }

    engine::Ref<engine::Animator> animator_;
};

// Shows one after the other.
class UICutInCtrl : public ComponentEx {
public:
    void setup();
    void reload() {} // they look who is the current player when they begin
    void insert(UICutInBase::Request request);
    void forcePlay(const UICutInBase::Request& request); // at once, beside the others
    void forceCutOut();                                  // the present one plays out

    static UICutInCtrl* Instance(); // the display's; null without one

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void playNext();
    UICutInBase* offer(const UICutInBase::InfoBase& info);

    std::vector<engine::Ref<UICutInBase>> list_;
    std::deque<UICutInBase::Request> reserveList_;
    engine::Ref<UICutInBase> active_;
};

}
