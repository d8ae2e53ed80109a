#include "Base/Trigonometry.h"

#include <cmath>

namespace Ordovan {

double ExactSin(double radians) {
    return std::sin(radians);
}
double ExactCos(double radians) {
    return std::cos(radians);
}

}  // namespace Ordovan
