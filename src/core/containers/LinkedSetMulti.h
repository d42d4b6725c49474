/*
 * Keeps a list of partners on the owner's side while each partner, a LinkedSet, holds a single
 * target. Both directions run through the Core methods: connect and disconnect change this list
 * and call the partner's Core method, and a partner that disconnects itself arrives at
 * disconnectCore here. Each entry is matched by one in the partner's namedBy_, so that a dying
 * partner can have itself forgotten.
 */
#pragma once
#include "core/containers/LinkedSet.h"

namespace Container {

// Lets one owner hold many single-sided partners.
template <class ParentType, class TargetType>
class LinkedSetMulti final : public LinkedSetBase<ParentType, TargetType> {
public:
    using typename LinkedSetBase<ParentType, TargetType>::Partner;
    using LinkedSetBase<ParentType, TargetType>::LinkedSetBase;
    ~LinkedSetMulti() override { disconnect(); }

    std::vector<TargetType*> Targets() const { // as they are now, in the order of connection
        std::vector<TargetType*> targets;
        for (Partner* partner : targetLinkedSets_) targets.push_back(partner->Parent());
        return targets;
    }

    void connect(LinkedSet<TargetType, ParentType>* partner) {
        if (!partner || contains(partner)) return;
        connectCore(*partner);
        this->callConnectCore(*partner);
    }
    void disconnect() override {
        // Walks a copy, because disconnectCore erases from targetLinkedSets_.
        for (Partner* partner : std::vector(targetLinkedSets_)) {
            this->callDisconnectCore(*partner);
            disconnectCore(*partner);
        }
    }
    void disconnect(LinkedSet<TargetType, ParentType>* partner) {
        if (!partner || !contains(partner)) return;
        this->callDisconnectCore(*partner);
        disconnectCore(*partner);
    }
    void connectCore(Partner& partner) override {
        targetLinkedSets_.push_back(&partner);
        this->nowNames(partner);
    }
    void disconnectCore(Partner& partner) override {
        auto found = std::find(targetLinkedSets_.begin(), targetLinkedSets_.end(), &partner);
        if (found == targetLinkedSets_.end()) return;
        targetLinkedSets_.erase(found);
        this->noLongerNames(partner);
    }

private:
    // Leaves namedBy_ alone: the dying partner calls this from its destructor and clears that list
    // itself.
    void forget(Partner& partner) override { std::erase(targetLinkedSets_, &partner); }
    bool contains(Partner* partner) const {
        return std::find(targetLinkedSets_.begin(), targetLinkedSets_.end(), partner) != targetLinkedSets_.end();
    }

    std::vector<Partner*> targetLinkedSets_;
};

}
