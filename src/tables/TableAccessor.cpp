#include "tables/TableAccessor.h"
#include "tables/TableResources.h"

base::Value TableAccessor::load(const std::string& name, bool isResources) {
    if (TableCache* known = tables_.find(name)) {
        ++known->refCount;
        return known->json;
    }
    base::Value root = TableResources::load(name, isResources);
    if (root.isNull()) return base::Value::map();
    return tables_.set(name, {root, nullptr}).json;
}

TableAccessor::File TableAccessor::load2(const std::string& name, bool isResources) {
    if (TableCache* known = tables_.find(name)) {
        ++known->refCount;
        return known->file;
    }
    File file = TableResources::load2(name, isResources);
    if (file) tables_.set(name, {{}, file});
    return file;
}

void TableAccessor::unload(const std::string& name) {
    TableCache* known = tables_.find(name);
    if (known && --known->refCount < 1) tables_.erase(name);
}

void TableAccessor::unloadAll() {
    std::vector<std::string> names;
    for (auto& [name, table] : tables_) names.push_back(name);
    for (auto& name : names) unload(name);
}
