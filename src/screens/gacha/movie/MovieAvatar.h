#pragma once
#include "engine/Ref.h"
#include "engine/Stream.h"
#include <memory>
#include <string>
#include <vector>

namespace UserData {
class Chara;
}
namespace engine {
class Transform;
}

namespace Pages::Frame::GachaTop::SubPages::Movie {

// Who presents the prizes: one character is seen, and the next one loads meanwhile.
class Avatar {
public:
    using Names = std::vector<std::string>;
    enum class LoadingState { None, Loading, Loaded };

    Avatar();
    ~Avatar();
    LoadingState CurLoadingState() const;
    // `completion` runs in any case; who doesn't arrive is reported.
    void load(std::shared_ptr<UserData::Chara> chara, std::function<void()> completion, const Names& motions);
    void switchModel(engine::Transform* parent); // the one that waits takes the place of the other
    void setMotion(const std::string& name, bool fade);
    void playLipSync(const std::string& text);
    void update();

private:
    class Body;
    void cleanupVoice();

    std::shared_ptr<Body> body_, nextBody_;
    engine::Serial ldHndl_, lipSync_;
};

}
