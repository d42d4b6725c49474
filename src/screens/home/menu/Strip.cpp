#include "screens/home/menu/Strip.h"
#include "ui/pages/StandIn.h"

namespace Pages::Frame::HomeTop::Menu::Strip {

using Common::FullscreenWindow::StandIn;

void showPresent(base::Hash, std::function<void(base::Hash, int)>, Cancel onCancel) {
    StandIn::show("Presents", std::move(onCancel));
}
void showCostume(std::shared_ptr<UserData::Chara>, std::function<void(bool)>, std::function<void(bool)>,
                 std::function<void(bool)> onCancel) {
    StandIn::show("Costumes", [onCancel] { onCancel(false); });
}
void showCharacter(base::Hash, std::function<void(std::shared_ptr<UserData::Chara>)>, Cancel onCancel) {
    StandIn::show("Characters", std::move(onCancel));
}

}
