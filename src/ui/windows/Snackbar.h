#pragma once
#include "ui/windows/MessageBody.h"
#include <string_view>

// A line at the lower edge of the screen.
namespace Common::Snackbar {

class Body : public MessageBody {
public:
    void hide(); // from the next update on
};

// One in each scene. What is to be shown waits for it.
class Root : public ComponentEx {
public:
    static engine::Ref<Root> Inst();
    // With the queue after all that wait there; else at once, in place of what is shown.
    static void show(std::string_view mes, bool withQueue);

    void created() override;
    void eachUpdate() override;
    void fields(engine::Fields& f) override;

private:
    void showCore(const std::string& mes);

    engine::Ref<Body> bodyPrefab_, body_;
};

}
