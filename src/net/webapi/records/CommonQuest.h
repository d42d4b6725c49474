#pragma once
#include "net/webapi/wire/Record.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/CommonQuest.def"
}
#include "net/webapi/wire/NoWords.h"
