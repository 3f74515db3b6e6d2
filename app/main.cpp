#include "app/gallery/Gallery.h"
#include "engine/host/Launcher.h"

int main(int argc, char** argv) {
    return engine::launch(argc, argv, [] { return std::make_unique<GalleryDelegate>(); });
}
