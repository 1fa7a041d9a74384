/**
 * Does the work, unless a page of this browser already does work of that name. Such work also ends when its page goes
 * away.
 */
export async function oneAtATime<Answer>(
  name: string,
  work: () => Promise<Answer>,
  busy: () => Answer,
): Promise<Answer> {
  // Only pages with an address of their own have locks.
  const held = await globalThis.navigator?.locks?.query().catch(() => undefined)
  if (!held) return work()
  return navigator.locks.request(name, { ifAvailable: true }, (lock) => (lock ? work() : busy()))
}
