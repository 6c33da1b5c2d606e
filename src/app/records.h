#pragma once

#include <cstddef>
#include <memory>
#include <vector>

// When something that the whole game shares starts afresh.
enum class Reset {
    never,
    // With every full reload.
    session,
    // With a full reload that follows a new start of the hospital or a change of account.
    game,
};

// One struct of each kind, made when it is first asked for. It lives until the program ends; if it has a
// `static constexpr Reset reset`, it then takes its first values again.
class Records {
 public:
    template <class Record>
    Record& get() {
        static const std::size_t place = newPlace();
        if (place >= records_.size()) records_.resize(place + 1);
        if (!records_[place]) records_[place] = std::make_unique<Kept<Record>>();
        return static_cast<Kept<Record>&>(*records_[place]).record;
    }

    // At the end of a game session; `game`: the next one shows another hospital.
    void resetData(bool game) {
        for (const auto& record : records_) {
            if (record) record->resetData(game);
        }
    }

 private:
    struct AnyRecord {
        virtual ~AnyRecord() = default;
        virtual void resetData(bool game) = 0;
    };
    template <class Record>
    struct Kept : AnyRecord {
        Record record;
        void resetData(bool game) override {
            if constexpr (requires { Record::reset; }) {
                if (Record::reset == Reset::session || (Record::reset == Reset::game && game)) record = {};
            }
        }
    };
    static std::size_t newPlace() {
        static std::size_t places = 0;
        return places++;
    }

    std::vector<std::unique_ptr<AnyRecord>> records_;  // by place: every kind has one for the whole program
};
