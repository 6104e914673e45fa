// The grid queries that hundreds of units make in every frame, compared with naive implementations.
#include <benchmark/benchmark.h>

#include "simulation/math/rng.h"
#include "simulation/navigation/a_star.h"
#include "tests/simulation/navigation/drawn_grid.h"
#include "tests/simulation/navigation/plain_grid.h"

namespace game {
namespace {

/// Rings of walls with a gate in each, and rocks between them.
struct Fortress : DrawnGrid {
  Fortress() {
    // The rings are squares that share a centre: from 8 to 47, from 16 to 39 and from 22 to 33 on
    // both axes.
    for (const int ring : {8, 16, 22}) {
      for (int i = ring; i < 56 - ring; ++i) {
        Draw(i, ring, 'd');
        Draw(i, 55 - ring, 'd');
        // The gate is at y = 28 on the side where x equals the ring, so the gates of all three
        // rings face the same way.
        Draw(ring, i, i == 28 ? '.' : 'd');
        Draw(55 - ring, i, 'd');
      }
    }
    // A fixed seed puts the rocks in the same places in each run, which keeps results comparable.
    RNG random(5);
    for (int i = 0; i < 150; ++i) {
      const int x = RNGUtils::RandomBetween(random, 0, 56);
      const int y = RNGUtils::RandomBetween(random, 0, 56);
      Draw(x, y, '#');
    }
  }
};

/// One long path that turns at each wall.
struct Maze : DrawnGrid {
  Maze() {
    // Walls stand at x = 2, 6, 10 and so on up to 50. Each covers 55 of 56 cells: at x = 2 the gap
    // is at y = 55, at x = 6 it is at y = 0. The path has to cross the whole grid between two
    // walls.
    for (int x = 2; x < 54; x += 4) {
      for (int y = 0; y < 55; ++y) Draw(x, x % 8 == 2 ? y : 55 - y, '#');
    }
  }
};

template <class Field>
void Path(benchmark::State& state) {
  Field grid;
  AStar aStar(&grid);
  std::vector<CellID> path;
  for (auto _ : state) {
    // The searcher and the path's vector are reused, so memory they keep from one search can serve
    // the next.
    benchmark::DoNotOptimize(aStar.GetPath({0, 0}, {55, 55}, &path, NavigationLayer::Normal));
  }
  state.counters["cells"] = static_cast<double>(path.size());
}
template <class Field>
void PlainPath(benchmark::State& state) {
  Field grid;
  for (auto _ : state) {
    benchmark::DoNotOptimize(plain::GetPath(grid, {0, 0}, {55, 55}, NavigationLayer::Normal));
  }
}
BENCHMARK(Path<DrawnGrid>);
BENCHMARK(Path<Fortress>);
BENCHMARK(Path<Maze>);
BENCHMARK(PlainPath<Maze>);

/// The argument is the ray's length.
template <class Field, RayHit2D (*Raycast)(const NavigationGrid&, const Fixed2&, const Fixed2&)>
void Ray(benchmark::State& state) {
  Field grid;
  // A direction of length 1, scaled to the length in the argument.
  const Fixed2 way = Fixed2(3, 2).Normalized() * static_cast<int32_t>(state.range());
  Fixed2 from(-40, -30);
  auto* raycast = Raycast;
  benchmark::DoNotOptimize(raycast);  // so that neither version is inlined
  for (auto _ : state) {
    Fixed2 to = from + way;
    benchmark::DoNotOptimize(to);
    benchmark::DoNotOptimize(raycast(grid, from, to));
    // Moves the start by a half from -40 to -20 and then back, so the rays take turns among 41
    // parallel lines.
    from.X = from.X < -20 ? from.X + Fixed::Half : -40;
  }
}
// Gives the grid's member function the same signature as the plain version, so that both fit the
// template parameter.
RayHit2D Raycast(const NavigationGrid& grid, const Fixed2& from, const Fixed2& to) { return grid.Raycast(from, to); }
BENCHMARK(Ray<DrawnGrid, Raycast>)->Arg(5)->Arg(15)->Arg(60);
BENCHMARK(Ray<DrawnGrid, plain::Raycast>)->Arg(5)->Arg(15)->Arg(60);
BENCHMARK(Ray<Fortress, Raycast>)->Arg(5)->Arg(15)->Arg(60);
BENCHMARK(Ray<Fortress, plain::Raycast>)->Arg(5)->Arg(15)->Arg(60);

void RegionsAfterWallFalls(benchmark::State& state) {
  Fortress grid;
  // The wall itself stays in the map. Only its registration with the grid changes.
  INavigationBlocker* wall = &grid.map.walls.front();
  for (auto _ : state) {
    grid.UnregisterBlocker(wall);
    // Asks for one region in each of four layers, so the timed part covers the removal and
    // whatever the grid has to update for these layers.
    for (const int layer : {0, 2, 4, 6}) {
      benchmark::DoNotOptimize(grid.GetRegion({0, 0}, static_cast<NavigationLayer>(layer)));
    }
    state.PauseTiming();
    // Puts the wall back outside the timing, so that each iteration starts from the same fortress.
    grid.RegisterBlocker(wall);
    state.ResumeTiming();
  }
}
void PlainRegions(benchmark::State& state) {
  Fortress grid;
  for (auto _ : state) {
    for (const int layer : {0, 2, 4, 6}) {
      // The grid does not change here. The plain version is simply called again for the same four
      // layers.
      benchmark::DoNotOptimize(plain::GetRegions(grid, static_cast<NavigationLayer>(layer)));
    }
  }
}
BENCHMARK(RegionsAfterWallFalls);
BENCHMARK(PlainRegions);

}  // namespace
}  // namespace game
