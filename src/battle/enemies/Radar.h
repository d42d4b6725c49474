#pragma once
#include "battle/bullets/HitResponseObject.h"
#include "core/ComponentEx.h"

// Whose radar it is, and how far it reaches.
struct RadarKey {
    int OwnerInstanceId = 0;
    float Distance = 0;

    static RadarKey create(const UnitBase* unit, float distance);
    auto operator<=>(const RadarKey&) const = default;
};

// A sphere around a unit that nobody sees. It collects the bullets within, for one frame.
class Radar : public ComponentEx, public HitResponseObject {
public:
    const std::vector<engine::Ref<BulletBase>>& InsideBullets() const { return insideBullets_; }
    void clear(); // forgets its unit, too
    void clearBullets() { insideBullets_.clear(); }

    bool hit(BulletBase* bullet, AdditionalInfo& additionalInfo) override;
    UnitBase* getOwnerUnit() override { return unitBase; }
    int getHitGroupId() override { return instanceId(); }
    bool isOwner() override { return false; }
    bool isLinkUnit() override { return false; }

    void destroyed() override { clear(); }

    RadarKey key;
    engine::Ref<UnitBase> unitBase; // null while nobody uses it

private:
    std::vector<engine::Ref<BulletBase>> insideBullets_;
};
