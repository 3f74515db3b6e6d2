"""Finds places for things, so that nothing covers anything and nothing lies under the HUD."""


class Floor:
    """A grid of cells. Things take them from the middle outwards, leaving gaps while there are enough."""

    def __init__(self, size, left, bottom, cell, columns, rows):
        self.size, self.corner, self.cell = size, (left, bottom), cell
        self.columns = sorted(range(columns), key=lambda column: ((column - columns // 2) % 2, abs(column - columns // 2 + 0.1)))
        self.rows, self.taken, self.count = rows, set(), 0

    def middle(self, column, row, wide=1, high=1):
        return self.corner[0] + (column + wide / 2) * self.cell[0], self.corner[1] + (row + high / 2) * self.cell[1]

    def occupy(self, place, size):
        for column in self.columns:
            for row in range(self.rows):
                x, y = self.middle(column, row)
                if abs(x - place[0]) < (size[0] + self.cell[0]) * 0.45 and abs(y - place[1]) < (size[1] + self.cell[1]) * 0.45:
                    self.taken.add((column, row))

    def find(self, size, rows):
        """The middle of a free place whose lowest row is one of those given, the earlier the better."""
        wide, high = (max(1, round(side / cell + 0.25)) for side, cell in zip(size, self.cell))
        self.count += 1
        emptiest_first = sorted(self.columns, key=lambda column: sum((column, row) in self.taken for row in range(self.rows - 1)))
        for row in rows:
            for column in emptiest_first:
                cells = {(column + i, row + j) for i in range(wide) for j in range(high)}
                if column + wide <= len(self.columns) and row + high <= self.rows and not cells & self.taken:
                    self.taken |= cells
                    return self.middle(column, row, wide, high)
        raise ValueError("no free place is left: let things share one, or give at=")
