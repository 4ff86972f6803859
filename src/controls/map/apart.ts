type Point = [x: number, y: number]

/** The round part of a marker: the head of a pin, or a disc. */
export interface Head {
  /** The marker's place on the map, in pixels. */
  place: Point
  /** How far a pin's head is above its place; 0 for a disc. */
  height: number
  /** This head never moves: the others make way. */
  fixed?: boolean
}

/** Heads with fewer pixels between their centres cover each other. */
const ROOM = 36
/** How many pixels a disc may move from its place, and by what angle a pin may lean. */
const SHIFT = 26
const LEAN = 1.3

/** Moves heads apart that cover each other. Answers where each head is in relation to its place. */
export function apart(heads: Head[]): Point[] {
  const moved = heads.map(({ height }): Point => [0, -height])
  const at = (i: number): Point => [heads[i].place[0] + moved[i][0], heads[i].place[1] + moved[i][1]]
  for (let round = 0; round < 40; round++) {
    let isCrowded = false
    for (let i = 0; i < heads.length; i++) {
      for (let j = i + 1; j < heads.length; j++) {
        const [a, b] = [at(i), at(j)]
        const [x, y] = [b[0] - a[0], b[1] - a[1]]
        const distance = Math.hypot(x, y)
        if (distance >= ROOM) continue
        isCrowded = true
        // Two heads on the same spot part sideways.
        const [toX, toY] = distance < 1 ? [1, 0] : [x / distance, y / distance]
        const push = (ROOM - distance) / (heads[i].fixed || heads[j].fixed ? 1 : 2)
        move(i, -toX * push, -toY * push)
        move(j, toX * push, toY * push)
      }
    }
    if (!isCrowded) break
  }
  return moved

  function move(i: number, x: number, y: number) {
    const { height, fixed } = heads[i]
    if (fixed) return
    const [toX, toY] = [moved[i][0] + x, moved[i][1] + y]
    if (height) {
      const angle = Math.max(-LEAN, Math.min(LEAN, Math.atan2(toX, -toY)))
      moved[i] = [height * Math.sin(angle), -height * Math.cos(angle)]
    } else {
      const share = Math.min(1, SHIFT / Math.hypot(toX, toY))
      moved[i] = [toX * share, toY * share]
    }
  }
}
