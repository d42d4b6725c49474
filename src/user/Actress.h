#pragma once
#include "user/BaseWithId.h"

namespace WebApi::Decoder {
class CommonActressType;
}

namespace UserData {

// The person behind one or more characters.
class Actress : public BaseWithId {
public:
    Actress(base::Hash id, int64_t ap, int64_t lp) : BaseWithId(id), ap_(ap), lp_(lp) {}
    explicit Actress(const WebApi::Decoder::CommonActressType& data);

    int64_t AP() const { return ap_; } // actress points
    int64_t LP() const { return lp_; } // love points
    void setAP(int64_t ap) { ap_ = ap; }
    void setLP(int64_t lp) { lp_ = lp; }

private:
    int64_t ap_, lp_;
};

}
