import { beforeEach, describe, expect, test, vi } from 'vitest'
import { HELD_SLOT_MS, REVEAL_SLOT_MS, RevealQueue } from './reveal-queue'
import { type BlockLook, Settling } from './settling'

describe('the queue', () => {
  let queue: RevealQueue
  let shown: string[]

  beforeEach(() => {
    vi.useFakeTimers()
    queue = new RevealQueue()
    shown = []
    return () => void vi.useRealTimers()
  })

  const add = (name: string) => queue.add(() => void shown.push(name))

  test('blocks appear one by one, each after the one before has drawn; those on screen first', () => {
    const [above, alsoAbove, seen, alsoSeen] = ['above', 'also above', 'seen', 'also seen'].map(add)
    for (const block of [above, alsoAbove]) block?.place(false)
    for (const block of [seen, alsoSeen]) block?.place(true)
    vi.advanceTimersByTime(0)
    expect(shown).toEqual(['seen'])
    for (const _ of shown.concat('', '')) {
      queue.drawn()
      vi.advanceTimersByTime(0)
    }
    expect(shown).toEqual(['seen', 'also seen', 'above', 'also above'])
  })

  test('a part that is still loading keeps the next block waiting, but not for ever', () => {
    for (const name of ['one', 'two', 'three']) add(name).place(true)
    vi.advanceTimersByTime(0)
    const release = queue.hold()
    queue.drawn()
    vi.advanceTimersByTime(HELD_SLOT_MS - 1)
    expect(shown).toEqual(['one'])
    release()
    release()
    vi.advanceTimersByTime(0)
    expect(shown).toEqual(['one', 'two'])
    queue.hold()
    queue.drawn()
    vi.advanceTimersByTime(HELD_SLOT_MS + 1)
    expect(shown).toEqual(['one', 'two', 'three'])
  })

  test('a block that never draws loses its slot, one that leaves is skipped, and hidden pages show theirs too', () => {
    add('one')
    add('two').cancel()
    add('three')
    vi.advanceTimersByTime(REVEAL_SLOT_MS - 1)
    expect(shown).toEqual(['one'])
    vi.advanceTimersByTime(REVEAL_SLOT_MS)
    expect(shown).toEqual(['one', 'three'])
  })
})

describe('settling', () => {
  /** One look for each frame of 16 ms. */
  const verdictsOf = (looks: readonly Partial<BlockLook>[]) => {
    const settling = new Settling()
    return looks.map((look, index) =>
      settling.judge({ atMs: index * 16, height: 100, isBusy: false, isWaiting: false, ...look }),
    )
  }

  test.for([
    ['three steady frames', [{}, {}, {}, {}], 'settled'],
    ['growth within half a pixel', [{}, { height: 100.4 }, { height: 100.8 }, { height: 101.2 }], 'settled'],
    ['growth beyond it', [{}, {}, {}, { height: 101 }], 'moving'],
    ['a part that still loads', [{}, {}, {}, { isBusy: true }], 'moving'],
    ['a wait, after which all begins anew', [{}, {}, {}, { isWaiting: true }, {}, {}, {}], 'moving'],
    ['ten minutes in a hidden window', [{ isBusy: true }, { isBusy: true, atMs: 600_000 }], 'moving'],
    ['too long a load', Array.from({ length: 160 }, () => ({ isBusy: true })), 'overdue'],
  ] as const)('after %s', ([, looks, verdict]) => {
    expect(verdictsOf(looks).at(-1)).toBe(verdict)
  })
})
