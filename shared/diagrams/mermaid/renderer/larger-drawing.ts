import type { Drawing } from '../runtime/drawing-queue'

export interface ChosenDrawing extends Drawing {
  /** It runs another way than the text that was to be drawn says. */
  readonly isOtherWay?: boolean
}

/** Below this, a drawing that is shown whole is a strip in which nobody can read a word. */
const LEAST_SCALE = 0.5

/** The scale at which the drawing fits the width. */
function scaleIn({ svg }: Drawing, width: number): number {
  const natural = /viewBox="[-\d.]+[ ,]+[-\d.]+[ ,]+([\d.]+)/.exec(svg)?.[1]
  return natural && width > 0 ? Math.min(1, width / Number(natural)) : 1
}

/** The drawing, or one that runs the other way where the first would be too small to read and the other is larger. */
export async function largerDrawing(
  first: Drawing,
  width: number,
  drawOtherWay: () => Promise<Drawing> | undefined,
): Promise<ChosenDrawing> {
  const scale = scaleIn(first, width)
  if (scale >= LEAST_SCALE) return first
  // The first one stands where the other can't be drawn.
  const other = await drawOtherWay()?.catch(() => undefined)
  return other && scaleIn(other, width) > scale ? { ...other, isOtherWay: true } : first
}
