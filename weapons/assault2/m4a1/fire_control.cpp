/*
 * Registers six component names; only the selector is a new class.
 */
#include "weapons/assault2/m4a1/fire_control.h"

COMPONENT(m4a1BulletEmmiter);
COMPONENT(m4a1Selector);
COMPONENT(m4a1Trigger);
COMPONENT(m4a1Hammer);
COMPONENT(m4a1Sear);
COMPONENT(m4a1AutoSear);
