/*
 * Declares the emitter of damage numbers: setup fills the pool, emit shows one hit from it, and
 * onRevemo empties it.
 */
#pragma once
#include "core/containers/GameObjPool.h"
#include "engine/Fields.h"
#include "engine/Math.h"
#include "engine/Stream.h"
#include <optional>

namespace Common::AttrTextColor {
class AttrParam;
}

namespace BattleUI {

enum class ResistType : int;
enum class UIDamageType : int { Normal, Player, Critical, Recover };
class UIDamage;

// The numbers of hits, 18 at a time.
class UIDamageCtrl {
public:
    using Type = UIDamageType;
    static constexpr int POOL_CAPACITY = 18;

    struct Emission {
        engine::Transform* node = nullptr; // null: it stays at the place
        float value = 0;
        // Also the index into colors_; Player makes the number start lower, as there is no panel
        // to clear.
        UIDamageType type{};
        ResistType resist{};
        // Fixes side and offset, and is read only with a node; at a fixed place play draws its
        // own.
        uint32_t seed = 0;
        std::optional<uint8_t> attribute = {};
        engine::Vector3 place = {};
    };

    engine::Stream<engine::Unit> setup(engine::Transform* root);
    void emit(const Emission& hit);
    void onRevemo();

    void fields(engine::Fields& f);

private:
    float scaleOf(ResistType resist) const;

    engine::Ref<UIDamage> template_;
    std::vector<engine::Colour> colors_; // by type
    engine::Ref<Common::AttrTextColor::AttrParam> attrParam_;
    // These values stay in use if setup finds no battle.
    float noramlScale_ = 1, weaknessScale_ = 2, toleranceScale_ = 0.5f;
    std::shared_ptr<Container::GameObjPool<UIDamage>> pool_;
};

}
