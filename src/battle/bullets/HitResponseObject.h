#pragma once

class BulletBase;
class UnitBase;
struct AdditionalInfo;

// Whatever a bullet can hit.
class HitResponseObject {
public:
    virtual bool hit(BulletBase* bullet, AdditionalInfo& additionalInfo) = 0;
    virtual UnitBase* getOwnerUnit() = 0;
    virtual int getHitGroupId() = 0; // the same for all that counts as one target
    virtual bool isOwner() = 0;
    virtual bool isLinkUnit() = 0;

protected:
    ~HitResponseObject() = default;
};
