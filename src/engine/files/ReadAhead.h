#pragma once

namespace engine {

// Other threads read the large pictures of bundles before somebody draws them. Who only looks at what names them turns
// that off: then they are read where their texels are wanted.
void setReadAhead(bool isOn);

}
