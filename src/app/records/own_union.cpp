#include "app/records/own_union.h"

#include "framework/pending.h"

std::optional<OwnUnion> ownUnion() {
    pending("UnionMgr::getUnionInfo");
    return std::nullopt;
}
