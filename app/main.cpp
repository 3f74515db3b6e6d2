#include "engine/core/Log.h"

int main() {
    engine::log("Tollmere");
    return 0;
}
