import { expect, test } from 'vitest'
import type { AppletViewer } from '../../contract'
import { forgetWordsOfOthers, type WrittenIn, wordsName } from './words'

const viewer = (userId: string | null, activeOrganizationId = 'northwind'): AppletViewer => ({
  ...{ userId, activeOrganizationId, organizationIds: [], guest: userId === null },
})
const HERE: WrittenIn = {
  viewer: viewer('ada'),
  appletId: 'orders',
  route: { path: ['orders', '1'], params: {} },
  place: '',
  box: 'Notes',
}

test('whatever tells two boxes apart gives them words of their own', () => {
  const others: Partial<WrittenIn>[] = [
    { viewer: viewer('ben') },
    { viewer: viewer('ada', 'zest') },
    { appletId: 'stock' },
    { route: { path: ['orders', '2'], params: {} } },
    { route: { path: ['orders', '1'], params: { line: '2' } } },
    { route: { path: ['orders/1'], params: {} } },
    { place: 'chat-1' },
    { box: 'Notes/2' },
  ]
  const names = [HERE, ...others.map((other) => ({ ...HERE, ...other }))].map(wordsName)
  expect(new Set(names).size).toBe(names.length)
})

test('who has signed out leaves no words behind', () => {
  const nameFor = (userId: string | null) => wordsName({ ...HERE, viewer: viewer(userId) })
  const storage = Object.assign(Object.create({ removeItem: (name: string) => delete storage[name] }), {
    [nameFor('ada')]: 'Hers',
    [nameFor('ada2')]: 'Theirs',
    [nameFor(null)]: 'A visitor’s',
    other: 'Not ours',
  })
  forgetWordsOfOthers(viewer('ada'), storage)
  expect(Object.keys(storage)).toEqual([nameFor('ada'), 'other'])
})
