#pragma once
#include "base/Hash.h"
#include "base/OrderedMap.h"
#include "core/ComponentEx.h"

namespace engine {
class Animator;
}

// Things at home that move when they are touched, or when a script says so.
namespace Scenario::Home {

// Touched once, it plays to its end and through its loop before it can be touched again.
class TouchAnimTrigger : public ComponentEx {
public:
    void play();
    void started() override { isPlay_ = isTrans_ = false; }
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<engine::Animator> anim_;
    std::string triggerName_, loopStateName_;
    bool isPlay_ = false, isTrans_ = false; // and it has left the loop
};

namespace AnimTrigger {

// Animators by the names under which scripts know them.
class Accessor : public ComponentEx {
public:
    struct Info {
        engine::Ref<engine::Animator> anim;
        std::string key;
        void fields(engine::Fields& f);
    };
    const std::vector<Info>& AnimList() const { return animList_; }
    void fields(engine::Fields& f) override;

private:
    std::vector<Info> animList_;
};

// On the stage: its own, and those of what has been put on it.
class Manager : public ComponentEx {
public:
    void setTrigger(const std::string& key, const std::string& trigger);
    void add(base::Hash handle, Accessor* accessor);
    void rem(base::Hash handle) { additional_.erase(handle); }
    void reset() { additional_.clear(); }
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<Accessor>> accessor_;
    base::OrderedMap<base::Hash, engine::Ref<Accessor>> additional_;
};

}

}
