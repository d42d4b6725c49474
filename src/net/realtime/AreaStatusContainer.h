#pragma once
#include "net/realtime/AreaStatusPacket.h"

namespace Common::Network {

class AreaStatusContainer {
public:
    AreaStatusPacket& MyStatus() { return myStatus_; }         // to be sent
    AreaStatusPacket& CommonStatus() { return commonStatus_; } // the host's, as it came last
    bool IsUpdate() const { return isUpdate_; }
    void IsUpdate(bool value) { isUpdate_ = value; }
    bool IsRecv() const { return isRecv_; } // one has come that nobody has read
    void IsRecv(bool value) { isRecv_ = value; }

private:
    AreaStatusPacket myStatus_, commonStatus_;
    bool isUpdate_ = false, isRecv_ = false;
};

}
