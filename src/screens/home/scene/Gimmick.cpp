/*
 * Chooses the props that stand around a character at home and puts them there. install takes from
 * the table the rows whose dates and conditions hold, clears what the place had, and makes each
 * prop under a node that the stage lists for that camera. The objects live in a map that belongs
 * to the owner, while each place keeps the handles of its own props, by which removed finds them.
 * setup has to come first, since install does nothing without a stage. Apart from this, Fader
 * moves one number of a material as its object goes on and off.
 */
#include "screens/home/scene/Gimmick.h"
#include "core/Singleton.h"
#include "core/StrId.h"
#include "core/time/TimerStatics.h"
#include "engine/drawing/Renderer.h"
#include "scenario/DateTimeBinder.h"
#include "scenario/Loads.h"
#include "scenario/stage/TheaterStage.h"
#include "screens/home/scene/AnimTrigger.h"
#include "tables/home/Home_GimmickTableAccessor.h"
#include "tables/items/CatalogTableAccessor.h"
#include "user/Unit.h"
#include "user/UserStatus.h"

namespace Scenario::Home {

using base::Hash, base::hashName;
using Character::AnyObject;

COMPONENT(PrivatePropartyManager)
COMPONENT(PrivatePropaty::Fader)

// --- places

void PrivatePropartyManager::fields(engine::Fields& f) { f("propaty_", propaty_); }
void PrivatePropartyManager::PrivateProparty::fields(engine::Fields& f) { f("node", node); }

void PrivatePropartyManager::created() {
    for (PrivateProparty& each : propaty_) each.setup();
}
void PrivatePropartyManager::PrivateProparty::setup() {
    // Of two nodes with one name the first counts, since emplace leaves an existing entry alone.
    for (const auto& each : node)
        if (each) map_.emplace(hashName(each->name()), each);
}

const PrivatePropartyManager::PrivateProparty* PrivatePropartyManager::getPropaty(int idx) const {
    return idx < 0 || size_t(idx) >= propaty_.size() ? nullptr : &propaty_[size_t(idx)];
}
engine::Object* PrivatePropartyManager::PrivateProparty::getNode(Hash key) const {
    const auto found = map_.find(key);
    return found == map_.end() ? nullptr : found->second.get();
}

// --- fades

void PrivatePropaty::Fader::fields(engine::Fields& f) {
    f("renderer_", renderer_);
    f("propaty_", propaty_);
    f("fadeSec_", fadeSec_);
    f("from_", from_);
    f("to_", to_);
}

// The parameters are taken by value because the routine goes on after the call has returned;
// references could dangle after the first wait.
static engine::Routine fadeMaterial(engine::Ref<engine::Renderer> renderer, std::string property, float to,
                                    float seconds) {
    if (!renderer || !renderer->material()) co_return;
    // It starts from what the material shows now. A thing switched off halfway, at 0.4, goes from
    // 0.4 back to 1 without a jump.
    const float from = renderer->material()->number(property);
    for (float t = 0, share = 0; share < 1;) {
        t += Timer::Statics::fixedDeltaT(2, false);
        // With no duration the share is 1 at once, which also avoids a division by zero.
        share = seconds > 0 ? engine::clamp01(t / seconds) : 1;
        renderer->material()->setNumber(property, from + (to - from) * share);
        co_await engine::nextFrame();
        // The renderer may have gone during the wait, so it is tested again before the next use.
        if (!renderer || !renderer->material()) co_return;
    }
    // The sum in the loop may miss the goal by a rounding error; this sets it exactly.
    renderer->material()->setNumber(property, to);
}

void PrivatePropaty::Fader::created() {
    if (renderer_ && renderer_->material()) renderer_->material()->setNumber(propaty_, from_);
}

// A stream: it also runs while the object is off.
void PrivatePropaty::Fader::fade(float to) {
    fading_ = engine::Stream<engine::Unit>::fromRoutine([renderer = renderer_, name = propaty_, to, sec = fadeSec_](
                                                            engine::Observer<engine::Unit>, engine::CancelFlag) {
                  return fadeMaterial(renderer, name, to, sec);
              })
                  .bindTo(*this)
                  .subscribe();
}

// --- which ones

bool Gimmick::conditions(const std::string& c, Hash cbaseId) {
    // No condition means that the row holds. Otherwise the id is tried as the costume or an
    // accessory she wears, and then as the actress of anybody in the first normal party. If the
    // player doesn't own the character, the party alone decides.
    if (c.empty()) return true;
    const Hash id = StrId::cnv(c);
    const auto user = UserStatus::Instance();
    const auto* chara = user->characterList.find(cbaseId);
    const auto catalog = Singleton<CatalogTableAccessor>::Instance();
    const TableHashMap& known = *catalog;
    // The id may be that of an actress, which the catalogue needn't have, so it is looked up
    // before get is called.
    if (chara && known.getKeyFromHash(id)) {
        const auto category = catalog->get(id)->category;
        if (category == CatalogTableAccessor::Category::Costume && (*chara)->CostumeId() == id) return true;
        if (category == CatalogTableAccessor::Category::Accessory && std::ranges::count((*chara)->AcsSlots(), id))
            return true;
    }
    const auto party = user->partySetting.getParty(UserData::PlayerParty::Mode::Normal, 0);
    return party && std::ranges::any_of(party->Units(), [id](const auto& slot) {
               return slot.second && slot.second->Character() && slot.second->Character()->ActressId() == id;
           });
}

std::vector<Gimmick::Prop> Gimmick::getGimmick(Hash actrssId, Hash cbaseId) {
    const auto table = Singleton<Home_GimmickTableAccessor>::Instance();
    if (!table->containsKeyHash(actrssId)) return {};
    const auto nodes = table->getNodeId(actrssId), prefabs = table->getPrefabName(actrssId),
               starts = table->getStartDate(actrssId), ends = table->getEndDate(actrssId),
               wanted = table->getConditions(actrssId), removed = table->getRemovePrefabName(actrssId);
    // A column may be shorter than the one of the nodes. A missing cell reads as empty, which
    // stands for no date, no condition or nothing to remove.
    const auto at = [](const auto& list, int i) { return i < list.Count() ? list[i] : std::string(); };

    base::OrderedMap<Hash, Prop> found; // of two with one template the later one counts, in the place of the first
    std::vector<Hash> suppressed;
    for (int i = 0; i < nodes.Count(); ++i) {
        const std::string start = at(starts, i), end = at(ends, i), prefab = at(prefabs, i), gone = at(removed, i);
        // The dates limit a row only when both are given; with just one of them the row isn't
        // limited by date.
        if (!start.empty() && !end.empty() && !DateTimeBinder::isInDateTime(start, end)) continue;
        if (!conditions(at(wanted, i), cbaseId)) continue;
        found.set(StrId::cnv(prefab), {at(nodes, i), prefab});
        if (!gone.empty()) suppressed.push_back(StrId::cnv(gone));
    }
    // This waits until all rows are read, so that a row can also remove a template which a later
    // row brings in. Only rows that hold themselves have a say.
    for (const Hash id : suppressed) found.erase(id);
    std::vector<Prop> props;
    for (auto& [id, prop] : found) props.push_back(std::move(prop));
    return props;
}

// --- made and removed

void Gimmick::setup(PageCommon::TheaterStage* stage, Objects* otherModels) {
    stage_ = stage;
    otherModels_ = otherModels;
}

void Gimmick::install(NodeInfo& info, Hash actressId, Hash cbaseId) {
    const auto* manager = stage_ ? stage_->get<PrivatePropartyManager>() : nullptr;
    const auto* places = manager ? manager->getPropaty(info.cameraIdx) : nullptr;
    if (!places) return;
    const std::vector<Prop> props = getGimmick(actressId, cbaseId);
    // What stood here goes only once the places are known; on the return above it stays as it was.
    removed(info);
    for (size_t i = 0; i < props.size(); ++i) {
        const auto& [node, prefab] = props[i];
        if (prefab.empty()) continue;
        // All places share one map, so the camera and the position in the list go into the name.
        // Camera 1, node "a" and prefab "b" as the first prop give "__HomeNode__1ab0".
        const Hash handle =
            hashName("__HomeNode__" + std::to_string(info.cameraIdx) + node + prefab + std::to_string(i));
        make(info, handle, props[i], places->getNode(hashName(node)));
    }
}

void Gimmick::make(NodeInfo& info, Hash handle, const Prop& prop, engine::Object* parent) {
    const auto* known = otherModels_->find(handle);
    const auto object = known ? *known : std::make_shared<AnyObject>();
    // A handle that already has this prefab keeps its object, and nothing is loaded again.
    if (object->PrefabHash == hashName(prop.prefab)) return;
    object->destroy();
    // Only a new handle is noted, or the place would list it twice.
    if (!known) info.gimmicks.push_back(handle);
    otherModels_->set(handle, object);
    // The callback holds the object weakly, so a load under way doesn't keep alive what removed
    // has dropped meanwhile. The accessor is added under the same handle that removed later passes
    // to rem.
    keepLoad<engine::Unit>(
        object->dispose, object->create(prop.prefab, hashName(prop.node), parent, AnyObject::ObjType::HomeGimmick),
        "オブジェクトの生成に失敗", [stage = stage_, handle, made = std::weak_ptr(object)](engine::Unit) {
            auto* triggers = stage ? stage->get<AnimTrigger::Manager>() : nullptr;
            const auto object = made.lock();
            if (triggers && object && object->Obj) triggers->add(handle, object->Obj->get<AnimTrigger::Accessor>());
        });
}

void Gimmick::removed(NodeInfo& info) {
    auto* triggers = stage_ ? stage_->get<AnimTrigger::Manager>() : nullptr;
    // The list is emptied before the work begins, so a second call finds nothing to do.
    for (const Hash handle : std::exchange(info.gimmicks, {})) {
        const auto* known = otherModels_ ? otherModels_->find(handle) : nullptr;
        if (!known) continue;
        // known points into the map, and the erase below ends that. This copy keeps the object
        // alive until destroy has run.
        const auto object = *known;
        if (triggers) triggers->rem(handle);
        otherModels_->erase(handle);
        object->destroy();
    }
}

}
