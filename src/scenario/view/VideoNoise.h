#pragma once
#include "gfx/filters/GlitchMonitor.h"

namespace Scenario::VideoNoise {

// On what flickers like a bad picture, as long as that is wanted.
class Handler : public Common::Fx::GlitchMonitor::FadeIO::Handler {};

}
