/*
 * Builds a title from its server record, turning the id into a hash through StrId.
 */
#include "user/Title.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonUnit.h"

UserData::Title::Title(const WebApi::Decoder::CommonTitleType& data)
    : id(StrId::cnv(data.TitleId())), gottenTime(data.CreatedAt()) {}
