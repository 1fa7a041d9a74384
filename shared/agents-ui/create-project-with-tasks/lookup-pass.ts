import type { CreatedProject } from './find-created-project'

const LOOKUP_DELAYS_MS = [1000, 3000, 7000, 15_000, 30_000, 60_000]

/** Looks for the project again and again for a minute. `finish` hears what was found, or null; not once it is stopped. */
export function startLookupPass(
  find: () => Promise<CreatedProject | null>,
  finish: (project: CreatedProject | null) => void,
): () => void {
  let isOver = false
  const stop = () => {
    isOver = true
    for (const timer of timers) clearTimeout(timer)
  }
  async function look(isLast: boolean): Promise<void> {
    const project = await find().catch((failure: unknown) => {
      console.error('[rich-content/directives] the created project could not be read', failure)
      return null
    })
    if (isOver || !(project || isLast)) return
    stop()
    finish(project)
  }
  const last = LOOKUP_DELAYS_MS.length - 1
  const timers = LOOKUP_DELAYS_MS.map((delay, index) => setTimeout(look, delay, index === last))
  return stop
}
