/** Does the work for each item, at most `limit` at a time, and returns the results in order. It ends at a failure. */
export async function mapLimit<Item, Result>(
  items: readonly Item[],
  limit: number,
  work: (item: Item) => Promise<Result>,
): Promise<Result[]> {
  const results: Result[] = []
  const waiting = [...items.entries()].reverse()
  async function lane() {
    for (let next = waiting.pop(); next; next = waiting.pop()) results[next[0]] = await work(next[1])
  }
  try {
    await Promise.all(Array.from({ length: Math.min(limit, items.length) }, lane))
    return results
  } finally {
    waiting.length = 0
  }
}
