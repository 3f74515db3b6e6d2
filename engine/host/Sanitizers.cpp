// What the sanitizers must overlook in libraries; unused in other builds.

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL\nleak:libGLX\nleak:libgallium\nleak:_dri.so\nleak:libSDL2\nleak:libubsan\n";
}

#ifdef __SANITIZE_ADDRESS__
// Drivers stay loaded, or what they leak couldn't be told from what we do.
extern "C" int dlclose(void*) { return 0; }
#endif
