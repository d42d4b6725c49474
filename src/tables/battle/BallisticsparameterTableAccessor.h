/*
 * Typed columns for the flight of bullets, served by one accessor built over two tables,
 * `playerBallisticsParameter` and `enemyBallisticsParameter`. A column added or renamed here
 * therefore concerns both.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// How bullets fly: speed, range, homing, decay and orbits.
class BallisticsparameterTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Float getTypeId{this, "typeId"};
    Float getSpeed{this, "speed"};
    Float getAccel{this, "accel"};
    Float getAccelStart{this, "accelStart"};
    Float getSpeedMax{this, "speedMax"};
    Float getLifeTime{this, "lifeTime"};
    Float getRangeMax{this, "rangeMax"};
    Float getRangeMin{this, "rangeMin"};
    // Plain decay has a start and a maximum, and the BST set below has an end as well, so the two
    // sets don't match field by field.
    Float getDecayStartRatio{this, "decayStartRatio"};
    Float getDecayMaxRatio{this, "decayMaxRatio"};
    Float getDecayBSTStartRatio{this, "decayBSTStartRatio"};
    Float getDecayBSTEndRatio{this, "decayBSTEndRatio"};
    Float getDecayBSTMaxRatio{this, "decayBSTMaxRatio"};
    // The eight columns from here to correctAngleMax belong together by name, but each is read on
    // its own.
    Float getCorrectRatio{this, "correctRatio"};
    Float getCorrectAdd{this, "correctAdd"};
    Float getCorrectMax{this, "correctMax"};
    Float getCorrectStart{this, "correctStart"};
    Float getCorrectTime{this, "correctTime"};
    Float getCorrectEndRange{this, "correctEndRange"};
    Float getCorrectAngleMax{this, "correctAngleMax"};
    // The satellite columns also begin with a flag. The offset and the axis are lists, while the
    // radius and the start angle are single numbers.
    Bool getSatelliteAttach{this, "satelliteAttach"};
    Text getSatelliteNode{this, "satelliteNode"};
    Floats getSatelliteOffset{this, "satelliteOffset"};
    Floats getSatelliteAxis{this, "satelliteAxis"};
    Float getSatelliteRadius{this, "satelliteRadius"};
    Float getSatelliteAngleStart{this, "satelliteAngleStart"};
};

}

using BallisticsparameterTableAccessor = MergedTable<MsgPackTable::BallisticsparameterTableAccessorBase,
                                                     "playerBallisticsParameter", "enemyBallisticsParameter">;
