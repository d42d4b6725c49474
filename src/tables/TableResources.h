#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <functional>

namespace ParameterTable {
class Handle;
}
namespace engine {
template <class T>
class Stream;
}

// Reads single table files: those of the table bundle, and the ones that are packaged with the client and serve until
// the bundle is there. A file that can't be read is told to those who asked for it with `addErrorNotifer`.
class TableResources {
public:
    using ErrorNotifer = std::function<void(const std::string& name, const std::string& message)>;
    static void addErrorNotifer(ErrorNotifer notifer);
    static void notifyError(const std::string& name);

    // The content of a file, or none.
    using Source = std::function<std::optional<base::Bytes>(const std::string& name)>;
    static void setTableAssets(Source bundle); // the open table bundle

    // Opens the bundle. Progress from 0 to 1; one 1 where the tables are there already.
    static engine::Stream<float> setupAsync();
    static bool IsLoaded() { return progress_g == 1; }
    static float Progress() { return progress_g; }
    static void clear(); // forgets the bundle

    // A JSON table's root. The packaged files serve where the bundle lacks it; where they do too, it is empty. Null,
    // and told, where the file can't be read.
    static base::Value load(const std::string& name, bool isResources);
    // A MessagePack table. Null, and told, where the file is missing or damaged.
    static std::shared_ptr<const ParameterTable::Handle> load2(const std::string& name, bool isResources);

    // The same read on another thread. An error goes to who subscribes, and nobody else is told.
    static engine::Stream<base::Value> loadAsync(const std::string& name, bool isResources);
    static engine::Stream<std::shared_ptr<const ParameterTable::Handle>> load2Async(const std::string& name,
                                                                                    bool isResources);

    // A table file from a JSON table; throws where the text is none.
    static base::Bytes convertJsonToMessagePack(const std::string& asset);

private:
    static base::Value parse(std::optional<base::Bytes> text, std::optional<base::Bytes> packaged);
    static std::optional<base::Bytes> read(const std::string& name, bool isResources);
    static std::optional<base::Bytes> readText(const std::string& name, bool isResources);
    static std::optional<base::Bytes> readPackaged(const std::string& name, bool isResources);
    static std::shared_ptr<const ParameterTable::Handle> open(std::optional<base::Bytes> file); // throws

    static engine::Stream<float> openBundle();

    static Source tableAssets_g;
    static float progress_g;
    static std::vector<ErrorNotifer> errorNotifer_g;
};
