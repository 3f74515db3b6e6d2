// What the sanitizers must overlook in libraries; unused in other builds.

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\nleak:libGLX\nleak:libgallium\nleak:_dri.so\nleak:libSDL2\nleak:libubsan\n";
}
