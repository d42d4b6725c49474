#pragma once
#include "core/ComponentEx.h"
#include "engine/Math.h"

namespace engine {
class Sprite;
}
namespace UI {
class UIButtonEx;
class UIImageEx;
}

// Says on a button that there is something new behind it, until it is pressed.
namespace Common::EventAnnounce {

class Body : public ComponentEx {
public:
    struct Message2Sprite {
        int num_ = 0;
        engine::Ref<engine::Sprite> sprite_;
        engine::Sprite* conv(int messageId) const { return messageId == num_ ? sprite_.get() : nullptr; }
        void fields(engine::Fields& f);
    };

    void setup(int messageId);
    void movePosition(engine::Vector2 offset);
    void fields(engine::Fields& f) override;

private:
    std::vector<Message2Sprite> targetSprite_;
    engine::Ref<::UI::UIImageEx> image_;
    int marginH = 15, magrinV = 10; // around the picture
};

class Root : public ComponentEx {
public:
    static constexpr int EVENT_START = 2; // a message

    void setup(uint8_t targetId); // of UserData::EventAnnouceInfo::Target
    void setShown(bool isShown);  // a button that can't be pressed has nothing new
    void movePosition(engine::Vector2 offset);
    void rotate(engine::Vector3 angles);

    void started() override { setupCore(); }
    void destroyed() override;
    void fields(engine::Fields& f) override;

protected:
    virtual void setupBody(int messageId);
    engine::Ref<Body> prefab_, body_;

private:
    void setupCore();
    void onTapped();

    engine::Ref<::UI::UIButtonEx> btn_;
    uint8_t targetId_ = 0;
};

}
