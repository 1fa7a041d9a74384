/** Runs the work once the calls have paused for that long. */
export function debounce(work: () => void, pauseMs: number): () => void {
  let timer: number | undefined
  return () => {
    window.clearTimeout(timer)
    timer = window.setTimeout(work, pauseMs)
  }
}
