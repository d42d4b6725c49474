#pragma once
#include "net/webapi/records/CommonReward.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/CommonMission.def"
}
#include "net/webapi/wire/NoWords.h"
