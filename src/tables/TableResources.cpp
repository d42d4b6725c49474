#include "tables/TableResources.h"
#include "base/Json.h"
#include "base/MsgPack.h"
#include "engine/Files.h"
#include "tables/JsonToTable.h"
#include "tables/ParameterTable.h"

TableResources::Source TableResources::tableAssets_g;
std::vector<TableResources::ErrorNotifer> TableResources::errorNotifer_g;

void TableResources::addErrorNotifer(ErrorNotifer notifer) { errorNotifer_g.push_back(std::move(notifer)); }

void TableResources::notifyError(const std::string& name) {
    for (auto& notify : std::vector(errorNotifer_g)) notify(name, "sheet exception");
}

void TableResources::setTableAssets(Source bundle) { tableAssets_g = std::move(bundle); }
void TableResources::clear() { tableAssets_g = nullptr; }

base::Value TableResources::load(const std::string& name, bool) {
    try {
        auto text = tableAssets_g ? tableAssets_g(name) : std::nullopt;
        base::Value root = text ? base::readJson(std::string(base::textOf(*text))) : base::Value();
        if (root.isMap()) return root;
        auto packaged = engine::Files::readText(engine::Files::packagedPath() + "/tables/" + name);
        if (!packaged) return base::Value::map();
        root = base::readJson(std::move(*packaged));
        return root.isMap() ? root : base::Value();
    } catch (const std::exception&) {
        notifyError(name);
        return {};
    }
}

std::shared_ptr<const ParameterTable::Handle> TableResources::load2(const std::string& name, bool) {
    try {
        auto bytes = tableAssets_g ? tableAssets_g(name) : std::nullopt;
        if (!bytes) throw std::runtime_error("no such table file");
        return std::make_shared<ParameterTable::Handle>(std::move(*bytes));
    } catch (const std::exception&) {
        notifyError(name);
        return nullptr;
    }
}

base::Bytes TableResources::convertJsonToMessagePack(const std::string& asset) {
    return MsgPack::JsonTablePacker::Pack(JsonToTable::convert(JsonToTable::read(asset)));
}
