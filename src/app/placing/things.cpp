#include "app/placing/things.h"

#include "app/map/map_mgr.h"
#include "app/map/tile_mgr.h"

std::vector<engine::Registration> joinPlacing(Hand::Owner& hand, Warehouse::Owner& stored,
                                              MakingWay::Owner& standing) {
    // The ground lives longer than the things, which free it when they go.
    TileMgr::getInstance();
    std::vector<engine::Registration> joined;
    joined.push_back(Hand::getInstance().join(hand));
    joined.push_back(Warehouse::getInstance().join(stored));
    joined.push_back(MakingWay::getInstance().join(standing));
    joined.push_back(MapMgr::getInstance().tapped.listen([&hand] { hand.hidePanel(); }));
    return joined;
}
