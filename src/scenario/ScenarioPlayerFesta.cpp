/*
 * Runs a festa scene whose script asks for events and for the player's progress. play() queues the
 * first event and requests the script, with the event numbers as constants; later events wait in
 * eventList_ until the script fetches them with getEvent, oldest first and each once. The other
 * functions bound here read fesParam_ when they are called, so a change to it shows in the next
 * answer.
 */
#include "scenario/ScenarioPlayerFesta.h"
#include "app/Game.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "script/FunctionBinder.h"
#include "tables/festa/Festa_FacilityTableAccessor.h"
#include "tables/festa/Festa_ProductTableAccessor.h"

namespace Scenario {

COMPONENT(ScenarioPlayerFesta)

using Festa = ScenarioPlayerFesta;

void Festa::fields(engine::Fields& f) { f("stageRoot_", stageRoot_); }

// --- how far the player is

int Festa::FesPrm::getProductLevel() const {
    return Product ? Singleton<Festa_ProductTableAccessor>::Instance()->getLevel(StrId::cnv(Product.ProductId())) : 0;
}

int Festa::FesPrm::getFacilityLevel(const std::string& id) const {
    return id.empty() ? 0 : int(Singleton<Festa_FacilityTableAccessor>::Instance()->getLevel(id));
}

int Festa::FesPrm::getFacilityLevel(int number) const {
    const auto table = Singleton<Festa_FacilityTableAccessor>::Instance();
    // Only what is in Facilities counts: a number that none of them has gives 0, without a level
    // being asked for.
    for (const auto facility : Facilities) {
        const base::Hash id = StrId::cnv(facility.FacilityId());
        if (int(table->getFacilityNumber(id)) == number) return int(table->getLevel(id));
    }
    return 0;
}

// --- a play

void Festa::requestEvent(EventId event) {
    if (event != EventId::None) eventList_.push_back(event);
}

void Festa::play() {
    // Goes to the end of the queue, so events requested before play() reach the script first.
    requestEvent(EventId::FrameIn);
    Fennic::ConstValues constants;
    // FrameIn, for one, becomes EventId_FrameIn, so a script can compare what getEvent returns by
    // name and needs no numbers of its own.
    for (const base::EnumName& event : base::enumNames<EventId>())
        constants.set("EventId_" + std::string(event.name), int64_t(event.value));
    request({.scriptId = scriptName_,
             .isFrameVisible = true,
             .texManager = Game::TexManager(),
             .layouterParent = object(),
             .constValue = std::move(constants)});
}

void Festa::setLoadEffectEnabled(const ScrArg& enabled) {
    playLoadEffect(enabled.Bool(), Common::LoadingEffect::Type::Loading);
}

void Festa::unloadResources() { Game::gcCollect(); }

void Festa::bind(FunctionUtil::FunctionBinder& binder) {
    ScenarioPlayer::bind(binder);
    // bind() is also called on players that never play, so fesParam_ and the queue are touched
    // only inside the lambdas.
    const engine::Ref<Festa> p = this;
    binder.bindSA("getEvent", [p] {
        if (p->eventList_.empty()) return ScrArg::ret(0);
        const EventId oldest = p->eventList_.front();
        p->eventList_.pop_front();
        return ScrArg::ret(int(oldest));
    });
    binder.bindSA("getFestaPoint", [p] { return ScrArg::ret(p->fesParam_.UserFesData.Point()); });
    binder.bindSA("getFestaExchangedPoint", [p] { return ScrArg::ret(p->fesParam_.UserFesData.ExchangedPoint()); });
    binder.bindSA("getScenarioStatus", [p](const ScrArg& id) {
        // The first entry with this id answers; -1 means that there is none.
        for (const auto scenario : p->fesParam_.FesScenarios)
            if (scenario.ScenarioId() == id.Str()) return ScrArg::ret(scenario.Status());
        return ScrArg::ret(-1);
    });
    binder.bindSA("isBuildFesta", [p] { return ScrArg::ret(p->fesParam_.isBuildFesta()); });
    binder.bindSA("getProductLevel", [p] { return ScrArg::ret(p->fesParam_.getProductLevel()); });
    binder.bindSA("getFacilityLevel", [p](const ScrArg& facility) {
        // Text is taken as a facility's id, anything else as its number; missing text becomes an
        // empty id and so level 0.
        return ScrArg::ret(facility.ArgType() == ScrArg::TypeStr
                               ? p->fesParam_.getFacilityLevel(facility.Str().value_or(""))
                               : p->fesParam_.getFacilityLevel(facility.I32()));
    });
    binder.bindSA("getLvUpProductId", [p] { return ScrArg::ret(p->fesParam_.lvUpProductId); });
    binder.bindSA("getLvUpFacilityId", [p] { return ScrArg::ret(p->fesParam_.lvUpFacilityId); });
}

}
