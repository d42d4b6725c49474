/*
 * Writes the area's state for the others, reads it back and keeps two copies apart: myStatus_ for
 * sending and commonStatus_ for what the host has sent. emit() takes isUpdate_ back, while an
 * accepted record sets isRecv_.
 */
#include "battle/sync/AreaStatusContainer.h"
#include "battle/sync/Synchronizer2.h"

namespace Common::Network {

using RTC::Protocol::Packer;

// unpack() reads the values in this same order; a change to one must be made in the other, or
// later values come from the wrong bytes.
void AreaStatusPacket::pack(Packer& packer) const {
    RTC::Protocol::write(packer, area);
    RTC::Protocol::write(packer, isGameClear);
    RTC::Protocol::write(packer, gameOverStatus);
    RTC::Protocol::write(packer, scoreTime);
    RTC::Protocol::write(packer, additionalTime);
    flag->pack(packer);
    RTC::Protocol::write(packer, ctrl);
}

void AreaStatusPacket::unpack(Packer& packer) {
    RTC::Protocol::read(packer, area);
    RTC::Protocol::read(packer, isGameClear);
    RTC::Protocol::read(packer, gameOverStatus);
    RTC::Protocol::read(packer, scoreTime);
    RTC::Protocol::read(packer, additionalTime);
    flag->unpack(packer);
    RTC::Protocol::read(packer, ctrl);
}

void AreaStatusContainer::clear() {
    myStatus_.clear();
    commonStatus_.clear();
    isUpdate_ = isRecv_ = false;
}

void AreaStatusContainer::emit(Packer& packer) {
    head(packer, AreaStatusPacket::Size);
    myStatus_.pack(packer);
    isUpdate_ = false;
}

void AreaStatusContainer::deserialize(Synchronizer2& sync, const NetCommand& command) {
    AreaStatusPacket status; // apart, so that half a record changes nothing
    if (!sync.isHostsWord(command) || !command.read(status)) return;
    commonStatus_ = std::move(status);
    isRecv_ = true;
}

}
