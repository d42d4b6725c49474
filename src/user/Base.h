#pragma once
#include "net/realtime/relay/Packer.h"

namespace UserData {

// The base of the player's records that travel to the other players of a room.
class Base {
public:
    virtual ~Base() = default;

    RTC::Protocol::ByteArray pack();
    void unpack(const RTC::Protocol::ByteArray& buffer, int startOffset);

    virtual int Size() const { return 0; } // in bytes, as packed
    virtual RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer);
    virtual void unpack(RTC::Protocol::Packer& packer);

protected:
    explicit Base(bool isInitialized) : isInitialized_(isInitialized) {}
    Base(const Base&) = default;
    Base& operator=(const Base&) = default;

    void checkInit() const { // warns; the caller goes on
        if (!isInitialized_) [[unlikely]]
            warnNotInitialized();
    }
    static void warnNotInitialized();

    bool isInitialized_; // made from values, or unpacked
};

}
