/*
 * Lays out the ex_actress table as callable column members, and the alias at the end binds that
 * layout to the table's name.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Forms in which an actress appears: voice, face, motions and scripts.
class Ex_ActressTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    // The profile columns from here to fullName are read as text, age included, so a caller must
    // parse an age before comparing it as a number.
    Text getBirthday{this, "birthday"};
    Text getAge{this, "age"};
    Text getBlood{this, "blood"};
    Text getJob{this, "job"};
    Text getHobby{this, "hobby"};
    Text getGoal{this, "goal"};
    Text getReason{this, "reason"};
    Text getAppeal{this, "appeal"};
    Text getFullName{this, "fullName"};
    // Read as an id and not as text, so the result works as a base::Hash key.
    Id getCvId{this, "cvId", Names::VoiceActor};
    Text getNamePlate{this, "namePlate", Names::Picture};
    Text getHandleIcon{this, "handleIcon", Names::Bundle};
    Text getHandleName{this, "handleName"};
    Float getModelHeight{this, "modelHeight"};
    Float getDeskHeight{this, "deskHeight"};
    Float getKeyboardLength{this, "keyboardLength"};
    // A Byte holds whole numbers from 0 to 255, while the neighbouring measures can have
    // fractions.
    Byte getResumeHeight{this, "resumeHeight"};
    Float getNameplateOffset{this, "nameplateOffset"};
    Id getNameplateId{this, "nameplateId", Names::Nameplate};
    Id getMotionSetting{this, "motionSetting", Names::StateSetting};
};

}

using Ex_ActressTableAccessor = TableFile<MsgPackTable::Ex_ActressTableAccessorBase, "ex_actress">;
