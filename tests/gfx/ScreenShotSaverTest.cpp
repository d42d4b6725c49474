/*
 * Saves the screen and the frames of a sprite sheet as PNG files and looks for them in the
 * pictures folder. Saving takes some frames, so the files are checked only after the world has run
 * on.
 */
#include "gfx/ScreenShotSaver.h"
#include "engine/World.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Picture.h"
#include "engine/files/Files.h"
#include "gfx/CaptureSpriteSheetBuilder.h"
#include "tests/engine/Page.h"

using namespace engine;

TEST_F(Page, PicturesOfTheScreenStayInTheirFolder) {
    const std::string folder = Files::persistentPath() + "/pictures/";
    bool isSaved = false;
    // Only the last part of the path counts: the steps upwards and the foreign folder are dropped,
    // leaving shot.png.
    Fx::ScreenShotSaver::saveAsObservable("../../elsewhere/shot.png", false).subscribe([&](Unit) { isSaved = true; });
    world.frames(2);
    EXPECT_TRUE(isSaved);
    const auto file = Files::read(folder + "shot.png");
    ASSERT_TRUE(file);
    EXPECT_EQ(readPicture(*file).at(0, 0)[3], 255);

    auto* sheet = Object::create("Camera")->add<Core::Fx::CaptureSpriteSheetBuilder>();
    // The switch is found by its name as a field, and setting it starts the saving; two frames
    // then give img0 and img1.
    const FieldPath isSaving = findField(*sheet, "isSava_");
    *static_cast<bool*>(isSaving.value) = true;
    world.frames(2);
    EXPECT_TRUE(Files::exists(folder + "img0.png"));
    EXPECT_TRUE(Files::exists(folder + "img1.png"));
}
