#pragma once
#include "screens/festa/Body.h"
#include "screens/festa/Street.h"

namespace UI {
class GaugeBar;
namespace NumericText {
class Root;
}
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

class OneShotUIFx;

namespace Bodies::Street {

class BuildingWin;
namespace Mob {
class Manager;
}

// A street that the player builds up: its buildings one by one with what battles bring, and all of it together when
// there are points enough.
class Root : public Base {
public:
    void begin() override { checkInvestProduct(); }
    void update(float dt) override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    engine::Stream<engine::Unit> setup(const Place& place) override;
    void onShopBought() override;

private:
    base::Hash product() const;
    void select(int slot); // -1: none
    void onTapped(int slot);
    void investFacility();
    static engine::Routine build(engine::Ref<Root> self, int slot);
    void checkInvestProduct();
    static engine::Routine grow(engine::Ref<Root> self);
    void playCrowd();

    engine::Ref<::UI::UITextEx> titleLbl_;
    engine::Ref<::UI::NumericText::Root> totalPtLbl_, nextPtLbl_, curLvLbl_;
    engine::Ref<::UI::GaugeBar> nextGauge_;
    engine::Ref<Background> bgMngr_;
    engine::Ref<Buildings> bldMngr_;
    engine::Ref<BgCamera> bgCamera_;
    engine::Ref<NamePlates> namePlateMngr_;
    engine::Ref<Mob::Manager> mob_;
    engine::Ref<BuildingWin> bldDetailWin_;
    engine::Ref<OneShotUIFx> townLvUpFx_, shownFx_; // the template, and what is seen of it
    int selSlotIdx_ = -1;
};

}

}
