import { symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, test, vi } from 'vitest'
import { unsavedAppsListener } from './unsaved-apps'

function listener(record: (error: unknown) => void = () => {}) {
  const message = vi.fn(async (_: { readonly message: string }) => 0)
  const [clock, folder] = [new FakeClock(), temporaryFolder()]
  const layer = { clock, dialogs: { message }, app: { dataFolder: () => folder } }
  const hear = unsavedAppsListener(layer as unknown as Parameters<typeof unsavedAppsListener>[0], record)
  return { hear, message, clock, folder }
}

test('each reason is recorded once, and a full disk is told to the person', () => {
  const recorded: unknown[] = []
  const { hear, message } = listener((error) => recorded.push(error))
  const [notAllowed, full] = ['EACCES', 'ENOSPC'].map((code) => Object.assign(new Error(code), { code }))
  const told = [notAllowed, full, notAllowed, full].map((error) => {
    hear(error)
    return message.mock.calls.length
  })
  expect([recorded, told]).toEqual([
    [notAllowed, full],
    [0, 1, 1, 1],
  ])
})

test('a disk that fills while somebody writes is told soon, and so is one that fills again after they made room', async () => {
  const { message, clock, folder } = listener()
  const told: number[] = []
  for (const isFull of [true, true, false, true]) {
    // The last trial took its file away.
    if (isFull) symlinkSync('/dev/full', join(folder, 'trial.tmp'))
    await clock.advance(60_000)
    told.push(message.mock.calls.length)
  }
  expect(told).toEqual([1, 1, 1, 2])
  expect(message.mock.calls.map(([{ message }]) => message)).toEqual(['The disk is full', 'The disk is full'])
})
