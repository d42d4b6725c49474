/*
 * Logs out only once the stream is subscribed to, then lets a two-second timer give the signal.
 */
#include "platform/SocialServiceUpdater.h"
#include "app/Configs.h"
#include "platform/SocialServiceUtility.h"

namespace Common {

engine::Stream<engine::Unit> SocialServiceUpdater::logout() {
    return engine::Stream<engine::Unit>::defer([] {
        Configs::SocialServiceUtility()->logout();
        return engine::timer(2).asUnit();
    });
}

}
