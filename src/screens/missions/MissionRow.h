#pragma once
#include "base/Hash.h"
#include "engine/Fields.h"
#include "engine/Ref.h"
#include <functional>
#include <string>

namespace UI {
class UIButtonEx;
class UIImageEx;
class UITextEx;
}
namespace engine {
class Object;
class RectTransform;
}

namespace Common::MissionWin {

enum class MissionRewardStatus { NotAchieve = 0, Achive = 1, Recieved = 2 };

// What the rows of daily missions and those of achievements show alike.
struct MissionRow {
    engine::Ref<::UI::UITextEx> descLbl_, progressLbl_, amount_, remain_;
    engine::Ref<engine::Object> achieveBgDone_, icon_, new_, clear_;
    engine::Ref<::UI::UIImageEx> progressBase_, progressBar_;

    void show(const std::string& desc, int64_t amount, MissionRewardStatus status);
    void showProgress(float share, int64_t done, int64_t goal);
    void fields(engine::Fields& f);
};

// Whether the player can't hold more of it. Equal to the most is fine.
bool isOverResource(base::Hash catId, int64_t amount);
engine::RectTransform* firstFrame(); // where the windows' own dialogs open
void tellInFrame(const std::string& text, std::function<void()> onOk = {}, bool mayGoBack = true);

}
