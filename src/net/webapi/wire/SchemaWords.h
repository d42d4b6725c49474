// The words of the lists, for reading them as an array of WebApi::Schema::Line. NoWords.h removes them again.
// clang-format off
#define RECORD(Name) {::WebApi::Schema::Word::Record, #Name},
#define END {::WebApi::Schema::Word::End},
#define FIELD(key, Type, Getter) {::WebApi::Schema::Word::Field, key, #Type, #Getter},
#define OPTIONAL(key, Type, Getter) {::WebApi::Schema::Word::Optional, key, #Type, #Getter},
#define ANSWER(Domain, Operation) {::WebApi::Schema::Word::Answer, #Domain "::" #Operation},
#define END_ANSWER {::WebApi::Schema::Word::EndAnswer},
#define MAP_ANSWER(Domain, Operation) {::WebApi::Schema::Word::MapAnswer, #Domain "::" #Operation},
#define CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    {::WebApi::Schema::Word::Call, path, "", #Root "::" #Domain "::" #Operation, #CONSTANT, #caller},
#define END_CALL {::WebApi::Schema::Word::EndCall},
#define FREE_CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    {::WebApi::Schema::Word::FreeCall, path, "", #Root "::" #Domain "::" #Operation, #CONSTANT, #caller},
