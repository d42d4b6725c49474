#pragma once
#include "base/Hash.h"
#include "base/Value.h"

namespace WebApi::Decoder {
class CommonFestaType;
}

namespace UserData {

// The festa that the home screen told of, if any.
class Festa {
public:
    void update(const WebApi::Decoder::CommonFestaType& festa);

    base::Hash Id() const { return id_; }             // 0: there is none
    WebApi::Decoder::CommonFestaType RawData() const; // its header is net/webapi/records/CommonEvent.h

    bool IsOpening() const;
    bool IsShopOnlyTime() const; // what was won can still be spent
    bool needShowAdvCharaNow() const;

private:
    base::Hash id_;
    std::optional<base::Value> rawData_;
};

}
