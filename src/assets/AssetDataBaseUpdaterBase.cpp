/*
 * Turns the configured versions into the parameters of the internal, external and plain-file lists
 * and hands them to the database, while subclasses can replace each part or add updates.
 */
#include "assets/AssetDataBaseUpdaterBase.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "core/Diagnostics.h"

namespace IO {

using UpdateParam = AssetDataBase::UpdateParam;

static UpdateParam listOf(const char* name, int revision, bool isInternal) {
    // The empty file name marks a whole list. With revision 0 the set-up leaves it out.
    return {Configs::AssetPathConverter()->convertManifestPath(name, revision, isInternal), revision, ""};
}

UpdateParam AssetDataBaseUpdaterBase::getInternalParameter() {
    return listOf(INTERNAL_NAME, Configs::InternalAssetVersion(), true);
}
UpdateParam AssetDataBaseUpdaterBase::getExternalParameterList() {
    return listOf(EXTERNAL_NAME, Configs::ExternalAssetVersion(), false);
}
UpdateParam AssetDataBaseUpdaterBase::getExternalExtensionParameterList() {
    // Shares its version with the external list, so the two move together.
    return listOf(EXTERNAL_EXT_NAME, Configs::ExternalAssetVersion(), false);
}

engine::Stream<float> AssetDataBaseUpdaterBase::update(AssetDataBase* dataBase) {
    if (!dataBase) {
        Diagnostics::Error::stop("");
        // Ends without a value, so a caller waiting for 1 won't get it.
        return engine::Stream<float>::empty();
    }
    // Versions count as they are when somebody subscribes.
    return engine::Stream<float>::defer([this, dataBase] {
        UpdateParam internal = getInternalParameter(), external = getExternalParameterList(),
                    externalExt = getExternalExtensionParameterList();
        return dataBase->setupAsync(internal, external, externalExt, getUpdateParameterList());
    });
}

}
