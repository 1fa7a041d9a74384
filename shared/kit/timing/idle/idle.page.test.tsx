import { expect, test } from 'vitest'
import { registerIdleTask } from '.'

test("the page's engine runs a queued task, and one that comes after the flush", async () => {
  const ran: string[] = []
  for (const key of ['queued', 'late']) {
    registerIdleTask(key, 1, () => ran.push(key))
    await expect.poll(() => ran).toContain(key)
  }
})
