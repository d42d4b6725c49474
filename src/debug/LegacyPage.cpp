/*
 * Draws immediate-mode buttons that start a named script, switch where the scripts come from or
 * clear the player. Each start builds a new player, and what the script notes is appended to the
 * report.
 */
#include "debug/LegacyPage.h"
#include "app/Configs.h"
#include "engine/widgets/Gui.h"
#include "engine/widgets/Text.h"
#include "scenario/legacy/Layouter.h"

namespace Debug {

COMPONENT(LegacyPage)

using engine::Gui;

LegacyPage::LegacyPage() = default;
// Defined here and not in the header, which only declares LayouterPlayer: unique_ptr must see the
// whole type to delete it.
LegacyPage::~LegacyPage() = default;

void LegacyPage::fields(engine::Fields& f) { f("report_", report_); }

void LegacyPage::note(const std::string& what) { report_->setText(report_->text() + what + "\n"); }

void LegacyPage::immediateGui() {
    constexpr const char* scripts[] = {"room_main", "room_fails", "room_nobody"};
    for (int i = 0; i < 3; ++i)
        if (Gui::button({20.f + 230.f * float(i), 1210, 220, 60}, scripts[i])) play(scripts[i]);
    if (Gui::button({20, 1140, 220, 60}, isLocal_ ? "from texts" : "from the bundle")) isLocal_ = !isLocal_;
    if (Gui::button({250, 1140, 220, 60}, "clear") && player_) player_->clear();
}

void LegacyPage::play(const std::string& script) {
    using Target = Configs::LoadTarget;
    Configs::setLoadTargets(Target::Server, Target::Server, isLocal_ ? Target::Local : Target::Server);
    report_->setText("");
    player_ = nullptr; // with its layout
    player_ = std::make_unique<Script::LayouterPlayer>();
    player_->setup(false, false, true);
    // Bound before play, so that a script can call it from its first line.
    player_->CurrentEnvironment()->Functions().bind("note", [this](std::string what) { note(what); });
    player_->play(script, [this] { note("over"); });
}

}
