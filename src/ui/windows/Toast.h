#pragma once
#include "ui/windows/MessageBody.h"
#include <array>
#include <string_view>

// Short messages over any screen, in three styles.
namespace Common::Toast {

enum class Mode { Normal = 0, Important = 1, Gorgeous = 2 };

class Body : public MessageBody {
public:
    void show(const std::string& text, float speed);
    void hide() { setup(); }
};

// One in each scene. What is to be shown waits for it.
class Root : public ComponentEx {
public:
    static engine::Ref<Root> Inst();
    // With the queue after all that wait there; else at once, in place of what is shown.
    static void show(Mode mode, std::string_view mes, bool withQueue);
    static void hideAll(); // the queue goes on

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showCore(Mode mode, const std::string& mes, float speed);
    static float getSpeed(size_t waiting); // many waiting ones go faster

    engine::Ref<Body> nmlPrefab_, impPrefab_, ggsPrefab_;
    std::array<engine::Ref<Body>, 3> bodies_; // by mode
};

void tell(std::string_view messageId); // a text of the tables, normal and at once

}
