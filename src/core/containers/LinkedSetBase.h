#pragma once
#include <algorithm>
#include <vector>

namespace Container {

// The link object by which its owner is paired with owners of another type. A link can be named by one that it doesn't
// name itself, so each knows who names it, and whoever does forgets it when it dies.
template <class ParentType, class TargetType>
class LinkedSetBase {
public:
    using Partner = LinkedSetBase<TargetType, ParentType>;

    explicit LinkedSetBase(ParentType* parent) : parent_(parent) {}
    LinkedSetBase(const LinkedSetBase&) = delete;
    LinkedSetBase& operator=(const LinkedSetBase&) = delete;
    virtual ~LinkedSetBase() {
        while (!namedBy_.empty()) {
            Partner* partner = namedBy_.back();
            partner->forget(*this);
            std::erase(namedBy_, partner);
        }
    }

    ParentType* Parent() const { return parent_; }
    void callConnectCore(Partner& partner) { partner.connectCore(*this); }
    void callDisconnectCore(Partner& partner) { partner.disconnectCore(*this); }

    virtual void disconnect() = 0;
    virtual void connectCore(Partner& partner) = 0;
    virtual void disconnectCore(Partner& partner) = 0;

protected:
    friend Partner;
    virtual void forget(Partner& partner) = 0; // tells nobody

    void nowNames(Partner& partner) { partner.namedBy_.push_back(this); }
    void noLongerNames(Partner& partner) {
        auto& names = partner.namedBy_;
        auto found = std::find(names.begin(), names.end(), this);
        if (found != names.end()) names.erase(found);
    }

private:
    ParentType* parent_;
    std::vector<Partner*> namedBy_;
};

}
