/*
 * Feeds one listener four failures, two codes in turn, to check that repeats of a code reach
 * neither the record nor the person.
 */
import { expect, test, vi } from 'vitest'
import { unsavedAppsListener } from './unsaved-apps'

test('each reason is recorded once, and a full disk is told to the person', () => {
  const recorded: unknown[] = []
  const message = vi.fn(async () => 0)
  const layer = { dialogs: { message }, app: {} } as unknown as Parameters<typeof unsavedAppsListener>[0]
  const hear = unsavedAppsListener(layer, (error) => recorded.push(error))
  const [notAllowed, full] = ['EACCES', 'ENOSPC'].map((code) => Object.assign(new Error(code), { code }))
  // Counts the dialogs after each error: EACCES shows none, the first ENOSPC one, and the repeats
  // leave it at 1.
  const told = [notAllowed, full, notAllowed, full].map((error) => {
    hear(error)
    return message.mock.calls.length
  })
  expect([recorded, told]).toEqual([
    [notAllowed, full],
    [0, 1, 1, 1],
  ])
})
