#pragma once

namespace Ordovan {

/// Holds a flag up for as long as it lives, also when an error passes through: how the rules refuse re-entry.
class [[nodiscard]] ScopedFlag {
public:
    explicit ScopedFlag(bool& flag) : flag_(flag) { flag_ = true; }
    ~ScopedFlag() { flag_ = false; }
    ScopedFlag(const ScopedFlag&) = delete;
    ScopedFlag& operator=(const ScopedFlag&) = delete;

private:
    bool& flag_;
};

}  // namespace Ordovan
