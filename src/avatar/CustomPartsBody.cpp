/*
 * Registers the component and lists its skinned meshes as a field.
 */
#include "avatar/CustomPartsBody.h"
#include "engine/drawing/Renderer.h"

COMPONENT(CustomPartsBody)

void CustomPartsBody::fields(engine::Fields& f) { f("skinMeshes_", skinMeshes_); }
