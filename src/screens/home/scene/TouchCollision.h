#pragma once
#include "core/ComponentEx.h"
#include <optional>

namespace Common::Avatar {
class AvatarBuilder;
}

namespace Scenario::Home {

// A part of a character that can be touched.
class TouchCollision : public ComponentEx {
public:
    enum class EventId {
        None = 0,
        HomeTap0 = 1000,
        HomeTap1 = 1001,
        HomeTap2 = 1002,
        HomeSwitch = 2000,
        DressTap0 = 3000,
        DressTap1 = 3001,
        DressTap2 = 3002
    };
    struct Information {
        int Idx = 0; // of her place
    };

    EventId Event() const { return eventId_; }
    const std::optional<Information>& Info() const { return info_; }
    void setup(Information info) { info_ = info; }
    void fields(engine::Fields& f) override;

private:
    EventId eventId_ = EventId::None;
    std::optional<Information> info_;
};
ENUM_NAMES(TouchCollision::EventId, {"None", 0}, {"HomeTap0", 1000}, {"HomeTap1", 1001}, {"HomeTap2", 1002},
           {"HomeSwitch", 2000}, {"DressTap0", 3000}, {"DressTap1", 3001}, {"DressTap2", 3002})

// All such parts of one character. Which of them are on depends on who is in front; they grow with her, and go while
// she can't be seen.
class TouchCollisionProvider : public ComponentEx {
public:
    enum class Type { None, HomeTap, HomeSwitch, DressTap };
    struct Collider {
        engine::Ref<engine::Object> objBase;
        std::vector<engine::Ref<TouchCollision>> collider;
        void fields(engine::Fields& f);
    };

    void setInfo(TouchCollision::Information info, const std::string& objName); // empty: all parts
    void setAvatarBuilder(std::shared_ptr<Common::Avatar::AvatarBuilder> avatar) { targetAvatar_ = std::move(avatar); }
    void switchCollider(Type type);

    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Object> baseObj_;
    Collider homeTap_, homeSwitch_, dressTap_;
    std::weak_ptr<Common::Avatar::AvatarBuilder> targetAvatar_;
};

}
