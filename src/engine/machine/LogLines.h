#pragma once
#include "base/Log.h"
#include "engine/Stream.h"

namespace engine {

// The lines of the log from now on, each at the start of the next frame.
Stream<base::LogLine> logLines();

}
