#pragma once

#include "engine/canvas/graphic.h"

//     Grid: {density: 20, thickness: 2, color: "#FFFFFF20"}
//     IntersectedGrid: {density: 20, thickness: 2, intersectionColor: "#FFFFFF"}

namespace game {

/// Draws lines, `density` apart, from the left and bottom edges of its rectangle on.
class Grid : public Graphic {
 public:
  void Describe(Fields& fields) override;

 protected:
  void PopulateMesh(CanvasMesh& mesh) override;

  glm::ivec2 CountLines() const;
  /// The square in which a column and a row cross.
  Rect GetCrossing(int column, int row) const;

 private:
  float density_ = 20;
  float thickness_ = 2;
};

/// Paints the crossings in another colour.
class IntersectedGrid final : public Grid {
 public:
  void Describe(Fields& fields) override;

 private:
  void PopulateMesh(CanvasMesh& mesh) override;

  Color intersectionColor_ = WHITE;
};

}  // namespace game
