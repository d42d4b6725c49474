/*
 * Defines two static Way entries, each a name with a lambda that opens one editor of the battle
 * display on demand.
 */
#include "app/Game.h"
#include "app/OptionParameters.h"
#include "battle/hud/buttons/KeyBindListWindow.h"
#include "battle/hud/editor/BuilderHandler.h"
#include "core/Singleton.h"
#include "ui/pages/Way.h"

// The editors of the battle's display, without the way through the options.
namespace Debug {

using Way = Pages::Way;

static const Way layout{"Layout", [] {
                            using Common::FullscreenWindow::RootFrame;
                            Singleton<Config::OptionParameters>::Instance()->IsBattleUIArrange = true;
                            // getOrAdd reuses a handler that is already on the Game object, so
                            // opening the layout twice leaves a single one.
                            auto* editor = Game::Instance()->object()->getOrAdd<BattleUI::Builder::Handler>();
                            editor->show(Game::TexManager(), RootFrame::FrameRoot(), nullptr);
                        }};
static const Way keys{"Keys", [] { BattleUI::KeyBind::Edit::BindListWindow::show(Game::TexManager(), nullptr); }};

}
