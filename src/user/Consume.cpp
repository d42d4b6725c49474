#include "user/Consume.h"
#include "core/StrId.h"
#include "net/webapi/records/CommonReward.h"

UserData::Consume::Consume(const WebApi::Decoder::CommonItemEffectType& data)
    : id(StrId::cnv(data.ItemId())),
      effectType(static_cast<Effect>(data.EffectType())),
      effectValue(static_cast<float>(data.EffectValue())),
      endAt(data.EndAt()) {}
