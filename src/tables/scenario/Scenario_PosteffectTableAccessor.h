/*
 * Types the columns of "scenario_posteffect", so that one row describes a whole set of effect
 * values.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Post effects that scripts set.
class Scenario_PosteffectTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    Text getId{this, "id"};
    Text getPostExLUTTex{this, "postExLUTTex"};
    Float getBloomThreshold{this, "bloomThreshold"};
    Float getBloomIntensity{this, "bloomIntensity"};
    Float getBloomBlurSize{this, "bloomBlurSize"};
    Float getVacaVignetting{this, "vacaVignetting"};
    Float getMotionBlurAmount{this, "motionBlurAmount"};
    // Stays text, as does feedbackBlurParam; this layout doesn't split either into numbers, unlike
    // the bloom, vignetting and motion blur columns, which hold one Float each.
    Text getDistortionParam{this, "distortionParam"};
    Text getFeedbackBlurParam{this, "feedbackBlurParam"};
};

}

using Scenario_PosteffectTableAccessor =
    TableFile<MsgPackTable::Scenario_PosteffectTableAccessorBase, "scenario_posteffect">;
