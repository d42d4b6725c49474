/*
 * Keeps named figure settings in two forms: a list, which fields() passes on, and a map for
 * looking them up by name. loaded() builds the map anew from the list, so save() and delete_()
 * change the list first and then call it to keep both the same.
 */
#include "debug/viewers/ModelSetting.h"
#include <algorithm>

DATA_ASSET(Sandbox::MirelViewer::ModelSetting)

namespace Sandbox::MirelViewer {

void ModelSetting::DataSet::fields(engine::Fields& f) {
    f("modelMode", modelMode);
    f("bodyId", bodyId);
    f("armId", armId);
    f("legId", legId);
    f("shotWepId", shotWepId);
    f("meleeWepId", meleeWepId);
    f("spWepId", spWepId);
    f("accessoryIds", accessoryIds);
}

void ModelSetting::DataPair::fields(engine::Fields& f) {
    f("name", name);
    f("data", data);
}

void ModelSetting::fields(engine::Fields& f) {
    f("version", version);
    f("dataPairList_", dataPairList_);
}

void ModelSetting::loaded() {
    dataMap_ = {};
    for (const DataPair& pair : dataPairList_) dataMap_.set(pair.name, pair.data);
}

// A known name without isOverride leaves everything as it was, and the caller isn't told. The old
// entry is erased before the new one is added, so a name stays in the list once.
void ModelSetting::save(const std::string& name, const DataSet& data, bool isOverride) {
    const auto known = std::ranges::find(dataPairList_, name, &DataPair::name);
    if (known != dataPairList_.end()) {
        if (!isOverride) return;
        dataPairList_.erase(known);
    }
    dataPairList_.push_back({name, data});
    loaded();
}

void ModelSetting::delete_(const std::string& name) {
    const auto known = std::ranges::find(dataPairList_, name, &DataPair::name);
    if (known == dataPairList_.end()) return;
    dataPairList_.erase(known);
    loaded();
}

ModelSettingManager& ModelSettingManager::Instance() {
    static ModelSettingManager instance_g;
    return instance_g;
}

}
