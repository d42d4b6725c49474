#pragma once
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonQuest.h"
#include "net/webapi/records/CommonReward.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/Festa.def"
}
#include "net/webapi/wire/NoWords.h"
