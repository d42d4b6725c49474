/*
 * Loads eight effects one after another, places them in a grid, then replays them and throws
 * shells in an endless loop. The routine show() does the loading and keeps the beat, while
 * eachLateUpdate advances the bodies loaded so far by the frame time.
 */
#include "debug/LooksPage.h"
#include "app/Configs.h"
#include "assets/AssetPathConverterBase.h"
#include "assets/AsyncAssetLoader.h"
#include "assets/SceneResources.h"
#include "engine/Object.h"
#include "engine/Time.h"
#include "engine/Transform.h"
#include "engine/widgets/Text.h"
#include "gfx/effects/EffectBody.h"
#include "gfx/effects/ShellPtcl.h"

namespace Debug {

COMPONENT(LooksPage)

using Common::EffectBody;

void LooksPage::fields(engine::Fields& f) { f("report_", report_); }

void LooksPage::started() { start(show()); }

engine::Routine LooksPage::show() {
    constexpr const char* ids[] = {"eff1_0037_01", "eff1_0039_01", "eff1_0041_01", "eff1_0146_01",
                                   "eff1_0147_01", "eff1_0199_01", "eff1_1022_01", "eff1_1313_01"};
    for (const char* id : ids) {
        const auto source = co_await IO::AsyncAssetLoader::loadAssetBundleAssetAsync<engine::Object>(
            Configs::AssetPathConverter()->convertAssetBundlePath(id), id);
        engine::Object* made = engine::instantiate(source.get());
        const int place = int(effects_.size());
        auto* body = made->get<EffectBody>();
        // Two columns, filled row by row: place 3 gives column 1 and row 1, so x = 2.2 and y =
        // 1.8.
        body->LocalPosition({float(place % 2) * 4.4f - 2.2f, 5.2f - float(place / 2) * 3.4f, 14});
        body->setup([](EffectBody*) {});
        effects_.emplace_back(body);
    }
    report_->setText(std::to_string(effects_.size()) + " effects");
    auto* shells = engine::instantiate(SceneResources::load<engine::Object>("shellPtclBody").get())
                       ->get<Common::Fx::ShellPtcl::Root>();
    for (int beat = 0;; beat++) {
        // With 0.1 seconds a beat, the effects restart about once a second, while a shell is
        // thrown at each beat.
        if (beat % 10 == 0)
            for (const auto& body : effects_) body->playOneShot();
        shells->shot(beat % 3, {-1.2f, 0.4f, 6}, {0.5f, 1, 0}, 0.5f);
        co_await engine::seconds(0.1);
    }
}

void LooksPage::eachLateUpdate() {
    for (const auto& body : effects_) body->update(engine::Time::delta());
}

}
