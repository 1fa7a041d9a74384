import { expect } from 'vitest'

/** Looks again and again until the expectation holds. A look that throws is one more reason to look again. */
export const eventually = <Seen>(look: () => Seen, message?: string) => expect.poll(look, { interval: 50, message })

/** Waits until the look finds something, and answers that. */
export async function found<Thing>(what: string, look: () => Promise<Thing | null | undefined>): Promise<Thing> {
  let thing: Thing | null | undefined
  await eventually(async () => {
    thing = await look()
    return thing !== null && thing !== undefined
  }, `waited in vain for ${what}`).toBe(true)
  return thing as Thing
}
