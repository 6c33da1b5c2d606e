#pragma once

#include <functional>

#include "app/notices/notice_document.h"
#include "engine/node.h"

// An announcement, above everything else on the scene.
engine::Node& showNotice(engine::Node& scene, const NoticeDocument& notice, std::function<void()> closed);
