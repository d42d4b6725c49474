#pragma once
#include "assets/AssetDataBase.h"

namespace IO {

// Says which lists there are. The game's own updater adds those that renew single files.
class AssetDataBaseUpdaterBase {
public:
    using UpdateParam = AssetDataBase::UpdateParam;
    static constexpr const char* INTERNAL_NAME = "rev";
    static constexpr const char* EXTERNAL_NAME = "common";
    static constexpr const char* EXTERNAL_EXT_NAME = "common-ext";

    virtual ~AssetDataBaseUpdaterBase() = default;

    virtual engine::Stream<float> update(AssetDataBase* dataBase);
    virtual UpdateParam getInternalParameter();
    virtual UpdateParam getExternalParameterList();
    virtual UpdateParam getExternalExtensionParameterList();
    virtual std::vector<UpdateParam> getUpdateParameterList() { return {}; }
};

}
