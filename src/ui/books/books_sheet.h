#pragma once

#include "engine/node.h"

// The hospital's books, with sample data:
//
//     ./play --headless --widget books --language en --picture books.png
namespace books_sheet {

void hospital(engine::Node& screen);
void diseases(engine::Node& screen);
void staff(engine::Node& screen);
void control(engine::Node& screen);
void empty(engine::Node& screen);
void bill(engine::Node& screen);
void broke(engine::Node& screen);

}  // namespace books_sheet
