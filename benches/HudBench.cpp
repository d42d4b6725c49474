/*
 * Compares a frame of the game's own battle display, made from its bundles, with similar shapes
 * drawn through Dear ImGui. Ours keeps its objects and changes them in each step, while Immediate
 * lists all its shapes anew. Both take positions and bar lengths from wayOf and shareOf and count
 * their own frames, so they follow the same kind of motion.
 */
#include "assets/Loader.h"
#include "battle/hud/BarAnim.h"
#include "benches/Bench.h"
#include "benches/ImmediateGui.h"
#include "engine/RectTransform.h"
#include "engine/World.h"
#include "engine/files/Bundle.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/Canvas.h"
#include "launcher/LocalServer.h"
#include "tests/tools/TestParameters.h"
#include "ui/text/NumericText.h"
#include <cmath>

using engine::Vector2;

// A frame of a full battle display, in which everything moves: markers on 32 enemies, four cursors with numbers and
// bars, the numbers of 18 hits, and 16 bars.
static constexpr int markers = 32, cursors = 4, numbers = 18, bars = 16;

// The index spreads the items along the path and the frame moves them on. x stays within 300 and y
// within 400 of the middle; index 0 at frame 0 gives {300, 0}.
static Vector2 wayOf(int index, int frame) {
    const float angle = float(index) * 0.7f + float(frame) * 0.02f;
    return {300 * std::cos(angle), 400 * std::sin(angle * 1.3f)};
}
// Stays between 0 and 1, starting from 0.5 when index and frame are both 0.
static float shareOf(int index, int frame) { return 0.5f + 0.5f * std::sin(float(index + frame) * 0.05f); }

namespace {

struct Ours {
    // Declared first, so the world exists before the bundles and objects and is destroyed after
    // the bundles.
    engine::World world;
    engine::Ref<engine::Bundle> shared, battle;
    engine::Object* canvas = nullptr;
    std::vector<engine::RectTransform*> places;
    std::vector<UI::NumericText::Root*> texts;
    std::vector<BattleUI::BarAnimBase*> gauges;
    int frame = 0;

    static engine::Ref<engine::Bundle> open(const char* folder, const char* name) {
        return engine::Bundle::open(LocalServer::world() / "assets" / folder /
                                    (IO::Loader::getHashFileName(name) + ".bundle"));
    }
    void add(const char* name, int count) {
        const auto source = battle->load<engine::Object>(name);
        for (int i = 0; i < count; ++i) {
            engine::Object* made = engine::instantiate(source.get(), canvas->transform());
            made->setActive(true);
            places.push_back(made->rect());
            // One copy may hold several texts or bars, so they are gathered here once and step()
            // needn't search. The plain pointers rely on the copies staying alive as long as the
            // lists.
            for (auto* text : made->getAllInChildren<UI::NumericText::Root>()) texts.push_back(text);
            for (auto* bar : made->getAllInChildren<BattleUI::BarAnimBase>()) gauges.push_back(bar);
        }
    }
    Ours() {
        useTestParameters();
        engine::Screen::setResolution(720, 1280);
        engine::Resources::open(LocalServer::world() / "packaged.bundle");
        // Nothing is loaded from shared directly; the member keeps a reference to the bundle while
        // the display exists.
        shared = open("common/Android/hd", "sharedAssets");
        battle = open("rev/Android/jp/assets/scene", "battleAssets");
        canvas = engine::Object::createRect("Canvas");
        canvas->add<engine::Canvas>();
        add("hud/HudMarker", markers);
        add("hud/HudLock", cursors);
        add("hud/HudDamage", numbers);
        add("hud/HudBar", bars);
        // Ten steps run before the timing, so the first frames of the new objects don't count.
        for (int i = 0; i < 10; ++i) step();
    }
    void step() {
        ++frame;
        for (size_t i = 0; i < places.size(); ++i) places[i]->setAnchoredPosition(wayOf(int(i), frame));
        // Values stay from 0 to 999 and change in each step: text 3 at frame 10 shows 10 + 111 =
        // 121.
        for (size_t i = 0; i < texts.size(); ++i) texts[i]->setValue((frame + int(i) * 37) % 1000, true);
        for (size_t i = 0; i < gauges.size(); ++i) gauges[i]->setRatio(shareOf(int(i), frame));
        world.frame();
    }
};

// The same shapes, as its manual shows them: words with a rim are drawn nine times.
struct Immediate : ImmediateGui {
    int frame = 0;

    static void text(ImDrawList& list, ImVec2 at, int value) {
        char digits[16];
        const int length = std::snprintf(digits, sizeof digits, "%d", value);
        // Eight dark copies, about 45 degrees apart and 3 pixels out, form the rim. The white one
        // has to come last to lie on top.
        for (int i = 0; i < 8; ++i) {
            const float angle = float(i) * 0.785f;
            list.AddText(nullptr, 26, {at.x + 3 * std::cos(angle), at.y + 3 * std::sin(angle)},
                         IM_COL32(13, 21, 36, 255), digits, digits + length);
        }
        list.AddText(nullptr, 26, at, IM_COL32_WHITE, digits, digits + length);
    }
    static void bar(ImDrawList& list, ImVec2 at, float share) {
        list.AddRectFilled(at, {at.x + 232, at.y + 14}, IM_COL32(13, 21, 36, 255));
        // An edge of 3 pixels leaves 226 by 8 for the filling, so a share of 0.5 is 113 wide.
        list.AddRectFilled({at.x + 3, at.y + 3}, {at.x + 3 + 226 * share, at.y + 11}, IM_COL32(98, 217, 160, 255));
    }
    void step() {
        ++frame;
        ImGui::NewFrame();
        ImDrawList& list = *ImGui::GetBackgroundDrawList();
        // The font's texture serves as the picture too, so images and text need no change of
        // texture between them.
        ImTextureID picture = ImGui::GetIO().Fonts->TexID;
        const auto image = [&](ImVec2 at, float size) {
            list.AddImage(picture, {at.x - size / 2, at.y - size / 2}, {at.x + size / 2, at.y + size / 2});
        };
        for (int i = 0; i < markers + cursors + numbers + bars; ++i) {
            const Vector2 way = wayOf(i, frame);
            // wayOf counts from the middle of a 720 by 1280 screen with y upwards; ImGui counts
            // from the top left with y downwards, hence the minus.
            const ImVec2 at{360 + way.x, 640 - way.y};
            // The index is split in the order of the counts: 0 to 31 are markers, 32 to 35
            // cursors, 36 to 53 numbers and 54 to 69 bars.
            const int kind = i < markers ? 0 : i < markers + cursors ? 1 : i < markers + cursors + numbers ? 2 : 3;
            if (kind == 0) image(at, 34);
            if (kind == 1)
                for (const float size : {128.f, 168.f, 168.f, 168.f}) image(at, size);
            if (kind == 1 || kind == 2) text(list, at, (frame + i * 37) % 1000);
            if (kind == 1 || kind == 3) bar(list, at, shareOf(i, frame));
        }
        // Render ends the frame; GetDrawData is valid only after it and until the next NewFrame.
        ImGui::Render();
        bench::keep(ImGui::GetDrawData()->TotalVtxCount);
    }
};

}

BENCH(hud) {
    Ours ours;
    Immediate immediate;
    bench::compare("hud", [&] { ours.step(); }, {{"imgui", [&] { immediate.step(); }}});
}
