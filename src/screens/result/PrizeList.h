#pragma once
#include "sound/Player.h"
#include "ui/lists/ScrollHolder.h"

namespace Pages::Frame::StageResult::SubPages::Reward {

// Opens what tells of a thing, over everything.
void openItemDetail(base::Hash id, int amount);
void closeItemDetail(); // it lies over all pages, and wouldn't go with this one

// What a battle has brought: tapping or holding a thing tells more of it.
template <class T>
class PrizeList : public Common::PageLayout::BaseHolders::ScrollHolderSingle<T> {
    using Single = Common::PageLayout::BaseHolders::ScrollHolderSingle<T>;

protected:
    void onTapped(const InputSystem::FingerInput::TappedParam& param,
                  Common::PageLayout::BaseHolders::InnerElemData* elem) override {
        Single::onTapped(param, elem);
        const auto info = this->infoOf(elem);
        if (!info) return;
        ::Sound::Player::playSE("button_positive");
        openItemDetail(info->id, info->amount);
    }
    void onHolding(const InputSystem::FingerInput::DraggedParam& param,
                   Common::PageLayout::BaseHolders::InnerElemData* elem) override {
        const auto info = this->infoOf(elem);
        if (!info || !param.isCompHoldFirst) return Single::onHolding(param, elem);
        this->haltControl();
        openItemDetail(info->id, info->amount);
    }
};

}
