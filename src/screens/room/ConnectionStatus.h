#pragma once
#include "core/ComponentEx.h"

namespace engine {
class Animator;
class Sprite;
}
namespace UI {
class UIImageEx;
}

// How good the connection to the other players of a room is.
namespace Common::ConnectionStatus {

// A lamp for one of them.
class Body : public ComponentEx {
public:
    int slotId = -1; // -1: nobody's
    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<::UI::UIImageEx> lamp_;
    std::vector<engine::Ref<engine::Sprite>> status_; // from none to good
};

class Handler : public ComponentEx {
public:
    void setup(int slotId);
    void started() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
    int slotId_ = -1;
};

// All of them while a battle loads, and who is ready.
namespace Overlay {

class Body : public ComponentEx {
public:
    struct LoadStatus {
        engine::Ref<ConnectionStatus::Handler> lamp;
        engine::Ref<engine::Object> ready, load;
        void update(int slotId, bool isReady);
        void fields(engine::Fields& f);
    };
    void show();
    void hide(bool destroy);
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    std::vector<engine::Ref<engine::Object>> items_; // a row for each
    std::vector<LoadStatus> loadStatus_;
    bool visible_ = false, destroy_ = false;
};

class Handler : public ComponentEx {
public:
    // Of the scene's one. Nothing in scenes without.
    static void show(bool create);
    static void hide(bool destroy);
    void created() override { instance_g = this; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Body> prefab_, body_;
    static inline engine::Ref<Handler> instance_g;
};

}

}
