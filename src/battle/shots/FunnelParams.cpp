/*
 * Reads one kind of funnel from its table row into a new object. Nothing is kept between calls, so
 * asking twice for the same idx gives two objects. The caller shares a const one, which the launch
 * then holds for the funnel's phases.
 */
#include "battle/shots/FunnelParams.h"
#include "base/Format.h"
#include "core/Singleton.h"
#include "tables/battle/FunnelparamsTableAccessor.h"

std::shared_ptr<const FunnelParams> FunnelParams::getFunnelParams(int idx) {
    const auto acc = Singleton<FunnelparamsTableAccessor>::Instance();
    // The number is filled up to three digits: 7 becomes "fun_007".
    const std::string row = "fun_" + base::format("{0:000}", idx);
    // Tested before a column is read; callers have to expect null.
    if (!acc->containsKey(row)) return nullptr;
    auto params = std::make_shared<FunnelParams>();
    params->time = acc->getTime(row);
    params->count = int(acc->getCount(row));
    params->shotId = acc->getShotId(row);
    params->openType = int(acc->getOpenType(row));
    params->openValues = acc->getOpenValues(row).toArray();
    params->chaseType = int(acc->getChaseType(row));
    params->chaseValues = acc->getChaseValues(row).toArray();
    params->shootType = int(acc->getShootType(row));
    params->shootValues = acc->getShootValues(row).toArray();
    params->exitType = int(acc->getExitType(row));
    params->exitValues = acc->getExitValues(row).toArray();
    params->skipShotPhase = acc->getSkipShotPhase(row) != 0;
    params->shotInterval = acc->getShotInterval(row);
    // Stays a bare number here. FunnelCtrl casts it to DecoyType, so 1 has to mean Self and 2 All.
    params->decoyType = acc->getDecoyType(row);
    params->decoyHpType = acc->getDecoyHpType(row);
    params->decoyValue = acc->getDecoyValue(row);
    params->openEffectId = acc->getOpenEffectId(row);
    params->exitEffectId = acc->getExitEffectId(row);
    params->exitSeId = acc->getExitSeId(row);
    params->commandList = acc->getCommandList(row).toArray();
    params->offsets = acc->getOffsets(row).toArray();
    params->nodes = acc->getNodes(row).toArray();
    params->keepWorldUp = acc->getKeepWorldUp(row);
    return params;
}
