#include "screens/quest/map/COPView.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "core/Singleton.h"
#include "engine/Report.h"
#include "engine/animation/Animator.h"
#include "engine/drawing/Camera.h"
#include "screens/quest/map/DictioTree.h"
#include "tables/quest/Story_Quest_PartTableAccessor.h"
#include "ui/text/UITextEx.h"

namespace Pages::Frame::QuestTop::COPView {

COMPONENT(Map)
COMPONENT(Root)

using State = Info::State;

void Map::Pin::fields(engine::Fields& f) {
    f("id", id);
    f("transform", transform);
}
void Map::fields(engine::Fields& f) { f("pinList_", pinList_); }

void Root::fields(engine::Fields& f) {
    f("anim_", anim_);
    f("viewRoot_", viewRoot_);
    f("loadObj_", loadObj_);
    f("mapName_", mapName_);
    f("mapCamera_", mapCamera_);
    f("dictioTree_", dictioTree_);
}

void Root::setup(const Info& info) {
    loadObj_->setActive(false);
    if (info.state == State::Ignore) return;
    std::string name;
    mapName_->setText("");
    if (info.partId != base::Hash()) {
        const auto& parts = *Singleton<Story_Quest_PartTableAccessor>::Instance();
        name = parts.getMapPrefab(info.partId);
        mapName_->setText(Configs::getMessageStr(parts.getName(info.partId)));
    }
    const bool isShown = info.state != State::None, wasShown = currentState_ != State::None;
    if ((info.state == State::Part && currentState_ == State::Part) || (isShown && !wasShown)) removeMap();
    if (!name.empty() && !currentMap_) {
        loadObj_->setActive(true);
        engine::track<engine::Ref<Map>>(
            loadDisp_, load(name).bindTo(*this),
            [this](const engine::Ref<Map>& prefab) {
                loadObj_->setActive(false);
                if (prefab) place(*prefab);
            },
            [this](std::exception_ptr error) {
                loadObj_->setActive(false);
                engine::report(error, "loading the map of a part");
            });
    }
    anim_->setInteger("State", info.state == State::Part ? Part : info.state == State::Chapter ? Chap : Hide);
    if (isShown && !wasShown) anim_->setTrigger("Show");
    mapCamera_->setEnabled(isShown);
    currentState_ = info.state;
}

// What still loads belongs to the map that goes.
void Root::removeMap() {
    loadDisp_ = nullptr;
    if (currentMap_) engine::destroy(currentMap_->object());
    currentMap_ = nullptr;
    dictioTree_->hide();
}

engine::Stream<engine::Ref<Map>> Root::load(const std::string& name) {
    const base::Hash hash = base::hashName(name);
    if (const auto known = cache_.find(hash); known != cache_.end() && known->second)
        return engine::Stream<engine::Ref<Map>>::value(known->second);
    const std::string path = Configs::AssetPathConverter()->convertAssetBundlePath(name);
    return IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(path, name)
        .map([this, hash](const engine::Ref<engine::Object>& prefab) {
            return cache_[hash] = prefab ? prefab->get<Map>() : nullptr;
        });
}

void Root::place(Map& prefab) {
    currentMap_ = engine::instantiate(&prefab, viewRoot_.get());
    dictioTree_->show(*currentMap_, *mapCamera_);
}

void Root::update() { dictioTree_->update(); }

}
