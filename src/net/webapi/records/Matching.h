#pragma once
#include "net/webapi/records/CommonPlayer.h"

#include "net/webapi/wire/RecordWords.h"
namespace WebApi::Decoder {
#include "net/webapi/records/Matching.def"

namespace Matching::Vs {
// What a query for the decks of a match between players gives. No such call exists yet.
class Getdeck {};
}
}
#include "net/webapi/wire/NoWords.h"
