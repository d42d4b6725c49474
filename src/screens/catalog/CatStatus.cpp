/*
 * Holds the shared statuses and fetches their messages. ArmaAlreadyUsing has no shared instance,
 * since each one carries its own wearers. The pointers are filled during static initialisation, so
 * static initialisers in other files mustn't rely on them.
 */
#include "screens/catalog/CatStatus.h"
#include "app/Configs.h"

namespace Common::SelectCatWin::CatStatus {

const Ptr Valid::inst_g = std::make_shared<Valid>();
const Ptr ArmaCostOver::inst_g = std::make_shared<ArmaCostOver>();
const Ptr SameCharaIsInParty::inst_g = std::make_shared<SameCharaIsInParty>();
const Ptr SameMemocaInSlot::inst_g = std::make_shared<SameMemocaInSlot>();

std::string ArmaAlreadyUsing::Warning() const { return Configs::getMessageStr("SYSTEM_MSG_SELWIN_WR_AAU"); }
std::string ArmaCostOver::Warning() const { return Configs::getMessageStr("SYSTEM_MSG_SELWIN_WR_ACO"); }
std::string SameCharaIsInParty::Warning() const { return Configs::getMessageStr("SYSTEM_MSG_SELWIN_WR_CSCP"); }
std::string SameMemocaInSlot::Warning() const { return Configs::getMessageStr("SYSTEM_MSG_SELWIN_WR_SMS"); }

}
