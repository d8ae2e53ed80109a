#pragma once

#include "Base/Errors.h"

namespace Ordovan::Server {

/// What somebody asked for can't be; the status of HTTP tells them why.
class Refusal : public Error {
public:
    explicit Refusal(int status) : Error("The request was refused."), status_(status) {}

    int Status() const { return status_; }

private:
    int status_;
};

}  // namespace Ordovan::Server
