/*
 * Makes the parameters for the two lists that ArmamentTopPage can open with; scenaList starts from
 * the result of charaList and adds to it.
 */
#include "ui/pages/OpenParams.h"
#include "user/UserStatus.h"

namespace Pages::Frame::ArmamentTop {

std::shared_ptr<BootupPageOpenParam> BootupPageOpenParam::charaList(bool isBack, BackPage backPage) {
    auto param = std::make_shared<BootupPageOpenParam>();
    param->firstPageBackType = backPage;
    param->isBack = isBack;
    return param;
}

std::shared_ptr<BootupPageOpenParam> BootupPageOpenParam::scenaList(base::Hash charaId, bool isBack,
                                                                    BackPage backPage) {
    auto param = charaList(isBack, backPage);
    param->firstPageType = FirstPageType::ScenarioList;
    // For an id that isn't in the user's list charaData stays null, although firstPageType already
    // says ScenarioList.
    if (auto* chara = UserStatus::Instance()->characterList.find(charaId)) param->charaData = *chara;
    return param;
}

}
