/*
 * Draws one frame with text, a mask and a radial gauge and saves it as a PNG to be looked at; it
 * compares nothing. The fixture sets up a canvas on a screen of 720 by 1280, and make places each
 * graphic.
 */
#include "engine/Image.h"
#include "engine/Object.h"
#include "engine/Screen.h"
#include "engine/Text.h"
#include "engine/World.h"
#include <fstream>
#include <gtest/gtest.h>

using namespace engine;

namespace {

struct GraphicTest : testing::Test {
    // Declared before canvas, so the world exists when createRect runs.
    World world;
    Object* canvas = Object::createRect("Canvas");
    void SetUp() override {
        Screen::setResolution(720, 1280);
        canvas->add<Canvas>();
    }
    template <class T>
    T* make(const char* name, Rect rect, Transform* parent = nullptr) {
        Object* object = Object::createRect(name, parent ? parent : canvas->transform());
        T* made = object->add<T>();
        // Anchors and pivot at the lower left make the position below the rect's own corner.
        object->rect()->setAnchors({0, 0}, {0, 0});
        object->rect()->setPivot({0, 0});
        object->rect()->setSizeDelta(rect.size());
        object->rect()->setAnchoredPosition(rect.min());
        return made;
    }
};

TEST_F(GraphicTest, Looks) {
    make<Image>("Back", {0, 0, 720, 1280})->setColour({0.1f, 0.15f, 0.3f, 1});
    auto* text = make<Text>("Text", {40, 900, 400, 300});
    text->setText("Hello <b>bold</b> <color=#ff8030>colour</color> <i>slanted</i> <size=40>big</size>\n"
                  "日本語の文章は、どこでも改行できます。【★】");
    auto* mask = make<Image>("Mask", {40, 500, 300, 200});
    mask->object()->add<Mask>();
    mask->setColour({1, 1, 1, 0.3f});
    // Sticks out of the mask by 40 on the left and 100 at the top, so there is something to cut.
    make<Image>("Inside", {-40, 100, 200, 200}, mask->transform())->setColour({1, 0.3f, 0.2f, 1});
    auto* gauge = make<Image>("Gauge", {400, 500, 200, 200});
    gauge->setType(ImageType::Filled);
    gauge->setFillMethod(FillMethod::Radial);
    gauge->setFillAmount(0.6f);
    world.frame();
    auto png = writePng(Screen::picture());
    std::ofstream("/tmp/first.png", std::ios::binary).write(reinterpret_cast<const char*>(png.data()), std::streamsize(png.size()));
}

}
