// The words of the lists, for reading them as classes. NoWords.h removes them again.
// clang-format off
#define RECORD(Name) \
    class Name : public ::JsonSchemaBakedClassGenerator::BakedBase { public: using BakedBase::BakedBase;
#define END };
#define FIELD(key, Type, Getter) \
    Type Getter() const { return ::WebApi::As<Type>::read(required(key)); }
#define OPTIONAL(key, Type, Getter) \
    ::WebApi::As<Type>::Optional Getter() const { return ::WebApi::As<Type>::find(optional(key)); }

#define OUTER(Domain, Operation) \
    namespace Domain { \
    class Operation : public ::YamlSchemaBakedClassGenerator::BakedBaseOuter<Operation> { \
    public: using BakedBaseOuter::BakedBaseOuter;
#define ANSWER(Domain, Operation) \
    OUTER(Domain, Operation) RECORD(ResultType)
#define END_ANSWER \
    END FIELD("result", ResultType, Result) }; }
#define MAP_ANSWER(Domain, Operation) \
    OUTER(Domain, Operation) FIELD("result", Map, Result) }; }

// What a call is sent. A free call has no keys of its own.
#define CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    namespace Root::Domain { RECORD(Operation)
#define END_CALL END }
#define FREE_CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    CALL(CONSTANT, path, caller, Root, Domain, Operation) END_CALL
