/*
 * Registers the handler as a component; its behaviour is all inherited.
 */
#include "scenario/view/VideoNoise.h"

COMPONENT(Scenario::VideoNoise::Handler)
