const MOST_LINES = 40
const SAY_AGAIN_AFTER_MS = 10 * 60 * 1000

const lastSaid = new Map<string, number>()

/** Whether a fault of a stored file is worth telling: not again within minutes, though the file is drawn many times. */
export function passesReportGate(role: string, stamp: string, line: string): boolean {
  const now = Date.now()
  // The same fault of other data is still the same fault.
  const key = [role, stamp, line.replace(/\d+/g, '0')].join('\n')
  const before = lastSaid.get(key)
  if (before !== undefined && now - before < SAY_AGAIN_AFTER_MS) return false
  lastSaid.delete(key)
  lastSaid.set(key, now)
  const [oldest] = lastSaid.keys()
  if (lastSaid.size > MOST_LINES && oldest !== undefined) lastSaid.delete(oldest)
  return true
}
