#pragma once
#include "server/GameApi.h"

namespace server::SideJobs {

// The job that runs goes on without the tasks and the characters that are gone.
void putRight(const Call& call);

}
