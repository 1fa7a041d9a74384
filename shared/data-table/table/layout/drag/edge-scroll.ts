/**
 * Runs a loop of animation frames that scrolls a box by 12 px a frame while the held centre is
 * within 80 px of a side; in a box from 100 to 700, a centre at 650 scrolls right.
 */
const EDGE_PX = 80
const STEP_PX = 12

/** Scrolls a box sideways while something is held near one of its edges. */
export function createEdgeScroll() {
  let frame: number | undefined
  let run: (() => void) | undefined
  const stop = () => {
    if (frame !== undefined) cancelAnimationFrame(frame)
    frame = undefined
    run = undefined
  }
  return {
    stop,
    follow(box: HTMLElement | null, centre: number) {
      const { left = 0, right = 0 } = box?.getBoundingClientRect() ?? {}
      const step = centre < left + EDGE_PX ? -STEP_PX : centre > right - EDGE_PX ? STEP_PX : 0
      if (!box || step === 0) return stop()
      run = () => {
        box.scrollLeft += step
        frame = requestAnimationFrame(() => run?.())
      }
      // A waiting frame picks up the new `run`, so repeated calls never start a second loop.
      frame ??= requestAnimationFrame(() => run?.())
    },
  }
}
