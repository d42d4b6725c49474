#pragma once
#include "engine/Component.h"
#include "engine/Routine.h"

namespace engine {
class Text;
}
namespace FunctionUtil {
class FunctionBinder;
}
namespace Common::FennicScript {
class MirelFennicPlayerWrapper;
}

namespace Debug {

// Plays scripts from the bundle or from their texts, and writes what they note, with the frame. A line stands until it
// is tapped.
class ScriptPage : public engine::Component {
public:
    static constexpr const char* StartLabel = "START"; // the constant that names where sample_talk goes on
    static void bind(FunctionUtil::FunctionBinder& binder);

    ScriptPage();
    ~ScriptPage() override;
    void created() override;
    void immediateGui() override;
    void fields(engine::Fields& f) override;

private:
    engine::Routine play(std::string script);
    engine::Routine showLine(std::string text);
    engine::Routine showMovie();
    void note(const std::string& what);

    engine::Ref<engine::Text> report_;
    std::unique_ptr<Common::FennicScript::MirelFennicPlayerWrapper> player_;
    engine::Run run_;
    std::string line_; // that is shown
    bool isLocal_ = false;
    int64_t from_ = 0;
};

}
