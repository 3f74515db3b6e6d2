#pragma once

class CUFrameListener {
public:
    virtual ~CUFrameListener() = default;
    virtual void onCUCloseBtnClicked() {}
};

class CURoundFrameListener {
public:
    virtual ~CURoundFrameListener() = default;
    virtual void onCURoundCloseBtnClicked() {}
};
