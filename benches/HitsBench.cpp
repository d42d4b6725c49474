/*
 * Times hit tests and frames on one large page: unchanged, with one new text, and drawn. Each
 * benchmark builds its own BigPage, whose constructor ends with a frame, so the first frame of the
 * new objects isn't timed.
 */
#include "benches/Bench.h"
#include "engine/World.h"
#include "engine/machine/Screen.h"
#include "engine/widgets/EventSystem.h"
#include "engine/widgets/Image.h"
#include "engine/widgets/Text.h"

using namespace engine;

namespace {

// A page of 1,000 graphics in 50 groups.
struct BigPage {
    World world;
    Text* text = nullptr;
    BigPage() {
        Object* canvas = Object::createRect("Canvas");
        canvas->add<Canvas>();
        for (int i = 0; i < 50; ++i) {
            Object* group = Object::createRect("Group", canvas->transform());
            group->add<CanvasGroup>();
            for (int k = 0; k < 20; ++k) {
                Object* object = Object::createRect("Widget", group->transform());
                // Widgets stand 30 apart across and 24 down but measure 28 by 20, so neighbours
                // don't overlap.
                object->rect()->setAnchoredPosition({float(k * 30 - 300), float(i * 24 - 600)});
                object->rect()->setSizeDelta({28, 20});
                if (k % 2)
                    object->add<Image>();
                else
                    (text = object->add<Text>())->setText(std::to_string(i * k));
            }
        }
        Object::create("EventSystem")->add<EventSystem>();
        world.frame();
    }
};

}

BENCH(hits) {
    BigPage page;
    std::vector<Hit> hits;
    bench::measure("hits", [&] {
        EventSystem::current()->hitAll({360, 640}, hits);
        bench::keep(hits);
    });
}

BENCH(page) {
    BigPage page;
    bench::measure("page-unchanged", [&] { page.world.frame(); });
    int i = 0;
    bench::measure("page-one-text", [&] {
        // Counting up gives a different string in each run, so the text really changes.
        page.text->setText(std::to_string(++i));
        page.world.frame();
    });
    Screen::setDrawn(true);
    bench::measure("page-drawn", [&] {
        page.world.frame();
        uint8_t texel[4]; // waits until all of it is drawn
        gpu::readBack(Screen::target(), 0, 0, 1, 1, texel);
        bench::keep(texel);
    });
    // The setting is static and would otherwise stay on for benchmarks that run later.
    Screen::setDrawn(false);
}
