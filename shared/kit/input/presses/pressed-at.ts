import { globalSlot } from '../../values/global-slot'

/** The engine dates presses by the clock of the screen's server, which begins anew after seven weeks. */
const LONGEST_WAIT_MS = 60_000

/** How late the promptest press so far was by the clock of the day. No press is quicker, so the rest was not its way here. */
const promptest = globalSlot('quendal.kit.promptest-press', (): { late?: number } => ({}))

/**
 * When the person made this press or key. A page that is busy hears of it much later, and can choose to be. But the engine
 * also dates presses too early by all the time that the computer has slept since the application began, or that its clock
 * was put forward: mostly before the page, which reads as 0.
 */
export function pressedAt({ timeStamp, isTrusted }: Pick<Event, 'timeStamp' | 'isTrusted'>): number {
  const now = performance.now()
  const wait = now - timeStamp
  if (timeStamp <= 0 || wait < 0 || wait >= LONGEST_WAIT_MS) return now
  const late = wait - (Date.now() - now)
  const least = promptest.late ?? late - wait
  // What scripts send is dated right.
  if (isTrusted) promptest.late = Math.min(late, promptest.late ?? late)
  return now - Math.min(wait, Math.max(0, late - least))
}
