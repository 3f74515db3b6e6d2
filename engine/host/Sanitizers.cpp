// Standing options for the sanitizers, read by their runtimes; unused in other builds.

#include <sys/mman.h>

#include <cstddef>
#include <cstdint>

extern "C" {

// The Java virtual machine handles memory faults of its own code itself, and the books that are kept on the dynamic
// thread-local storage of its threads lead the search for leaks astray.
const char* __asan_default_options() { return "handle_segv=0:intercept_tls_get_addr=0:quarantine_size_mb=16:malloc_context_size=16"; }
const char* __tsan_default_options() { return "handle_segv=0"; }
const char* __lsan_default_options() { return "print_suppressions=0"; }

// What must be overlooked in libraries.
const char* __lsan_default_suppressions() {
    return "leak:libEGL\nleak:libGLX\nleak:libgallium\nleak:_dri.so\nleak:libSDL2\nleak:libdbus\nleak:libubsan\nleak:ld-linux\nleak:libjvm\nleak:libjava\n";
}
// The virtual machine orders its own memory in ways that can't be seen from outside.
const char* __tsan_default_suppressions() { return "race:libjvm.so\n"; }
}

#if __has_feature(address_sanitizer)
// Drivers stay loaded, or what they leak couldn't be told from what we do.
extern "C" int dlclose(void*) { return 0; }

// Every large block is fresh from the system here, and taking a picture's pages one by one would be half of a test's time.
extern "C" __attribute__((no_sanitize("address", "undefined"))) void __sanitizer_malloc_hook(const volatile void* block, size_t size) {
    if (size < 1 << 20) return;
    void* const firstPage = reinterpret_cast<void*>(reinterpret_cast<uintptr_t>(block) & ~uintptr_t{4095});
    madvise(firstPage, size, MADV_HUGEPAGE);
}
#endif
