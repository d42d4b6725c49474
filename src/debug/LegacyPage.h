#pragma once
#include "engine/Component.h"

namespace engine {
class Text;
}
namespace Script {
class LayouterPlayer;
}

namespace Debug {

// Plays scripts of the first language from the bundle or from their texts, and writes what they note.
class LegacyPage : public engine::Component {
public:
    LegacyPage();
    ~LegacyPage() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    void play(const std::string& script);
    void note(const std::string& what);

    engine::Ref<engine::Text> report_;
    std::unique_ptr<Script::LayouterPlayer> player_;
    bool isLocal_ = false;
};

}
