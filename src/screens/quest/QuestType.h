#pragma once
#include "net/webapi/wire/QuestKind.h"
#include <cstdint>
#include <memory>
#include <optional>

class Quest_LevelTableAccessor;
class Stage_Data_TableAccessor;
namespace MsgPackTable {
class Quest_ChapterTableAccessorBase;
class Quest_SectionTableAccessorBase;
}

namespace Pages::Frame::QuestTop {

enum class Difficulty : int32_t { Normal, Hard };

// To which family a quest belongs, and with that in which tables it stands. There is one object for each; they are
// compared by address.
//
//     std::string name = questType->SecTbl()->getName(sectionId);
//
// One chapter, section and level table is open at a time, that of the type that was asked last: ask for it at each use.
class QuestType {
public:
    using IdxT = WebApi::QuestKind;
    using Chapters = std::shared_ptr<const MsgPackTable::Quest_ChapterTableAccessorBase>;
    using Sections = std::shared_ptr<const MsgPackTable::Quest_SectionTableAccessorBase>;
    using Levels = std::shared_ptr<const Quest_LevelTableAccessor>;
    using Stages = std::shared_ptr<Stage_Data_TableAccessor>;

    static const QuestType* SingleQuest() { return of(IdxT::SingleQuest); }
    static const QuestType* SingleEvent() { return of(IdxT::SingleEvent); }
    static const QuestType* SingleTutorial() { return of(IdxT::SingleTutorial); }
    static const QuestType* FrontierQuest() { return of(IdxT::FrontierQuest); }
    static const QuestType* FrontierEvent() { return of(IdxT::FrontierEvent); }
    static const QuestType* FrontierStory() { return of(IdxT::FrontierStory); }
    static const QuestType* MultiEvent() { return of(IdxT::MultiEvent); }
    static const QuestType* MultiQuest() { return of(IdxT::MultiQuest); }
    static const QuestType* getFromIndex(int64_t index); // null, with a warning, for a number of no type
    static const QuestType* getFromIndex(std::optional<int64_t> index) {
        return index ? getFromIndex(*index) : nullptr;
    }

    int Index() const { return int(idx_); } // by which servers and battles know it
    Chapters ChapTbl() const;               // null where the family has none
    Sections SecTbl() const;
    Levels LvTbl() const;
    Stages StgTbl() const; // stays open

    QuestType(const QuestType&) = delete;

private:
    struct Tables;
    constexpr explicit QuestType(IdxT idx) : idx_(idx) {}
    static const QuestType* of(IdxT idx);

    const IdxT idx_;
};

}
