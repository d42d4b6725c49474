/*
 * Leaves a row of after-images behind a moving avatar. At each interval play bakes her solid
 * renderers into one mesh and hands it to a clone from the pool, unless time stands, no clone is
 * free or she has hardly moved. Each image then runs on a stream of its own, beside the one that
 * makes them.
 */
#include "battle/cameras/TransAmCloneDischarger.h"
#include "avatar/MirelAvatarProvider.h"
#include "battle/cameras/BattleCameraSwitcher.h"
#include "battle/cameras/EffectPool.h"
#include "battle/cameras/LiveCameraCtrl.h"
#include "battle/cameras/LiveCameraManager.h"
#include "core/time/AppTime.h"
#include "engine/drawing/Material.h"
#include "engine/drawing/Renderer.h"
#include "gfx/bodies/SkinMeshUtility.h"

using Common::Avatar::MirelAvatarProvider;
using engine::Ref;

constexpr float Apart = 0.25f; // m: images of who stands still would lie on each other, and add up to a white one

// Wings and blades of light would hide her shape.
static bool leavesImage(const Ref<engine::Renderer>& renderer) {
    // A missing material rules the renderer out, but one with no materials at all passes, since
    // all_of holds for an empty list.
    return renderer && std::ranges::all_of(renderer->sharedMaterials(), [](const Ref<engine::Material>& material) {
               return material && material->writesDepth();
           });
}

// The middle of her body, whatever it does.
static engine::Vector3 placeOf(const std::vector<Ref<engine::Renderer>>& body) {
    // The mean of the bone positions, so a swung arm moves it little. A bone used by several parts
    // counts once for each of them.
    engine::Vector3 sum;
    float count = 0;
    for (const Ref<engine::Renderer>& part : body)
        if (const auto* skin = dynamic_cast<const engine::SkinnedMeshRenderer*>(part.get()))
            for (const Ref<engine::Transform>& bone : skin->bones())
                if (bone) sum += bone->position(), ++count;
    return count > 0 ? sum / count : sum;
}

TransAmCloneDischarger::Done TransAmCloneDischarger::setup(engine::Transform* root) {
    return loadEffectPool<TransAmClone>("eff_trans_am_01", root, [](TransAmClone& clone) { clone.setup(); }, pool_);
}

TransAmCloneDischarger::Done TransAmCloneDischarger::play(MirelAvatarProvider* avatar, TransAmEffectType effType,
                                                          engine::Colour color, Times times, StopHandle stop) {
    // Where the last image was made; empty before the first, which is therefore made wherever she
    // is. It is shared because the lambda that writes it gets copied into the stream.
    const auto last = std::make_shared<std::optional<engine::Vector3>>();
    const auto show = [=, pool = pool_, avatar = Ref<MirelAvatarProvider>(avatar)] {
        if (!avatar || Common::AppTime::DeltaTime() <= 0 || pool->FreeCount() == 0) return;
        std::vector<Ref<engine::Renderer>> solid;
        std::ranges::copy_if(avatar->AllRenderers(), std::back_inserter(solid), leavesImage);
        const auto* cameras = BattleCameraSwitcher::Instance();
        auto* film =
            cameras && cameras->getLiveCameraManager() ? cameras->getLiveCameraManager()->LiveCamtrl() : nullptr;
        // Has to come before the place is measured and the mesh baked, as both read her bones and
        // renderers. putBackFigures follows before the return below, so that a failed bake doesn't
        // leave the film's figures changed.
        if (film) film->showHer(); // they are left where a film shows her
        const engine::Vector3 place = placeOf(solid);
        // Measured from the last image, not the last tick: at 0.1 m a tick, those at 0.1 and 0.2
        // are skipped and the one at 0.3 is made.
        const bool isApart = !*last || distance(**last, place) >= Apart;
        Ref<engine::Mesh> mesh;
        if (isApart) mesh = Core::Mesh::SkinMeshUtility::createCombineBakeMesh(solid, true).first;
        if (film) film->putBackFigures();
        if (!mesh) return;
        *last = place;
        TransAmClone* clone = pool->alloc();
        giveBack(pool, clone, clone->play(mesh, effType, color, times.keep, stop).bindTo(*avatar)).subscribe();
    };
    return engine::interval(times.interval, times.interval)
        .doOnValue([show](int64_t) { show(); })
        .takeWhile([pool = pool_, stop](int64_t) { return !pool->List().empty() && !(stop && stop->IsDisposed()); })
        .asUnit()
        .bindTo(*avatar);
}

void TransAmCloneDischarger::stopAll() { stopEffects(pool_); }
