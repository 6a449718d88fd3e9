/*
 * Only registers the lever; its behaviour stands in the header.
 */
#include "core/mechanisms/fire_control/safety_lever.h"

COMPONENT(SafetyLever);
