#pragma once

class DoubleBufferTexturesRenderTextureListener {
public:
    virtual ~DoubleBufferTexturesRenderTextureListener() = default;
    // A pass has been drawn and is the result now. Comes while the frame is being drawn.
    virtual void onTargetRenderEnd() = 0;
};
