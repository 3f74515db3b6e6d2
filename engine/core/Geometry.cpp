/*
 * Does the longer matrix work: products, inverses, moved boxes and the basic transforms. Element
 * (row, column) lies at m[column * 4 + row] throughout. The factories start from the unit matrix a
 * new Mat4 holds and set just the elements that differ.
 */
#include "engine/core/Geometry.h"

namespace engine {

// The right matrix acts first on a point, then this one, so a parent's transform stands on the
// left of its child's. The result is built apart, which lets *= assign to an operand.
Mat4 Mat4::operator*(const Mat4& right) const {
    Mat4 product;
    for (int column = 0; column < 4; ++column) {
        const float* r = &right.m[column * 4];
        for (int row = 0; row < 4; ++row)
            product.m[column * 4 + row] = m[row] * r[0] + m[4 + row] * r[1] + m[8 + row] * r[2] + m[12 + row] * r[3];
    }
    return product;
}

Mat4 Mat4::inverse() const {
    // The a values are the 2 by 2 determinants within the first two columns, the b values those
    // within the last two. Both the determinant and the elements of the inverse are put together
    // from these twelve.
    const float a0 = m[0] * m[5] - m[1] * m[4], a1 = m[0] * m[6] - m[2] * m[4], a2 = m[0] * m[7] - m[3] * m[4];
    const float a3 = m[1] * m[6] - m[2] * m[5], a4 = m[1] * m[7] - m[3] * m[5], a5 = m[2] * m[7] - m[3] * m[6];
    const float b0 = m[8] * m[13] - m[9] * m[12], b1 = m[8] * m[14] - m[10] * m[12], b2 = m[8] * m[15] - m[11] * m[12];
    const float b3 = m[9] * m[14] - m[10] * m[13], b4 = m[9] * m[15] - m[11] * m[13], b5 = m[10] * m[15] - m[11] * m[14];

    const float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    // Just an exact zero or an overflow counts as having no inverse; a tiny determinant is still
    // divided by.
    if (determinant == 0 || !std::isfinite(determinant)) return {};

    Mat4 inverse;
    inverse.m = {
        m[5] * b5 - m[6] * b4 + m[7] * b3,     -m[1] * b5 + m[2] * b4 - m[3] * b3,
        m[13] * a5 - m[14] * a4 + m[15] * a3,  -m[9] * a5 + m[10] * a4 - m[11] * a3,
        -m[4] * b5 + m[6] * b2 - m[7] * b1,    m[0] * b5 - m[2] * b2 + m[3] * b1,
        -m[12] * a5 + m[14] * a2 - m[15] * a1, m[8] * a5 - m[10] * a2 + m[11] * a1,
        m[4] * b4 - m[5] * b2 + m[7] * b0,     -m[0] * b4 + m[1] * b2 - m[3] * b0,
        m[12] * a4 - m[13] * a2 + m[15] * a0,  -m[8] * a4 + m[9] * a2 - m[11] * a0,
        -m[4] * b3 + m[5] * b1 - m[6] * b0,    m[0] * b3 - m[1] * b1 + m[2] * b0,
        -m[12] * a3 + m[13] * a1 - m[14] * a0, m[8] * a3 - m[9] * a1 + m[10] * a0,
    };
    for (float& value : inverse.m) value /= determinant;
    return inverse;
}

// All four corners are needed, as a rotation can make any of them the outermost. The unit square
// turned by 90 degrees anticlockwise spans x from -1 to 0 and y from 0 to 1.
Rect Mat4::apply(const Rect& box) const {
    const Vec2 corners[] = {apply(box.origin), apply(Vec2(box.maxX(), box.minY())),
                            apply(Vec2(box.minX(), box.maxY())), apply(Vec2(box.maxX(), box.maxY()))};
    Vec2 low = corners[0], high = corners[0];
    for (const Vec2 c : corners) {
        low = {std::min(low.x, c.x), std::min(low.y, c.y)};
        high = {std::max(high.x, c.x), std::max(high.y, c.y)};
    }
    return {low, Size(high - low)};
}

Mat4 Mat4::translation(float x, float y, float z) {
    Mat4 t;
    t.m[12] = x;
    t.m[13] = y;
    t.m[14] = z;
    return t;
}

Mat4 Mat4::scaling(float x, float y, float z) {
    Mat4 t;
    t.m[0] = x;
    t.m[5] = y;
    t.m[10] = z;
    return t;
}

Mat4 Mat4::rotationX(float radians) {
    Mat4 t;
    t.m[5] = t.m[10] = std::cos(radians);
    t.m[6] = std::sin(radians);
    t.m[9] = -t.m[6];
    return t;
}

// Maps the given box to -1 to 1 on each axis, so no two opposite sides may be equal. With left 0
// and right 800, m[0] is 0.0025 and m[12] is -1, which takes x = 800 to 1. Depth is turned round:
// z = -near goes to -1 and z = -far to 1.
Mat4 Mat4::orthographic(float left, float right, float bottom, float top, float near, float far) {
    Mat4 t;
    t.m[0] = 2 / (right - left);
    t.m[5] = 2 / (top - bottom);
    t.m[10] = -2 / (far - near);
    t.m[12] = -(right + left) / (right - left);
    t.m[13] = -(top + bottom) / (top - bottom);
    t.m[14] = -(far + near) / (far - near);
    return t;
}

} // namespace engine
