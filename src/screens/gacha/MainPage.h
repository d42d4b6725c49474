#pragma once
#include "ui/pages/OpenParams.h"

namespace Pages::Frame::GachaTop {

class GachaManager;
class SubPageRoot;

// Where the player draws: the list of all gachas, one of them, and the movie of what she has won.
class MainPage : public PageBase {
public:
    using MainPageOpenParam = GachaTop::MainPageOpenParam;

    std::shared_ptr<GachaManager> GachaMngr;
    void setup() override;
    void destroyed() override;
    void fields(engine::Fields& f) override;

private:
    engine::Ref<SubPageRoot> subPageRoot_;
};

}
