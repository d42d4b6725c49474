#pragma once
#include "net/webapi/records/CommonGacha.h"
#include "net/webapi/records/CommonInventory.h"
#include "net/webapi/records/CommonPlayer.h"
#include "net/webapi/records/CommonReward.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/Gacha.def"
}
#include "net/webapi/wire/NoWords.h"
