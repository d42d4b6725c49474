#include "user/EventAnnouceInfo.h"
#include "net/webapi/records/CommonPlayer.h"

UserData::EventAnnouceInfo::EventAnnouceInfo(const WebApi::Decoder::CommonEventAnnounceType& data)
    : id(data.Id()),
      messageId(static_cast<int32_t>(data.MessageId().value_or(0))),
      targetId(static_cast<Target>(data.TargetId())) {}
