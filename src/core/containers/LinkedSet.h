#pragma once
#include "core/containers/LinkedSetBase.h"
#include <utility>

namespace Container {

// Pairs one owner with one partner; either side breaks the pairing for both.
template <class ParentType, class TargetType>
class LinkedSet final : public LinkedSetBase<ParentType, TargetType> {
public:
    using typename LinkedSetBase<ParentType, TargetType>::Partner;
    using LinkedSetBase<ParentType, TargetType>::LinkedSetBase;
    ~LinkedSet() override { disconnect(); }

    TargetType* Target() const { return targetLinkedSet_ ? targetLinkedSet_->Parent() : nullptr; }

    // The partner doesn't break an earlier pairing first: its former partner goes on naming it.
    void connect(LinkedSet<TargetType, ParentType>* partner) {
        disconnect();
        if (!partner) return;
        setTarget(partner);
        this->callConnectCore(*partner);
    }
    void disconnect() override {
        if (!targetLinkedSet_) return;
        Partner* partner = targetLinkedSet_;
        this->callDisconnectCore(*partner);
        setTarget(nullptr);
    }
    void connectCore(Partner& partner) override { setTarget(&partner); }
    void disconnectCore(Partner&) override { setTarget(nullptr); }

private:
    void forget(Partner& partner) override {
        if (targetLinkedSet_ == &partner) targetLinkedSet_ = nullptr;
    }
    void setTarget(Partner* partner) {
        if (targetLinkedSet_) this->noLongerNames(*targetLinkedSet_);
        targetLinkedSet_ = partner;
        if (partner) this->nowNames(*partner);
    }

    Partner* targetLinkedSet_ = nullptr;
};

}
