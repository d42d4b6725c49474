/*
 * Reads a weapon's row of the extension table into a shared struct that can't be changed
 * afterwards, turning its arrays into ranges and a vector.
 */
#include "battle/shots/ShotWeaponExtension.h"
#include "battle/Util.h"
#include "core/Singleton.h"
#include "tables/battle/PlayershotextensionTableAccessor.h"

std::shared_ptr<const ShotWeaponExtension> ShotWeaponExtension::loadExtenstionParams(const std::string& shotId) {
    const auto table = Singleton<PlayershotextensionTableAccessor>::Instance();
    // A weapon may have no row. ShotCtrl::setupShotExtensionParam takes the null as its sign to
    // reset the charge values.
    if (!table->containsKey(shotId)) return nullptr;
    // The named fields need a temporary, since make_shared can't pass them on to an aggregate.
    return std::make_shared<ShotWeaponExtension>(
        ShotWeaponExtension{.id = table->getId(shotId),
                            .usage = table->getUsage(shotId),
                            .comboType = table->getComboType(shotId),
                            .rhythmComboRange = ShotDefine::Range(table->getRhythmComboRange(shotId).toArray()),
                            .chargeReset = table->getChargeReset(shotId),
                            .chargeJustRange = ShotDefine::Range(table->getChargeJustRange(shotId).toArray()),
                            .reloadType = table->getReloadType(shotId),
                            .energyMax = table->getEnergyMax(shotId),
                            .recoverSec = Util::arrayToVector2(table->getRecoverSec(shotId).toArray()),
                            .recoverDelay = table->getRecoverDelay(shotId)});
}
