/*
 * Keeps one counted entry for each file name, holding a JSON root or a table file. The load
 * functions count up or fill an entry, and unload counts down and erases it.
 */
#include "tables/TableAccessor.h"
#include "core/Singleton.h"
#include "engine/Stream.h"
#include "tables/TableAccessorCore.h"
#include "tables/TableResources.h"

base::Value TableAccessor::load(const std::string& name, bool isResources) {
    // The name alone is the key, so isResources matters only for the read that fills the entry.
    if (TableCache* known = tables_.find(name)) {
        ++known->refCount;
        return known->json;
    }
    base::Value root = TableResources::load(name, isResources);
    // The empty map isn't cached, so a later call tries the file again.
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

engine::Stream<base::Value> TableAccessor::loadAsync(const std::string& name, bool isResources) {
    if (tables_.contains(name)) return engine::Stream<base::Value>::value(load(name, isResources));
    // This runs when the file has come, so it holds its own copy of the name and looks at the
    // cache again.
    return TableResources::loadAsync(name, isResources).map([name](const base::Value& root) {
        auto cache = Singleton<TableAccessor>::Instance();
        if (cache->tables_.contains(name)) return cache->load(name, false); // another read was faster
        return cache->tables_.set(name, {root, nullptr}).json;
    });
}

engine::Stream<TableAccessor::File> TableAccessor::load2Async(const std::string& name, bool isResources) {
    if (tables_.contains(name)) return engine::Stream<File>::value(load2(name, isResources));
    return TableResources::load2Async(name, isResources).map([name](const File& file) {
        auto cache = Singleton<TableAccessor>::Instance();
        if (cache->tables_.contains(name)) return cache->load2(name, false); // another read was faster
        return cache->tables_.set(name, {{}, file}).file;
    });
}

void TableAccessor::unload(const std::string& name) {
    TableCache* known = tables_.find(name);
    // After two loads the count is 2: the first unload leaves 1, the second reaches 0 and erases
    // the entry.
    if (known && --known->refCount < 1) tables_.erase(name);
}

void TableAccessor::unloadAll() {
    // The names are copied first, because unload may erase from the map that is being walked.
    std::vector<std::string> names;
    for (auto& [name, table] : tables_) names.push_back(name);
    for (auto& name : names) unload(name);
    TableAccessorCore::releaseAll();
}
