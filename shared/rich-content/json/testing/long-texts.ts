// JSON of many megabytes, and how long a page stands still over it.

const record = (id: number) => ({ id, name: `Person ${id}`, email: `person-${id}@northwind.example`, tags: ['a', 'b'] })

/** Texts of about so many million characters. */
export const longJson: Readonly<Record<string, (megabytes: number) => string>> = {
  'many lines': (size) => `[${'\n  "A line of thirty letters.",'.repeat(size * 32_000)}\n  0\n]`,
  'one line': (size) => `[${'"A word",'.repeat(size * 110_000)}0]`,
  'one string': (size) => JSON.stringify('A word '.repeat(size * 142_000)),
  records: (size) => JSON.stringify(Array.from({ length: size * 10_000 }, (_, id) => record(id))),
}

/** The longest time, in milliseconds, for which the page did nothing else while the work went on. */
export async function longestPause(work: () => Promise<unknown>): Promise<number> {
  let last = performance.now()
  let longest = 0
  const timer = setInterval(() => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
  })
  await work()
  await new Promise((resolve) => setTimeout(resolve, 500))
  clearInterval(timer)
  return longest
}

export async function until(isSo: () => unknown): Promise<void> {
  while (!isSo()) await new Promise((resolve) => setTimeout(resolve, 5))
}

/** By hand: asking for roles takes longer, the more there is on the page. */
export const press = (container: Element, name: string) => async () =>
  [...container.querySelectorAll('button')]
    .find((button) => [button.ariaLabel, button.textContent].includes(name))
    ?.click()
