#pragma once

// What the leak finder passes over in each program that opens the graphics driver or shows films. Included once, by the
// file with main(). Some pictures stay in the software renderer's own memory when its context has gone, as does what it
// keeps of shaders on disk; and a library that comes with the decoders of films never frees what it makes while it is
// loaded.
#if defined(__SANITIZE_ADDRESS__) || __has_feature(address_sanitizer)
extern "C" const char* __lsan_default_suppressions() {
    return "leak:swrast_dri.so\nleak:libgallium\nleak:libsrt-gnutls.so\n";
}
#endif
