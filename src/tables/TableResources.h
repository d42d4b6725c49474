#pragma once
#include "base/Bytes.h"
#include "base/Value.h"
#include <functional>

namespace ParameterTable {
class Handle;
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
    static bool IsLoaded() { return tableAssets_g != nullptr; }
    static void clear(); // forgets the bundle

    // A JSON table's root. The packaged files serve where the bundle lacks it; where they do too, it is empty. Null,
    // and told, where the file can't be read.
    static base::Value load(const std::string& name, bool isResources);
    // A MessagePack table. Null, and told, where the file is missing or damaged.
    static std::shared_ptr<const ParameterTable::Handle> load2(const std::string& name, bool isResources);

    // A table file from a JSON table; throws where the text is none.
    static base::Bytes convertJsonToMessagePack(const std::string& asset);

private:
    static std::optional<base::Bytes> read(const std::string& name, bool isResources);
    static std::shared_ptr<const ParameterTable::Handle> open(std::optional<base::Bytes> file); // throws

    static Source tableAssets_g;
    static std::vector<ErrorNotifer> errorNotifer_g;
};
