/*
 * Holds a speaker's name, portrait and noise animator, and tells through State whether the
 * portrait is still on its way, which the message window reads to drive its noise.
 */
#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include <unordered_map>

namespace UI {
class UIRawImageEx;
class UITextEx;
}
namespace engine {
class Animator;
class Texture;
}

namespace Scenario {

// Who speaks: her portrait and her name.
class Icon : public ComponentEx {
public:
    enum class LoadState { Loading, Complete };

    engine::Stream<engine::Unit> setup(base::Hash tellerHash, bool isName); // a value once the portrait is there
    engine::Stream<engine::Ref<engine::Texture>> loadTexture(const std::string& texName);
    engine::Animator* Anim() const { return anin_; }
    LoadState State() const { return state_; }
    void fields(engine::Fields& f) override;

private:
    engine::Ref<UI::UITextEx> tellerName_;
    engine::Ref<engine::Object> tellerNameBase_;
    engine::Ref<UI::UIRawImageEx> icon_;
    engine::Ref<engine::Animator> anin_;
    // Loading from the start, so an icon that has not been set up yet counts as unfinished.
    LoadState state_ = LoadState::Loading;
    // By texture name; entries stay as long as the icon, so a returning speaker needs no second
    // load.
    std::unordered_map<std::string, engine::Ref<engine::Texture>> texCache_;
};

}
