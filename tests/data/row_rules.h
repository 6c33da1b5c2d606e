// Rules between the rows and columns of the shipped tables, which the loader can't know and a careless edit
// could break. A new rule is a new line:
//
//     every<DiseaseRow>("its steps are diagnosis rooms, then its treatment room", routeIsWhole),
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <span>
#include <string>

#include "data/table.h"

struct RowRule {
    const TableBase* table;
    const char* says;
    std::function<std::string()> broken_by;  // the ids of the rows that break it
};

template <class Row>
RowRule every(const char* says, std::function<bool(const Row&)> holds) {
    return {&Row::table, says, [holds = std::move(holds)] {
                std::string ids;
                for (const Row& row : Row::all()) {
                    if (!holds(row)) ids += ' ' + std::to_string(row.id);
                }
                return ids;
            }};
}

inline void expectToHold(std::span<const RowRule> rules) {
    for (const RowRule& rule : rules)
        EXPECT_EQ(rule.broken_by(), "") << rule.table->name << ": " << rule.says;
}
