#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "engine/Math.h"
#include <optional>

namespace engine {
class Animator;
}
namespace UI {
class GaugeBarBase;
class UIButtonEx;
}
namespace UI::NumericText {
class CountUpFx;
}

// What the player has of gold, energy, gems and tickets, at the top of the home page.
namespace Common::ResourceBar {

constexpr base::Hash GachaTicket = base::hashName("ticket_001_01");

void openExpiry(base::Hash ticket); // how many of hers end when

class ParamBlock : public ComponentEx {
public:
    void created() override;
    void update(float dt, int64_t value, std::optional<int64_t> maximum);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::NumericText::CountUpFx> label_;
    engine::Ref<::UI::GaugeBarBase> gauge_; // not without a maximum
    engine::Colour gaugeMaxCol_{1, 0, 0, 1}, gaugeNormalCol_ = engine::Colour::white();
};

class Root : public ComponentEx {
public:
    bool Visible = false;
    void show() { Visible = true; }
    void hide() { Visible = false; }

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void refreshSeason();

    engine::Ref<ParamBlock> goldPB_, energyPB_, gemPB_;
    engine::Ref<::UI::UIButtonEx> addGemBtn_, gTktBtn_; // to the shop, and to when the tickets expire
    engine::Ref<engine::Object> gemSeasonalIcon_;       // while there is an offer of the season; may be missing
    engine::Ref<::UI::NumericText::CountUpFx> gTktNum_;
    engine::Ref<::UI::GaugeBarBase> gPtGauge_; // points towards the next ticket
    engine::Ref<engine::Animator> mainAnim_;
};

}
