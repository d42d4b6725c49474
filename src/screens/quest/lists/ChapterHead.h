#pragma once
#include "base/Hash.h"
#include "core/ComponentEx.h"
#include "screens/quest/QuestType.h"

namespace TexClusterForImage {
class ImageWithTexCluster;
class ManagerRoot;
}
namespace UI {
class UIFlipButton;
class UITextEx;
}

namespace Pages::Frame::QuestTop {
namespace FestaBtn {
class Handle;
}

namespace SubPages {

// What stands above the sections of a chapter: its name, its picture, how long it is there, and the ways beside it.
// What a page doesn't have is missing in its template.
struct ChapterHead {
    struct Chapter {
        const QuestType* questType;
        base::Hash id;
        int64_t expireAt = 0;
        int festaUnreadCnt = 0;
    };
    engine::Ref<::UI::UITextEx> title_, durationLbl_;
    engine::Ref<TexClusterForImage::ImageWithTexCluster> banner_;
    engine::Ref<engine::Object> durationRoot_;
    engine::Ref<::UI::UIFlipButton> shopBtn_, bingoBtn_;
    engine::Ref<FestaBtn::Handle> festaHndl_;

    void setup(TexClusterForImage::ManagerRoot* texManager, const Chapter& chapter);
    void fields(engine::Fields& f);

    // The music of a chapter; that of the page where it has none.
    static std::string bgmOf(const QuestType& questType, base::Hash chapter);
};

}

}
