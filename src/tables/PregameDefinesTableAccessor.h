#pragma once
#include "tables/DefinesTableAccessorBase.h"

// The constants that the client needs before it has the table bundle.
class PregameDefinesTableAccessor : public JsonTable::DefinesTableAccessorBase {
public:
    PregameDefinesTableAccessor() : Defines("pregame_defines", true) {}
};
