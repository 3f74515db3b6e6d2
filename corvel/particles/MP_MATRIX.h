#pragma once

#include "corvel/particles/MP_POSITION.h"

// How a scene in space is seen: left-handed, with depths from 0 to 1, or as OpenGL has it, with depths from -1 to 1.
struct MP_MATRIX : engine::Mat4 {
    void MatrixIdentity() { *this = {}; }
    // Becomes a x b.
    void MatrixMul(const MP_MATRIX& a, const MP_MATRIX& b) { static_cast<Mat4&>(*this) = a * b; }
    void Transposing();

    void MatrixPerspectiveFovLH(float radians, float aspect, float near, float far);
    void MatrixOrthoLH(float width, float height, float near, float far);
    void MatrixLookAtLH(const MP_POSITION& eye, const MP_POSITION& at, const MP_POSITION& up);

    // The identity where that can't be seen.
    void MatrixPerspective_OpenGL(float degrees, float aspect, float near, float far);
    void MatrixOrtho_OpenGL(float left, float right, float bottom, float top, float near, float far);
    void MatrixLookAt_OpenGL(const MP_POSITION& eye, const MP_POSITION& at, const MP_POSITION& up);

private:
    void lookAlong(MP_POSITION ahead, const MP_POSITION& eye, const MP_POSITION& up);
};
