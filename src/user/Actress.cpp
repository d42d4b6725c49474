/*
 * Turns a server record into an Actress; absent love points count as 0.
 */
#include "user/Actress.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"

UserData::Actress::Actress(const WebApi::Decoder::CommonActressType& data)
    : Actress(StrId::cnv(data.ActressId()), data.ActressPoint(), data.LovePoint().value_or(0)) {}
