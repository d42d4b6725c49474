/*
 * Turns the end-of-frame signal into a picture taken from the screen.
 */
#include "ui/CapturerFrameBuffer.h"
#include "engine/machine/Screen.h"

engine::Stream<engine::Ref<engine::Texture2D>> Fx::CapturerFrameBuffer::capturer() {
    return engine::frameEnd().map([](engine::Unit) { return engine::Screen::capture(); });
}
