import { expect, test, vi } from 'vitest'
import { fullDiskTeller } from './full-disk'

test('a full disk is told once, and no other failure', () => {
  const message = vi.fn(async () => 0)
  const tell = fullDiskTeller({ dialogs: { message } })
  const told = ['EACCES', 'ENOSPC', 'EDQUOT'].map((code) => {
    tell(Object.assign(new Error(code), { code }))
    return message.mock.calls.length
  })
  expect(told).toEqual([0, 1, 1])
})
