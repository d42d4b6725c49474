/*
 * Opens the media library the first time something needs it, and passes openMovie() and
 * openMediaSound() on through the table of functions found in it.
 */
#include "engine/sound/Media.h"
#include <dlfcn.h>
#include <stdexcept>

namespace engine {

static const MediaLibrary& library() {
    // A throw leaves this static unset, so the next call tries again.
    static const MediaLibrary& opened = []() -> const MediaLibrary& {
        void* file = dlopen("libmedia.so", RTLD_NOW | RTLD_LOCAL);
        const void* found = file ? dlsym(file, "mediaLibrary") : nullptr;
        if (!found) throw std::runtime_error(dlerror());
        return *static_cast<const MediaLibrary*>(found);
    }();
    return opened;
}

std::unique_ptr<MovieReader> openMovie(const std::string& path) { return library().movie(path); }
std::unique_ptr<SoundStream> openMediaSound(const std::string& path) { return library().sound(path); }
void prepareMedia() { library(); }

}
