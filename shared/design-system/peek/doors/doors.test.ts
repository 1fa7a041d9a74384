/*
 * Tests how a card chooses its doors: which kinds a row or a footer accepts, how many it keeps,
 * how many fit a given width, and which move to the overflow list. Rejected doors are reported on
 * the console, so two of the tests listen there and check the exact messages and their order.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { expect, test } from 'vitest'
import { doorBudget, splitDoors } from '../footer/budget'
import { takeRecordDoors, takeRowDoors } from './take-doors'
import { capPeekDoors, type PeekDoor } from './vocabulary'

const doors = (...kinds: string[]): PeekDoor[] => kinds.map((kind) => ({ kind }))
const labels = (taken: readonly { label: string }[]) => taken.map(({ label }) => label)

test('a row takes two doors, and says once what it leaves out', () => {
  const heard = heardConsole()
  // Three doors are turned down before the first "edit" counts, so rejected ones use up no place.
  // Both calls get the same list, yet each message is expected once.
  const given = [
    ...doors('duplicate', 'constructor'),
    { kind: 'action', label: ' ' },
    ...doors('edit', 'edit', 'edit', 'unseen'),
  ]
  expect([labels(takeRowDoors(given)), labels(takeRowDoors(given))]).toEqual([
    ['Edit', 'Edit'],
    ['Edit', 'Edit'],
  ])
  expect(heard.error).toEqual([
    ...['duplicate', 'constructor', 'action'].map(
      (kind) => `[Peek] row door "${kind}" cannot sit on a row — rows take peek, chat, edit, download, action`,
    ),
    '[Peek] more than 2 doors on one row — the rest are not drawn',
  ])
})

test('a footer takes three different doors', () => {
  const heard = heardConsole()
  // "__proto__" must count as unknown and not find an inherited property. The repeated "edit"
  // takes no second place, and "peek" is the fourth good door, so the cap falls there and "unseen"
  // is never reported as unknown.
  const taken = takeRecordDoors([
    { kind: '__proto__' },
    { kind: 'action', id: 'mute' },
    { kind: 'action', id: 'send', label: ' Send ', busy: true, menu: [] },
    { kind: 'edit', href: 'JavaScript:alert(1)' },
    ...doors('edit', 'chat', 'peek', 'unseen'),
  ])
  // toEqual ignores undefined properties, so these entries also state that the script address and
  // the empty menu are gone.
  expect(taken.map(({ label, href, menu }) => ({ label, href, menu }))).toEqual([
    { label: 'Send…' },
    { label: 'Edit' },
    { label: 'Open in chat' },
  ])
  expect(heard.error).toEqual([
    '[PeekCard] unknown door kind "__proto__" — add it to PEEK_DOORS in @quendal/design-system',
    '[PeekCard] action door "mute" has no label — an action door names its verb',
    '[PeekCard] door "edit" given twice — each door appears once',
    '[PeekCard] more than 3 record doors — "peek" and the rest are not drawn',
  ])
})

// The first gap ends the run: a door after an undefined one is dropped even though there would be
// room for it.
test('capPeekDoors keeps the leading run', () => {
  const [a, b, c] = doors('peek', 'chat', 'edit')
  expect([
    capPeekDoors([a, b, c]),
    capPeekDoors([a, b]),
    capPeekDoors([a, undefined, c]),
    capPeekDoors([undefined, b, c]),
  ]).toEqual([[a, b, c], [a, b], [a], []])
})

// The pair 176 and 171 brackets the width at which the second door no longer fits. At 40 px the
// reserved 80 exceed what is available, and the budget stops at 0.
test.for([
  [316, 6],
  [176, 2],
  [171, 1],
  [40, 0],
] as const)('%i px beside a filling primary and one fixed door hold %i doors', ([available, budget]) => {
  expect(doorBudget({ available, reserved: 80, fixedDoors: 1, doorSize: 28 })).toBe(budget)
})

// Once doors overflow, one place of the budget goes unused by them: three doors with a budget of 2
// draw only "peek". "duplicate" lands in the second list even with a budget of 6, and comes after
// the doors that did not fit.
test.for([
  ['peek chat edit', 3, 'peek chat edit', ''],
  ['peek chat edit', 2, 'peek', 'chat edit'],
  ['peek chat edit', -1, '', 'peek chat edit'],
  ['duplicate peek chat', 6, 'peek chat', 'duplicate'],
  ['duplicate peek chat', 2, 'peek', 'chat duplicate'],
] as const)('%s with a budget of %i', ([kinds, budget, drawn, more]) => {
  const split = splitDoors(takeRecordDoors(doors(...kinds.split(' '))), budget)
  expect([split.drawn, split.more].map((part) => part.map(({ key }) => key).join(' '))).toEqual([drawn, more])
})
