#pragma once
#include "packer/checks/KnownRows.h"

namespace packer {

// What one can own and wear has a model, and the tables lead there from each screen.
void checkWardrobe(const KnownRows& rows);

}
