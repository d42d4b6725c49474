#pragma once
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"
#include "net/webapi/records/CommonUnit.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/Unit.def"
}
#include "net/webapi/wire/NoWords.h"
