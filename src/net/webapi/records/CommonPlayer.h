#pragma once
#include "net/webapi/records/CommonUnit.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/CommonPlayer.def"
}
#include "net/webapi/wire/NoWords.h"
