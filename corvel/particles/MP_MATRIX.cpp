/*
 * Fills matrices for projection and viewing in two conventions. The LH perspective looks along
 * positive depths and maps them to 0 to 1, the OpenGL one looks along negative depths and maps
 * them to -1 to 1. Both viewing matrices come from lookAlong and differ in the sign of the
 * direction.
 */
#include "corvel/particles/MP_MATRIX.h"

#include <utility>

void MP_MATRIX::Transposing() {
    // Visiting only the columns below the diagonal swaps each pair once; going over all of them
    // would swap everything back.
    for (size_t row = 0; row < 4; ++row)
        for (size_t column = 0; column < row; ++column) std::swap(m[row * 4 + column], m[column * 4 + row]);
}

void MP_MATRIX::MatrixPerspectiveFovLH(float radians, float aspect, float near, float far) {
    // With near 1 and far 5 depth is 1.25: z 1 gives 0, and z 5 gives 5, which the division by w,
    // here z itself, makes 1.
    const float scale = 1 / std::tan(radians / 2), depth = far / (far - near);
    m = {scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, depth, 1, 0, 0, -near * depth, 0};
}

void MP_MATRIX::MatrixOrthoLH(float width, float height, float near, float far) {
    const float depth = 1 / (far - near);
    m = {2 / width, 0, 0, 0, 0, 2 / height, 0, 0, 0, 0, depth, 0, 0, 0, -near * depth, 1};
}

void MP_MATRIX::MatrixLookAtLH(const MP_POSITION& eye, const MP_POSITION& at, const MP_POSITION& up) { lookAlong(at - eye, eye, up); }

void MP_MATRIX::MatrixPerspective_OpenGL(float degrees, float aspect, float near, float far) {
    const float half = engine::radians(degrees) / 2;
    if (aspect == 0 || near == far || std::sin(half) == 0) return MatrixIdentity();
    const float scale = 1 / std::tan(half), depth = 1 / (near - far);
    m = {scale / aspect, 0, 0, 0, 0, scale, 0, 0, 0, 0, (near + far) * depth, -1, 0, 0, 2 * near * far * depth, 0};
}

void MP_MATRIX::MatrixOrtho_OpenGL(float left, float right, float bottom, float top, float near, float far) {
    static_cast<Mat4&>(*this) = orthographic(left, right, bottom, top, near, far);
}

// Ahead lie the negative depths.
void MP_MATRIX::MatrixLookAt_OpenGL(const MP_POSITION& eye, const MP_POSITION& at, const MP_POSITION& up) { lookAlong(eye - at, eye, up); }

void MP_MATRIX::lookAlong(MP_POSITION ahead, const MP_POSITION& eye, const MP_POSITION& up) {
    MP_POSITION right, above;
    ahead.Normalize();
    right.Cross(up, ahead);
    right.Normalize();
    // Both are unit vectors at right angles, so above needs no Normalize. That requires an up that
    // doesn't run along ahead, or right would have no direction.
    above.Cross(ahead, right);
    m = {right.x, above.x, ahead.x, 0, right.y, above.y, ahead.y, 0, right.z, above.z, ahead.z, 0,
         -right.Dot(eye), -above.Dot(eye), -ahead.Dot(eye), 1};
}
