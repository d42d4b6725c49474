#pragma once
#include "battle/sync/AreaStatusPacket.h"
#include "net/realtime/sync/ContainerBase.h"

namespace Common::Network {

// How the area stands: the host sends it all the time, and everybody else follows.
class AreaStatusContainer : public ContainerBase {
public:
    using ContainerBase::ContainerBase;

    AreaStatusPacket& MyStatus() { return myStatus_; }         // to be sent
    AreaStatusPacket& CommonStatus() { return commonStatus_; } // the host's, as it came last
    bool IsUpdate() const { return isUpdate_; }
    void IsUpdate(bool value) { isUpdate_ = value; }
    bool IsRecv() const { return isRecv_; } // one has come that nobody has read
    void IsRecv(bool value) { isRecv_ = value; }

    int BufferSize() const override { return HEADER_SIZE + AreaStatusPacket::Size; }
    void clear() override;
    void emit(RTC::Protocol::Packer& packer) override;
    void deserialize(Synchronizer2& sync, const NetCommand& command) override;

private:
    AreaStatusPacket myStatus_, commonStatus_;
    bool isUpdate_ = false, isRecv_ = false;
};

}
