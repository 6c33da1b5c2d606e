#pragma once

#include <string_view>

// Stands where the game will call something that is not built yet: pending("StageMgr::init"). It says so once
// for each name and answers nothing.
void pending(std::string_view operation);
