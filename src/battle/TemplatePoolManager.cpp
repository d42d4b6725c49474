/*
 * Lends out copies of loaded object templates by name and takes them back to be lent again. A
 * preload request starts a routine that makes a family for each new name, loads its template,
 * waits until the families are loaded or given up, then parks the copies asked for and sets the
 * ready flag. After that, staticInstantiate and releaseTemplate move copies between use and their
 * family's queue. The name ties it together: it is the map key, the asset's name and the name of
 * the copies.
 */
#include "battle/TemplatePoolManager.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Diagnostics.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/Transform.h"

using engine::Object;

namespace Common {

COMPONENT(TemplateFamily)
COMPONENT(TemplatePoolManager)

// --- one template

engine::Ref<TemplateFamily> TemplateFamily::create() { return Object::create("")->add<TemplateFamily>(); }

void TemplateFamily::init(engine::Ref<Object> source) {
    object()->setName(source->name());
    sourceTemplate = std::move(source);
}

Object* TemplateFamily::addFreeTemplate() {
    if (!sourceTemplate) return nullptr;
    Object* copy = engine::instantiate(sourceTemplate);
    // The manager's releaseTemplate finds the family by the copy's name, so a copy with another
    // name could not come back.
    copy->setName(sourceTemplate->name());
    copy->transform()->setParent(transform(), true);
    copy->setActive(false);
    // The index is queued before the copy is stored, so size() is still the place that the copy is
    // about to take.
    releasedIndex.push_back(instancies.size());
    instancies.push_back({copy, false});
    return copy;
}

Object* TemplateFamily::addActiveTemplate() {
    Object* copy = engine::instantiate(sourceTemplate);
    copy->setName(sourceTemplate->name());
    copy->setActive(true);
    instancies.push_back({copy, true});
    return copy;
}

Object* TemplateFamily::getReleasedTemplate() {
    // An empty queue is no failure: the new copy joins the family as one in use and is parked like
    // the others when it is released.
    if (releasedIndex.empty()) return addActiveTemplate();
    Copy& copy = instancies[releasedIndex.front()];
    releasedIndex.pop_front();
    copy.isUsing = true;
    copy.object->setActive(true);
    return copy.object;
}

bool TemplateFamily::releaseTemplate(Object* object) {
    auto copy = std::find_if(instancies.begin(), instancies.end(), [&](Copy& c) { return c.object == object; });
    if (copy == instancies.end()) return false;
    // Queueing the same index twice would hand one object to two users.
    if (!copy->isUsing) return true; // parked already
    copy->isUsing = false;
    object->transform()->setParent(transform(), false);
    object->transform()->setLocalPosition({});
    object->transform()->setLocalRotation({});
    object->setActive(false);
    // Entries leave the list only in clear and keepFree, which renew the queue as well, so an
    // index stays valid while it waits here.
    releasedIndex.push_back(size_t(copy - instancies.begin()));
    return true;
}

void TemplateFamily::clear() {
    for (Copy& copy : std::exchange(instancies, {})) {
        if (copy.object) engine::destroy(copy.object);
    }
    releasedIndex.clear();
    sourceTemplate = nullptr;
}

// Destroys the copies in use and packs the parked ones together, in the order of the queue. With
// four copies and a queue of 2, 0, the old entry 2 becomes 0, the old 0 becomes 1, the queue is 0,
// 1 and spare is 2.
void TemplateFamily::keepFree() {
    std::deque<Copy> free;
    for (const size_t index : releasedIndex)
        if (instancies[index].object) free.push_back(instancies[index]);
    for (const Copy& copy : instancies)
        if (copy.isUsing && copy.object) engine::destroy(copy.object);
    instancies.assign(free.begin(), free.end());
    releasedIndex.clear();
    for (size_t i = 0; i < instancies.size(); ++i) releasedIndex.push_back(i);
    // Set even when it is 0: having a value at all marks the family as not asked for since.
    spare = int(instancies.size());
}

// --- all of them

TemplateFamily* TemplatePoolManager::familyOf(const std::string& name) const {
    auto found = templateFamilies_.find(name);
    return found == templateFamilies_.end() ? nullptr : found->second.get();
}

void TemplatePoolManager::requestPreloadTemplate(std::vector<PreloadTemplateInfo> list) {
    // No routine runs for an empty list, so the flag is set here, unless a request under way will
    // do it at its end.
    if (!list.empty())
        start(PreloadTemplate(std::move(list)));
    else if (loading_ == 0)
        isReady_ = true;
}

void TemplatePoolManager::requestPreloadTemplate(const std::string& name, int count) {
    const bool isNothing = name.empty() || count <= 0;
    requestPreloadTemplate(isNothing ? std::vector<PreloadTemplateInfo>()
                                     : std::vector<PreloadTemplateInfo>{{name, count}});
}

std::string TemplatePoolManager::getAssetName(const std::string& templateId) {
    // Only ids with these two prefixes go through the converter. Any other is looked for in the
    // one shared bundle.
    if (templateId.starts_with("ene1") || templateId.starts_with("gmc"))
        return Configs::AssetPathConverter()->convertAssetBundlePath(templateId);
    return std::string("assets/scene/globalAssets") + IO::AssetPathConverterBase::EXTENSION_NAME;
}

// Whoever waits for it goes on without.
void TemplatePoolManager::giveUp(const std::string& name, const std::string& why) {
    Diagnostics::Error::stop("template " + name + ": " + why);
    if (auto family = templateFamilies_.extract(name)) engine::destroy(family.mapped()->object());
}

// The list is taken by value because the routine still reads it after it has been suspended.
engine::Routine TemplatePoolManager::PreloadTemplate(std::vector<PreloadTemplateInfo> list) {
    isReady_ = false;
    loading_++;
    for (auto& info : list) {
        engine::Ref<TemplateFamily>& family = templateFamilies_[info.templateName];
        if (family) continue; // loaded, or being loaded by an earlier request
        family = TemplateFamily::create();
        family->transform()->setParent(transform(), true);
        IO::AsyncAssetLoader::loadAssetBundleAssetAsync<Object>(getAssetName(info.templateName), info.templateName)
            .bindTo(family.get())
            .subscribe(
                [family](const engine::Ref<Object>& source) {
                    if (source) family->init(source);
                },
                [this, name = info.templateName](std::exception_ptr error) { giveUp(name, engine::textOf(error)); },
                [this, family, name = info.templateName] {
                    // The wait below ends only when a family gets its template or leaves the map,
                    // so a load that completes without an object has to be given up.
                    if (family && !family->IsReady()) giveUp(name, "it isn't there");
                });
    }
    co_await engine::nextFrame();
    auto isLoading = [&](auto& info) { // `unloadAllTemplate` may have taken the family away
        TemplateFamily* family = familyOf(info.templateName);
        return family && !family->IsReady();
    };
    co_await engine::until([&] { return std::none_of(list.begin(), list.end(), isLoading); });
    for (auto& info : list) {
        // Looked up again, as families may go during the waits. Spare copies count towards the
        // amount: with 3 spare, a request for 5 adds 2, and one for 2 gives -1, which adds none.
        // Taking the value out also saves the family from the sweep below.
        if (TemplateFamily* family = familyOf(info.templateName))
            family->setup(info.amount - std::exchange(family->spare, std::nullopt).value_or(0));
        co_await engine::nextFrame();
    }
    // Only the last request under way sweeps, since an earlier one can't know whether the others
    // still want a spare family.
    if (--loading_ > 0) co_return;
    std::erase_if(templateFamilies_, [](const auto& entry) {
        const bool isSpare = entry.second && entry.second->spare;
        if (isSpare) engine::destroy(entry.second->object());
        return isSpare;
    });
    isReady_ = true;
}

Object* TemplatePoolManager::staticInstantiate(const std::string& name) {
    TemplateFamily* family = familyOf(name);
    return family ? family->getReleasedTemplate() : nullptr;
}

Object* TemplatePoolManager::staticInstantiate(const std::string& name, engine::Vector3 position,
                                               engine::Quaternion rotation) {
    Object* copy = staticInstantiate(name);
    if (copy) {
        // These are local values: a reused copy is still a child of its family's object, as
        // nothing has given it another parent.
        copy->transform()->setLocalPosition(position);
        copy->transform()->setLocalRotation(rotation);
    }
    return copy;
}

bool TemplatePoolManager::releaseTemplate(Object* copy) {
    TemplateFamily* family = copy ? familyOf(copy->name()) : nullptr;
    return family && family->releaseTemplate(copy);
}

bool TemplatePoolManager::isLoadedTemplate(const std::string& name) const {
    TemplateFamily* family = familyOf(name);
    return family && family->IsReady();
}

void TemplatePoolManager::unloadAllTemplate() {
    // Destroying a family takes its copies along, those in use included, so pointers from
    // staticInstantiate must not be used afterwards.
    for (auto& [name, family] : std::exchange(templateFamilies_, {})) {
        if (family) engine::destroy(family->object());
    }
    isReady_ = false;
}

void TemplatePoolManager::unloadUnusedTemplate() {
    std::erase_if(templateFamilies_, [](const auto& entry) {
        const engine::Ref<TemplateFamily>& family = entry.second;
        // A family still without its template has nothing to keep, so it is destroyed and must be
        // loaded anew.
        if (family && family->IsReady()) {
            family->keepFree();
            return false;
        }
        if (family) engine::destroy(family->object());
        return true;
    });
    isReady_ = false;
}

}
