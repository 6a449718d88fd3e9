/*
 * Holds only the COMPONENT line for ModelView, whose fields stand in its class.
 */
#include "engine/scene/model_view.h"

COMPONENT(ModelView);
