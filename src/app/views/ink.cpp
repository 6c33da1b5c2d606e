#include "app/views/ink.h"

#include "engine/engine.h"
#include "engine/kit.h"

Ink::operator engine::Color() const {
    return engine::kit().ink(style_);
}
