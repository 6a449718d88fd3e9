#include "core/mechanisms/takedown/touch_point.h"

COMPONENT(TouchPoint);
