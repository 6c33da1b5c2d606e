#pragma once

#include <cstdint>
#include <string>

namespace interfaces {

// The player's hospital record. Everything is 0 until the server has sent it.
class HospitalInfo {
 public:
    virtual std::string GetName() = 0;
    virtual int GetLevel() = 0;
    virtual std::int64_t GetMoney() = 0;
    virtual std::int64_t GetGold() = 0;
    virtual int GetPrestige() = 0;
    virtual int GetBlueCard() = 0;
    virtual int GetYellowCard() = 0;
    virtual int GetPurpleCard() = 0;
    // Tickets for videos, for the wheel and for challenges.
    virtual int getAdTickets() = 0;
    virtual int getCJQ() = 0;
    virtual int getTZQ() = 0;

 protected:
    ~HospitalInfo() = default;
};

}  // namespace interfaces
