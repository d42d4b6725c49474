/*
 * Exposes the performance_assessment table, which ties a GPU name and a score to display settings.
 * The same seven settings come three times, under the prefixes online_, in_ and out_; a new
 * setting therefore usually means three new columns.
 */
#pragma once
#include "tables/TableColumns.h"

namespace MsgPackTable {

// Graphics settings by device.
class Performance_AssessmentTableAccessorBase : public TableColumns {
public:
    using TableColumns::TableColumns;

    // This layout has no id column; the GPU name is the row's text.
    Text getGpu{this, "gpu"};
    Float getScore{this, "score"};
    Float getOnline_width_ratio{this, "online_width_ratio"};
    // Width comes both as a ratio (Float) and as a whole number (UShort); which one applies is not
    // decided here.
    UShort getOnline_width{this, "online_width"};
    Float getOnline_postFill{this, "online_postFill"};
    Byte getOnline_fps{this, "online_fps"};
    Byte getOnline_tex_res{this, "online_tex_res"};
    // A Byte and not a Bool, so it arrives as a number.
    Byte getOnline_16bitFBO{this, "online_16bitFBO"};
    Byte getOnline_quality{this, "online_quality"};
    Float getIn_width_ratio{this, "in_width_ratio"};
    UShort getIn_width{this, "in_width"};
    Float getIn_postFill{this, "in_postFill"};
    Byte getIn_fps{this, "in_fps"};
    Byte getIn_tex_res{this, "in_tex_res"};
    Byte getIn_16bitFBO{this, "in_16bitFBO"};
    Byte getIn_quality{this, "in_quality"};
    Float getOut_width_ratio{this, "out_width_ratio"};
    // Stands among the out_ columns but has no prefix, so there is one value for the whole row.
    Bool getIsAutoScaleDown{this, "isAutoScaleDown"};
    UShort getOut_width{this, "out_width"};
    Float getOut_postFill{this, "out_postFill"};
    Byte getOut_fps{this, "out_fps"};
    Byte getOut_tex_res{this, "out_tex_res"};
    Byte getOut_quality{this, "out_quality"};
    Byte getOut_16bitFBO{this, "out_16bitFBO"};
    // Also a single value, without variants for online, in and out.
    Byte getEffect_quality{this, "effect_quality"};
};

}

using Performance_AssessmentTableAccessor =
    TableFile<MsgPackTable::Performance_AssessmentTableAccessorBase, "performance_assessment">;
