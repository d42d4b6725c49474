// The words of the lists, for reading them as typed calls. NoWords.h removes them again.
// clang-format off
#define RECORD(Name)
#define END
#define FIELD(key, Type, Getter)
#define OPTIONAL(key, Type, Getter)
#define CALL(CONSTANT, path, caller, Root, Domain, Operation) \
    namespace Decoder::Root::Domain { class Operation; } \
    namespace Caller { \
    engine::Stream<Decoder::Root::Domain::Operation> caller( \
        Map param = {}, std::function<void(const Decoder::Root::Domain::Operation&)> res = {}); }
#define END_CALL
#define FREE_CALL CALL
