#pragma once

// The errors of the whole game. Each says in one English sentence what is wrong; argument errors also name the
// parameter. Queries do not throw: these are for wrong calls and for work that could not be done.

#include <stdexcept>
#include <string>
#include <utility>

namespace Ordovan {

class Error : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

class ArgumentError : public Error {
public:
    explicit ArgumentError(const std::string& message, std::string parameter = {})
        : Error(message), parameter_(std::move(parameter)) {}

    const std::string& Parameter() const { return parameter_; }

private:
    std::string parameter_;
};

class ArgumentRangeError : public ArgumentError {
public:
    explicit ArgumentRangeError(std::string parameter)
        : ArgumentError("Specified argument was out of the range of valid values.", std::move(parameter)) {}
    ArgumentRangeError(const std::string& message, std::string parameter)
        : ArgumentError(message, std::move(parameter)) {}
};

class InvalidOperationError : public Error {
public:
    using Error::Error;
};

class KeyNotFoundError : public Error {
public:
    using Error::Error;
};

class FormatError : public Error {
public:
    using Error::Error;
};

class IoError : public Error {
public:
    using Error::Error;
};

}  // namespace Ordovan
