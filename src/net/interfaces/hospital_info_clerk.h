#pragma once

namespace interfaces {

// The staff page of the hospital's statistics.
class HospitalInfoClerk {
 public:
    virtual int getStaffNumber() = 0;

 protected:
    ~HospitalInfoClerk() = default;
};

}  // namespace interfaces
