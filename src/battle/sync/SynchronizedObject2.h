#pragma once
#include "engine/Component.h"
#include "engine/Math.h"
#include "net/realtime/ObjId.h"

namespace Common::Network {
struct PlayerBadStatusPacket;
struct ShotCommandPacket;
struct TransformSceneObjectPacket;
}

// On each player's character: what it does goes to the other devices, and what theirs do comes to their copies here.
class SynchronizedObject2 : public engine::Component {
public:
    ObjId uid;
    std::string UnitCode; // the character's id

    void setup(bool isLocal, const ObjId& objId, const std::string& unitCode, bool isRegister);
    bool IsLocal() const { return isLocal_; } // it is played on this device
    bool IsRemote() const { return !isLocal_; }

    ObjId registerSceneObject();
    void unregisterSceneObject();
    void updateTransform();
    void recvTransform(const Common::Network::TransformSceneObjectPacket& packet);
    // The types are those of ShotCommandPacket.
    void requestActionCommand(int type, int command, engine::Vector3 dir, uint32_t seed, uint16_t flag);
    void recvShotCommand(const Common::Network::ShotCommandPacket& packet);
    void requestBadStatus(const std::string& statusId, float blowForce, float blowTime, engine::Vector3 blowVector);
    void recvBadStatus(const Common::Network::PlayerBadStatusPacket& packet);

    void eachUpdate() override;
    void destroyed() override { unregisterSceneObject(); }

private:
    bool isLocal_ = true, isSetup_ = false;
};
