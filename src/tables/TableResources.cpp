#include "tables/TableResources.h"
#include "app/Configs.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "engine/Files.h"
#include "tables/JsonToTable.h"
#include "tables/ParameterTable.h"

TableResources::Source TableResources::tableAssets_g;
std::vector<TableResources::ErrorNotifer> TableResources::errorNotifer_g;

namespace {

// Tables come from the bundle and from what is packaged with the client, unless a developer reads loose files.
bool isBundleMode(bool isResources) {
    return isResources || !Configs::IsInitialized() || Configs::IsAssetBundleTableLoad() ||
           Configs::TableLoadTarget() != Configs::LoadTarget::Local;
}

// Names come from servers and from other tables, so none may lead out of the folder.
std::optional<base::Bytes> readLoose(std::string folder, const std::string& name) {
    constexpr std::string_view scheme = "file://";
    if (folder.starts_with(scheme)) folder.erase(0, scheme.size());
    if (name.find_first_of("/\\") != name.npos || name.find("..") != name.npos) return std::nullopt;
    return engine::Files::read(folder + name);
}

base::Value parse(const std::optional<base::Bytes>& text) {
    return text ? base::readJson(std::string(base::textOf(*text))) : base::Value();
}

}

void TableResources::addErrorNotifer(ErrorNotifer notifer) { errorNotifer_g.push_back(std::move(notifer)); }

void TableResources::notifyError(const std::string& name) {
    for (auto& notify : std::vector(errorNotifer_g)) notify(name, "sheet exception");
}

void TableResources::setTableAssets(Source bundle) { tableAssets_g = std::move(bundle); }
void TableResources::clear() { tableAssets_g = nullptr; }

base::Value TableResources::load(const std::string& name, bool isResources) {
    try {
        base::Value root = isBundleMode(isResources) ? parse(tableAssets_g ? tableAssets_g(name) : std::nullopt)
                                                     : parse(readLoose(Configs::JsonFilePath(), name + ".txt"));
        if (root.isMap() || !isBundleMode(isResources)) return root.isMap() ? root : base::Value();
        auto packaged = readLoose(engine::Files::packagedPath() + "/tables/", name);
        if (!packaged) return base::Value::map();
        root = parse(packaged);
        return root.isMap() ? root : base::Value();
    } catch (const std::exception&) {
        notifyError(name);
        return {};
    }
}

std::shared_ptr<const ParameterTable::Handle> TableResources::load2(const std::string& name, bool isResources) {
    try {
        return open(read(name, isResources));
    } catch (const std::exception&) {
        notifyError(name);
        return nullptr;
    }
}

std::optional<base::Bytes> TableResources::read(const std::string& name, bool isResources) {
    if (!isBundleMode(isResources)) return readLoose(Configs::MsgpackFilePath(), name + ".bytes");
    return tableAssets_g ? tableAssets_g(name) : std::nullopt;
}

std::shared_ptr<const ParameterTable::Handle> TableResources::open(std::optional<base::Bytes> file) {
    if (!file) throw std::runtime_error("no such table file");
    return std::make_shared<ParameterTable::Handle>(std::move(*file));
}

base::Bytes TableResources::convertJsonToMessagePack(const std::string& asset) {
    return MsgPack::JsonTablePacker::Pack(JsonToTable::convert(JsonToTable::read(asset)));
}
