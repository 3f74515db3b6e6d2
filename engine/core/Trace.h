#pragma once

namespace engine {

// A line about what goes as it should, formatted as printf does. Written only where the environment has VERBOSE_LOG.
[[gnu::format(printf, 1, 2)]] void trace(const char* format, ...);

} // namespace engine
