#pragma once
#include "base/Hash.h"
#include "engine/Stream.h"

namespace Scenario {

// Plays a scene that a page asks for. It covers the screen first, and afterwards music, header and pages are as before.
// `flag` is the script's constant "Scenario_Clear_Flag".
engine::Stream<engine::Unit> playEpisode(const std::string& script, base::Hash tips, bool flag,
                                         bool staysCovered = false);

}
