#pragma once
#include "engine/Component.h"
#include <vector>

// Stands in every scene: sets the process up once, and sees to it that errors find somebody. In the game scenes it also
// wakes what the scene has held back, and covers the screen until the scene's assets are there.
class GameInitializer : public engine::Component {
public:
    static bool IsResourceLoadScene();
    static void setup();
    static void showLoadingIcon();

    void created() override;
    void started() override;
    void fields(engine::Fields& f) override;

private:
    std::vector<engine::Ref<engine::Object>> reactiveObjects_;
};
