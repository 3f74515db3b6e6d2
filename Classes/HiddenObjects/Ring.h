#pragma once

// Places from 0 to count - 1, of which the first follows the last: pictures that are browsed with two arrows.
namespace ring {

// 0 in an empty ring.
constexpr int step(int from, int by, int count) { return count > 0 ? (from % count + by % count + count) % count : 0; }

// A tie goes forward.
constexpr bool isNearerForward(int from, int to, int count) { return step(to, -from, count) <= step(from, -to, count); }

} // namespace ring
