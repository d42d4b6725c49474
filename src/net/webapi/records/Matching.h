#pragma once
#include "net/webapi/records/CommonPlayer.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/Matching.def"
}
#include "net/webapi/wire/NoWords.h"
