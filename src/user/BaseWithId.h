/*
 * Gives a record its catalog id and its first four packed bytes; the constructor used decides
 * whether it counts as initialized at once or only after unpacking.
 */
#pragma once
#include "base/Hash.h"
#include "user/Base.h"

namespace UserData {

class BaseWithId : public Base {
public:
    base::Hash Id() const {
        checkInit();
        return id_;
    }

    using Base::pack;
    using Base::unpack;
    int Size() const override { return 4; }
    RTC::Protocol::ByteArray pack(RTC::Protocol::Packer& packer) override;
    void unpack(RTC::Protocol::Packer& packer) override;

protected:
    BaseWithId() : Base(false) {}
    explicit BaseWithId(base::Hash id) : Base(true), id_(id) {}

    base::Hash id_; // of the catalog
};

}
