import type { JobRunEvent } from '@quendal/applets/contract'
import { expect, test, vi } from 'vitest'
import { MOST_EVENTS, RunEvents } from './run-events'

function heard(events: RunEvents) {
  const told: JobRunEvent[] = []
  events.on('run:1', (event) => void told.push(event))
  return told
}

test('however long a run is, nobody who comes late misses a word', () => {
  const events = new RunEvents()
  const { tell } = events.speak('run:1', { anew: true })
  const words = Array.from({ length: 4 * MOST_EVENTS }, (_, at) => `${at} `)
  for (const delta of words) {
    tell({ type: 'text', delta })
    tell({ type: 'status', status: 'generating' })
  }
  tell({ type: 'status', status: 'completed' })
  const late = heard(events)
  expect(late.length).toBeLessThanOrEqual(MOST_EVENTS)
  expect(late.map((event) => (event.type === 'text' ? event.delta : '')).join('')).toBe(words.join(''))
  expect(late.at(-1)).toEqual({ type: 'status', status: 'completed' })
})

test('of two who tell one run, only the later is heard, and no listener stops another', () => {
  const failed = vi.spyOn(console, 'error').mockImplementation(() => {})
  const events = new RunEvents()
  events.on('run:1', () => {
    throw new Error('no')
  })
  const told = heard(events)
  const first = events.speak('run:1', { anew: true })
  first.tell({ type: 'text', delta: 'One' })
  const second = events.speak('run:1', { anew: true })
  first.tell({ type: 'text', delta: 'One more' })
  second.tell({ type: 'text', delta: 'Two' })
  expect([told, heard(events), first.signal.aborted]).toEqual([
    [
      { type: 'text', delta: 'One' },
      { type: 'text', delta: 'Two' },
    ],
    [{ type: 'text', delta: 'Two' }],
    true,
  ])
  expect(failed).toHaveBeenCalledTimes(2)
  failed.mockRestore()
})
