import { expect, test, vi } from 'vitest'
import { RunRefused } from './refusals'
import { tellAll } from './tell-all'

test('a refusal has details only when they were given', () => {
  expect('details' in new RunRefused('a', 'b')).toBe(false)
  expect(new RunRefused('a', 'b', null)).toMatchObject({ name: 'RunRefused', kind: 'a', message: 'b', details: null })
})

test('a listener that throws or leaves keeps nobody from being told', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const told: string[] = []
  const listeners = new Set<(word: string) => void>()
  const last = (word: string) => told.push(word)
  listeners.add((word) => {
    told.push(word)
    listeners.delete(last)
  })
  listeners.add(() => {
    throw new Error('broken')
  })
  listeners.add(last)
  tellAll(listeners, 'a test', 'now')
  expect([told, logged.mock.calls.map(([complaint]) => complaint)]).toEqual([
    ['now', 'now'],
    ['intelligence: a test threw; the others were still told'],
  ])
  logged.mockRestore()
})
