#include "avatar/CustomPartsBody.h"
#include "engine/Renderer.h"

COMPONENT(CustomPartsBody)

void CustomPartsBody::fields(engine::Fields& f) { f("skinMeshes_", skinMeshes_); }
