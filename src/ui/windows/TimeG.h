#pragma once
#include "engine/Ref.h"
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace engine {
class Object;
class RectTransform;
class Text;
}

// Offers that begin and end. Times are seconds since 1970; 0 means that there is no end.
namespace Common::TimeG {

class ExpireChecker {
public:
    static bool isExpire(std::optional<int64_t> expireAt); // not yet in the last second itself
    // What is left, for players. Empty without an end, and for one that is more than a year away.
    static std::string getRemDuraStr(int64_t expireAt);
    // Tells the player that it is over. Without a parent it stands in front of all pages.
    static void openEndedDiag(std::function<void()> action, engine::RectTransform* parent = nullptr);
};

// Keeps a label on what is left, and shows its root only while there is something to say.
class ExpireLabelUpdater {
public:
    void setup(engine::Object* root, engine::Text* label, int64_t expireAt);
    void refresh();
    void update(float dt); // each frame

private:
    engine::Ref<engine::Object> Root;
    engine::Ref<engine::Text> Label;
    int64_t ExpireAt = 0;
    float tCnt_ = 0;
};

class StartChecker {
public:
    static bool isStart(const std::string& startAt); // a date of the tables, in Japan time; an empty one has passed
};

}
