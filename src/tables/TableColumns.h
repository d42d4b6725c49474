#pragma once
#include "base/DateTime.h"
#include "tables/MsgPackTableAccessorBase.h"

// The form in which every table is written: a class with one member per column.
//
//     class ShieldparameterTableAccessorBase : public TableColumns {
//     public:
//         using TableColumns::TableColumns;
//
//         Text  getId{this, "id"};
//         Float getHp{this, "hp"};
//         Text  getTemplateName{this, "templateName", Names::Bundle}; // a wrong one is told while packing
//     };
//     using ShieldparameterTableAccessor = TableFile<ShieldparameterTableAccessorBase, "shieldParameter">;
//
//     Singleton<ShieldparameterTableAccessor>::Instance()->getHp(key); // a row's key or its hash
//
// Tables have no code where nothing is computed, and their headers include nothing else. The list of the columns also
// tells the packer how to write a table.
class TableColumns : public MsgPackTableAccessorBase {
public:
    enum class Type : uint8_t { Text, Bool, SByte, Byte, Short, UShort, Int, UInt, Long, Float, Date, Id, Any };
    template <class T>
    static constexpr Type typeOf();

    // A column's name and what it is stored under: the hash of the name, but for a few that were renamed.
    struct Key {
        consteval Key(const char* name) : name(name), hash(base::hashName(name)) {}
        consteval Key(const char* name, uint32_t hash) : name(name), hash{hash} {}
        const char* name;
        base::Hash hash;
    };

    // What a column's texts name, for the packer: it refuses a name that isn't there, which a player would meet
    // (packer/checks/Rows.cpp).
    enum class Names : uint8_t {
        Nothing,
        Bundle, // also a picture that is loaded by its name
        Template,
        StatusPicture, // in hud/statusIcons
        Picture,       // of layouterAssets or another bundle that is always open
        Script,
        Voices,    // an archive of them
        MusicFile, // an archive, too
        Talks,     // a table of Ctalk_Condition
        Music,     // from here on a row of a table
        Sound,
        Good,
        Skill,
        Motion,
        Shot, // this one and the next two are the beginning of a row's name
        Blow,
        Combo,
        Flight,
        Tips,
        StatusIcon,
        Frontier,
        Festa,
        FestaResource,
        FestaScenario,
        FrontierBuff, // from here on "none" names nothing
        EnemyAttributes,
        StatusResist,
        BuffObject,
        TutorialFlag,
        TutorialTips,
        Hitokoe,
        UniversalTips,
        UniversalFade,
        Webview,
        Actress,
        ExActress,
        VoiceActor,
        Card, // of a girl
        QuestSection,
        NavigatorVoice,
        NavigatorLines,
        ArmamentDefault,
        ArmamentSeries,
        Aptitude,
        Company,
        GachaCaption,
        GachaPack,
        Nameplate,
        QualityGrowth,
        StageReward,
        StateSetting,
        PassiveSkill,
        SkillDetail,
        SkillTrigger,
        Shield,
        Date, // no row: a moment
    };

    class Column : public Key {
    public:
        Column(const Column&) = delete;
        const Type type;
        const bool isArray;
        const Names names;
        const Column* next = nullptr;

    protected:
        Column(TableColumns* table, Key key, Type type, bool isArray, Names names);
        const Row* lastRow(base::Hash rowKeyHash) const;
        ParameterTable::Value cellIn(const Row* row) const;
        const TableColumns* table_;

    private:
        void locate(const Row& row) const;

        // Where the last row had this column, and in which set of columns.
        mutable uint64_t columns_ = 0;
        mutable uint32_t place_ = 0;
    };

    template <class T>
    class Cell : public Column {
    public:
        Cell(TableColumns* table, Key key, Names names = Names::Nothing)
            : Column(table, key, typeOf<T>(), false, names) {}
        T operator()(std::string_view rowKey) const;
        T operator()(base::Hash rowKeyHash) const;
        T operator()(std::nullptr_t) const = delete;

    private:
        T find(base::Hash rowKeyHash) const;
        T read(const Row* row) const;
    };
    template <class T>
    class Cells : public Column {
    public:
        Cells(TableColumns* table, Key key, Names names = Names::Nothing)
            : Column(table, key, typeOf<T>(), true, names) {}
        ParameterTable::IArray<T> operator()(std::string_view rowKey) const;
        ParameterTable::IArray<T> operator()(base::Hash rowKeyHash) const;
        void operator()(std::nullptr_t) const = delete;

    private:
        ParameterTable::IArray<T> find(base::Hash rowKeyHash) const;
        ParameterTable::IArray<T> read(const Row* row) const;
    };

    using Text = Cell<std::string>;
    using Bool = Cell<bool>;
    using SByte = Cell<int8_t>;
    using Byte = Cell<uint8_t>;
    using Short = Cell<int16_t>;
    using UShort = Cell<uint16_t>;
    using Int = Cell<int32_t>;
    using UInt = Cell<uint32_t>;
    using Long = Cell<int64_t>;
    using Float = Cell<float>;
    using Date = Cell<base::DateTime>;
    using Id = Cell<base::Hash>;             // of a name: content gives the name itself
    using Any = Cell<ParameterTable::Value>; // of another type in each row. It doesn't keep the file
    using Texts = Cells<std::string>;
    using Bools = Cells<bool>;
    using SBytes = Cells<int8_t>;
    using Bytes = Cells<uint8_t>;
    using Shorts = Cells<int16_t>;
    using UShorts = Cells<uint16_t>;
    using Ints = Cells<int32_t>;
    using UInts = Cells<uint32_t>;
    using Longs = Cells<int64_t>;
    using Floats = Cells<float>;
    using Ids = Cells<base::Hash>;

    // Without a name no file is bound: such a table only tells its columns.
    explicit TableColumns(const std::string& tableName = "", bool isResources = false);

    const Column* firstColumn() const { return first_; } // in the order in which they are written

private:
    const Column* first_ = nullptr;
    Column* last_ = nullptr;
};

template <class T>
constexpr TableColumns::Type TableColumns::typeOf() {
    if constexpr (std::is_same_v<T, std::string>)
        return Type::Text;
    else if constexpr (std::is_same_v<T, bool>)
        return Type::Bool;
    else if constexpr (std::is_same_v<T, float>)
        return Type::Float;
    else if constexpr (std::is_same_v<T, base::DateTime>)
        return Type::Date;
    else if constexpr (std::is_same_v<T, base::Hash>)
        return Type::Id;
    else if constexpr (std::is_same_v<T, ParameterTable::Value>)
        return Type::Any;
    else if constexpr (sizeof(T) == 1)
        return std::is_signed_v<T> ? Type::SByte : Type::Byte;
    else if constexpr (sizeof(T) == 2)
        return std::is_signed_v<T> ? Type::Short : Type::UShort;
    else if constexpr (sizeof(T) == 4)
        return std::is_signed_v<T> ? Type::Int : Type::UInt;
    else
        return Type::Long;
}

#define CELL(T)                                                                                                        \
    extern template class TableColumns::Cell<T>;                                                                       \
    extern template class TableColumns::Cells<T>;
CELL(std::string)
CELL(bool)
CELL(int8_t)
CELL(uint8_t)
CELL(int16_t)
CELL(uint16_t)
CELL(int32_t)
CELL(uint32_t)
CELL(int64_t)
CELL(float)
CELL(base::Hash)
#undef CELL
extern template class TableColumns::Cell<base::DateTime>;
extern template class TableColumns::Cell<ParameterTable::Value>;

// A name as a template argument.
template <size_t N>
struct TableName {
    consteval TableName(const char (&name)[N]) { std::copy_n(name, N, text); }
    char text[N];
};

// The accessor of one table file.
template <class Columns, TableName name>
class TableFile : public Columns {
public:
    using Layout = Columns;
    static void eachName(auto&& each) { each(name.text); }

    TableFile() : Columns(name.text, false) {}
};

// A table that is an asset of its own, with the same columns: its file doesn't come from the table cache.
template <class Columns>
class AssetTable : public Columns {
public:
    AssetTable(base::Bytes file, std::string_view tableName) {
        this->bind(std::make_shared<ParameterTable::Handle>(std::move(file)), tableName);
    }
};

// Files that are read as one table. The first letter of a row's key says which file is asked for the row, and the first
// file is asked where no name begins with that letter.
class MergedFiles {
public:
    explicit MergedFiles(std::initializer_list<const char*> tableNames);
    const MsgPackTableAccessorBase* getTable(std::string_view key) const; // null once they are released
    bool containsKey(std::string_view key) const;                         // in any of them
    int Count() const;
    std::shared_ptr<const RowKeys> mergeKeys() const; // file after file, without repeats
    void release() { files_.clear(); }

private:
    std::vector<std::pair<char, std::unique_ptr<MsgPackTableAccessorBase>>> files_;
};

template <class Columns, TableName... names>
class MergedTable : public Columns {
public:
    using Layout = Columns;
    static void eachName(auto&& each) { (each(names.text), ...); }

    MergedTable() { this->resetHash2KeyMap(files_.mergeKeys()); }

    const MsgPackTableAccessorBase* getTable(std::string_view key) const { return files_.getTable(key); }
    const MsgPackTableAccessorBase* getTable(base::Hash keyHash) const {
        const std::string* key = this->keyOf(keyHash);
        return getTable(key ? *key : "");
    }
    int Count() const override { return files_.Count(); }
    bool containsKey(std::string_view key) const override { return files_.containsKey(key); }
    void release() override {
        files_.release();
        this->resetHash2KeyMap();
        Columns::release();
    }

private:
    ParameterTable::Map tableOf(std::string_view key) const override { return mapOf(getTable(key)); }
    ParameterTable::Map tableOf(base::Hash keyHash) const override { return mapOf(getTable(keyHash)); }
    static ParameterTable::Map mapOf(const MsgPackTableAccessorBase* file) {
        return file ? file->table() : ParameterTable::Map();
    }

    MergedFiles files_{names.text...};
};
