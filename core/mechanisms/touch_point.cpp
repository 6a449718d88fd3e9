#include "core/mechanisms/touch_point.h"

COMPONENT(TouchPoint);
