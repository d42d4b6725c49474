/*
 * Declares the pop that lists the contents of the next reward; setup hands it the texture manager
 * once, and refresh may then be called as often as the reward changes.
 */
#pragma once
#include "core/ComponentEx.h"
#include "net/webapi/records/CommonEvent.h"
#include "net/webapi/records/CommonReward.h"

namespace Common::CatalogIcon {
class AutoHandler;
}
namespace TexClusterForImage {
class ManagerRoot;
}

namespace Pages::Frame::QuestTop::SubPages::FestaTop {

// What the next reward holds, side by side. Episodes stand first, as one icon.
class RewardPop : public ComponentEx {
public:
    using Next = WebApi::Decoder::CommonUserFestaType::NextRewardType;
    // Must come before refresh, which passes this pointer on to each icon it makes.
    void setup(TexClusterForImage::ManagerRoot* texMngr) { texMngr_ = texMngr; }
    void refresh(const Next& rewards);
    void fields(engine::Fields& f) override;

private:
    engine::Ref<Common::CatalogIcon::AutoHandler> elemTemplate_;
    engine::Ref<engine::Object> scenaIcon_, compIcon_;
    engine::Ref<engine::RectTransform> elemParent_;
    // Step from one icon to the next, and the share of each in the total width.
    float elemW_ = 100;
    TexClusterForImage::ManagerRoot* texMngr_ = nullptr;
    // The icons of the last refresh, kept so that the next one can destroy them.
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> elem_;
};

}
