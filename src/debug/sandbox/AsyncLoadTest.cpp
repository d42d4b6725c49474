/*
 * Loads the same few pictures singly, in turn, side by side, in a routine and by callbacks, to
 * compare the ways. Stream loads go through track and the callback chain stores its own handle, so
 * both can be cancelled by cancel_; the routine is stopped separately. Most ways begin with clear,
 * which empties the images and ends the load before.
 */
#include "debug/sandbox/AsyncLoadTest.h"
#include "assets/SceneResources.h"
#include "base/Format.h"
#include "core/DefaultGUI.h"
#include "engine/Time.h"
#include "engine/widgets/Gui.h"

namespace Sandbox {

using engine::Gui;

// --- what all three share

bool AsyncLoadTestBase::button(const char* name) { return Gui::button(name, {Gui::minHeight(48)}); }

void AsyncLoadTestBase::clear() {
    for (const auto& image : imgaes_) image->setTexture(nullptr);
    // cancel_ is emptied before the old load is disposed, so whatever runs during the disposal
    // finds no load there.
    std::exchange(cancel_, {}).dispose();
}

void AsyncLoadTestBase::immediateGui() {
    Diagnostics::DefaultGUI::noticeUpdateVariableScreenByOnGUI();
    const bool isLoading = SceneResources::IsLoading();
    Gui::beginArea({4, 0, 256, 512});
    Gui::label(base::format("Status:{0} frame:{1}", isLoading ? "読込中" : "完了", engine::Time::frame()));
    if (button("読み込みキャンセル")) {
        std::exchange(cancel_, {}).dispose();
        // A routine isn't held in cancel_, so disposing that alone would leave loadInRoutine
        // running. Pictures already shown stay, unlike after clear.
        stopRoutines();
    }
    // No new way can be started from here while something is still loading.
    if (!isLoading) showButtons();
    Gui::endArea();
}

// --- from the scene's own bundles

class AsyncLoadTest : public AsyncLoadTestBase {
    static constexpr const char* assetNames_g[] = {"font_oru_01_00", "font_oru_02_00", "font_oru_03_00"};
    using Load = engine::Stream<Texture>;

    static Load load(size_t i) {
        // When no load can be had, an empty stream stands in, so callers needn't check.
        return SceneResources::loadAsync<engine::Texture>(assetNames_g[i]).value_or(Load::empty());
    }
    static std::vector<Load> loadAll() { return {load(0), load(1), load(2)}; }

    void showButtons() override {
        if (button("消去")) clear();
        if (button("単一読み込み")) {
            clear();
            track<Texture>(load(0), [this](const Texture& texture) { show(0, texture); });
        }
        if (button("複数読み込み[逐次]")) showInTurn(engine::concat(loadAll()));
        if (button("複数読み込み[並行]")) showInTurn(engine::merge(loadAll()));
        if (button("複数読み込み[並行]+[同期]")) {
            clear();
            // Nothing is shown until all three are there.
            track<std::vector<Texture>>(engine::whenAll(loadAll()), [this](const std::vector<Texture>& all) {
                for (size_t i = 0; i < all.size(); ++i) show(i, all[i]);
            });
        }
        if (button("コールーチンと組み合わせ")) start(loadInRoutine());
        if (button("複数読み込み[逐次] callback型")) {
            clear();
            loadFrom(0);
        }
        if (button("エラー発生")) {
            clear();
            // Place 10 is out of range for three images, so at() in show throws once the picture
            // has come.
            track<Texture>(load(0), [this](const Texture& texture) { show(10, texture); });
        }
    }

    // The first one that comes goes to the first place.
    void showInTurn(const Load& textures) {
        clear();
        // Numbers 0, 1 and 2 are paired with the pictures as they arrive. In the parallel case the
        // third name can therefore land in place 0.
        track<std::pair<Texture, int>>(textures.zip(engine::range(0, 3)), [this](const std::pair<Texture, int>& each) {
            show(size_t(each.second), each.first);
        });
    }

    engine::Routine loadInRoutine() {
        clear();
        for (size_t i = 0; i < std::size(assetNames_g); ++i) show(i, co_await load(i));
    }

    void loadFrom(size_t i) {
        if (i == std::size(assetNames_g)) return void(cancel_ = {});
        // A load may call back before loadAsync returns. If load 0 does, its step is 1 but the
        // nested call has raised steps_ to 2, so the older handle doesn't overwrite that of load
        // 1.
        const int step = ++steps_;
        const auto handle =
            SceneResources::loadAsync(assetNames_g[i], typeid(engine::Texture), [this, i](const auto& asset) {
                show(i, dynamic_cast<engine::Texture*>(asset.get()));
                loadFrom(i + 1);
            });
        if (handle && step == steps_) cancel_ = *handle; // else it came at once, and the next one runs
    }

    int steps_ = 0;
};

}

COMPONENT(Sandbox::AsyncLoadTest)
