#pragma once
#include "screens/frontier/MapPanels.h"
#include "ui/SimpleWindow.h"

namespace Pages::Frame::QuestTop::SubPages::FrontierMap {

// One of the things that a full gauge brings.
struct Gift {
    base::Hash item;
    std::string name;
    int index; // by which the server knows it
};

// The player has to take one of them.
class GiftWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    // Gives its index when the window is gone.
    static engine::Stream<int> choose(TexClusterForImage::ManagerRoot* texManager, std::vector<Gift> gifts);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texManager, const std::vector<Gift>& gifts,
               const std::function<void(int)>& onChosen);
    void confirm(int index, const std::string& name, const std::function<void(int)>& onChosen);

    std::vector<engine::Ref<RewardIcon>> icons_;
    std::vector<engine::Ref<::UI::UIButtonEx>> buttons_;
};

// A hex that is skipped for tickets: one of the player's parties goes there for her.
class SkipPartyWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    static void create(TexClusterForImage::ManagerRoot* texManager, int64_t tickets, std::function<void()> onSubmit);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texManager, int64_t tickets, const std::function<void()>& onSubmit);
    void show(int party); // which is the chosen one from then on

    engine::Ref<::UI::UITextEx> desc_, name_;
    std::vector<engine::Ref<Common::CatalogIcon::AutoHandler>> faces_;
    engine::Ref<::UI::UIButtonEx> previousButton_, nextButton_, editButton_, goButton_, closeButton_;
};

// What a map brings, and how to leave it before its end.
class MapInfoWin : public Sub::UI::SimpleWindow::BodyBase {
public:
    using OnSkip = std::function<void(bool withGold)>;
    static void create(TexClusterForImage::ManagerRoot* texManager, const std::shared_ptr<const MapData>& map,
                       OnSkip onSkip);
    void fields(engine::Fields& f) override;

private:
    void setup(TexClusterForImage::ManagerRoot* texManager, const MapData& map, const OnSkip& onSkip);

    engine::Ref<::UI::UITextEx> name_, rest_;
    std::vector<engine::Ref<RewardIcon>> clearRewards_, completeRewards_;
    engine::Ref<engine::Object> skipRoot_;
    engine::Ref<::UI::UIButtonEx> goldButton_, gemButton_, closeButton_;
};

}
