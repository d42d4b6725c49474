#pragma once
#include "base/OrderedMap.h"
#include "base/Value.h"

namespace ParameterTable {
class Handle;
}
namespace engine {
template <class T>
class Stream;
}

// Every table file that is in use, once: all accessors of a file share it, and the last one that gives it back ends it.
class TableAccessor {
public:
    using File = std::shared_ptr<const ParameterTable::Handle>;

    // Each answer counts as one use, to be given back with `unload`. "Resources" are the files packaged with the
    // client.
    base::Value get(const std::string& name) { return load(name, false); }
    base::Value getResources(const std::string& name) { return load(name, true); }
    File get2(const std::string& name) { return load2(name, false); }
    File getResources2(const std::string& name) { return load2(name, true); }

    // A JSON table's root: empty where the file can't be read, null where the name is in use as a table file.
    base::Value load(const std::string& name, bool isResources);
    File load2(const std::string& name, bool isResources); // null where the file can't be read

    // The same with the file read on another thread. It counts when it comes; one that is in use counts at once.
    engine::Stream<base::Value> loadAsync(const std::string& name, bool isResources);
    engine::Stream<File> load2Async(const std::string& name, bool isResources);

    void unload(const std::string& name);
    void unloadAll(); // one use of each, and whatever TableAccessorCores hold
    void clear() { tables_.clear(); }

private:
    struct TableCache {
        base::Value json;
        File file;
        int refCount = 1;
    };
    base::OrderedMap<std::string, TableCache> tables_;
};
