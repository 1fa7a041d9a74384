import type { Bounds, Displays } from '@quendal/window-layer/port'
import { expect, test } from 'vitest'
import { builtPointerFor } from '../built/built-pointer'
import { lookTimes } from '../look-times'
import type { Opened } from '../published-apps'
import { isOfflineCode } from '../screens'
import { builtFormCanDraw, formToOpen, offersOtherForm } from './forms'
import { frontApp } from './front-app'
import { boundsFor, type Surroundings } from './placement'
import { type Refusal, type StandIn, standInFor } from './stand-in'

const published = (fields: Partial<Opened>): Opened => ({
  name: 'Desk',
  iconUrl: null,
  applet: null,
  companyHost: null,
  companyId: null,
  start: 'https://acme.example/team?tab=1#top',
  places: [],
  chat: { on: false },
  ...fields,
})

test.each<[Partial<Opened>, boolean]>([
  [{ applet: 'a' }, true],
  [{ applet: 'a', page: 'p' }, false],
  [{ applet: 'a', kind: 'game' }, false],
  [{ companySlug: 'acme' }, true],
  [{ kind: 'company', companySlug: 'acme', start: '' }, false],
  [{ kind: 'portal' }, false],
])('the built form draws %j: %s', (fields, drawn) => {
  const opened = published(fields)
  expect(builtFormCanDraw(opened)).toBe(drawn)
  expect({ built: formToOpen('built', opened), quick: formToOpen('quick', opened) }).toEqual({
    built: drawn ? 'built' : 'quick',
    quick: 'quick',
  })
  expect({ fromQuick: offersOtherForm('quick', opened), fromBuilt: offersOtherForm('built', opened) }).toEqual({
    fromQuick: drawn,
    fromBuilt: true,
  })
})

test.each<[Opened, object]>([
  [published({ applet: 'a' }), { applet: 'a' }],
  [
    published({ companySlug: 'acme', companyId: 'c' }),
    { company: { slug: 'acme', start: '/team?tab=1' }, organization: 'c' },
  ],
  [published({ companySlug: 'acme', start: 'nowhere' }), { company: { slug: 'acme', start: '/' } }],
  [
    published({ chat: { on: true, app: 'desk', assistant: 'x', sharedWithCompany: true } }),
    { chat: { assistant: 'x', sharedWithCompany: true, companyId: null } },
  ],
])('what the built form is handed (%#)', (opened, fields) => {
  expect(builtPointerFor('desk', opened)).toStrictEqual({ app: 'desk', ...fields })
})

test.each<[Parameters<typeof frontApp>, string | null]>([
  [['a', true, ['b'], ['a', 'b']], 'a'],
  [[null, true, ['a'], ['a']], null],
  [[null, false, ['b', 'a', 'closed'], ['a', 'b']], 'a'],
  [[null, false, [], ['a', 'b']], 'b'],
  [[null, false, ['closed'], []], null],
])('the app in front of %j is %s', (facts, front) => {
  expect(frontApp(...facts)).toBe(front)
})

const at = (x: number, y: number, width = 1280, height = 860): Bounds => ({ x, y, width, height })
const screenOf = (workArea: Bounds): Displays => {
  const display = { bounds: workArea, workArea }
  return { primary: () => display, matching: () => display }
}
const LARGE = at(0, 30, 1920, 1050)

test.each<[string, Bounds, Partial<Surroundings>, Bounds]>([
  ['alone: centred', LARGE, {}, at(320, 125)],
  ['on a small screen: never under 800 by 600', at(0, 0, 780, 700), {}, at(0, 50, 800, 600)],
  ['set off from the window in front', LARGE, { front: at(100, 100) }, at(128, 128)],
  ['past a window that is there', LARGE, { front: at(100, 100), others: [at(132, 124)] }, at(156, 156)],
  ['five pixels apart is another place', LARGE, { front: at(100, 100), others: [at(133, 128)] }, at(128, 128)],
  ['no lower than its frame fits', LARGE, { front: at(100, 180) }, at(128, 172)],
  ['from the top again', LARGE, { front: at(100, 180), others: [at(128, 172)] }, at(156, 30)],
  ['where it was', LARGE, { last: at(1799, 50, 900, 700) }, at(1799, 50, 900, 700)],
  ['not where too little of its width shows', LARGE, { last: at(1800, 50, 900, 700) }, at(320, 125)],
  ['not where too little of its height shows', LARGE, { last: at(0, 1000, 900, 700) }, at(320, 125)],
])('a new window stands %s', (_, area, around, bounds) => {
  expect(boundsFor(screenOf(area), { last: undefined, front: undefined, others: [], ...around })).toEqual(bounds)
})

test.each([
  ['from the home', undefined],
  ['where they all were last, half off the screen', at(500, 290, 1254, 656)],
])('apps opened %s stand apart, though the window manager keeps each on the screen', (_, last) => {
  const area = at(0, 0, 1366, 768)
  const home = at(203, 64, 960, 645)
  const open: Bounds[] = []
  for (let count = 0; count < 12; count++) {
    const { x, y, width, height } = boundsFor(screenOf(area), { last, front: home, others: open })
    open.push(at(Math.min(x, area.width - width - 2), Math.min(y, area.height - height - 25), width, height))
  }
  expect(new Set(open.map(({ x, y }) => `${x} ${y}`)).size).toBe(12)
})

test('network trouble, a wrong clock and a foreign certificate count as offline', () => {
  expect([-3, -6, -7, -21, -99, -100, -199, -200, -201, -207].filter(isOfflineCode)).toEqual([
    -7, -21, -100, -199, -201, -207,
  ])
})

/** Asked as somebody in the quick and in the built form, then as nobody in both. */
test.each<[Partial<Refusal>, ...StandIn[]]>([
  [{ status: 404 }, 'missing', 'missing', 'signed-out', 'signed-out'],
  [{ status: 403 }, 'denied', 'denied', 'signed-out', 'signed-out'],
  [{ status: 401 }, 'denied', 'denied', 'signed-out', 'signed-out'],
  [{ status: 500 }, 'failed', 'failed', 'failed', 'failed'],
  [{ failed: 'answered with something that is not JSON' }, 'failed', 'failed', 'failed', 'failed'],
  [{ unreached: true }, 'failed', 'offline', 'failed', 'offline'],
  [{ unreached: true, failed: 'fetch failed (CERT_NOT_YET_VALID)' }, 'clock', 'clock', 'clock', 'clock'],
])('in place of an app whose read ended with %j stand %s, %s, %s, %s', (refusal, ...expected) => {
  const read = { status: null, failed: 'fetch failed', unreached: false, ...refusal }
  const seen = [true, false].flatMap((asSomebody) =>
    (['quick', 'built'] as const).map((form) => standInFor(form, read, asSomebody)),
  )
  expect(seen).toEqual(expected)
})

test.each([
  [undefined, 60_000, 10_000],
  ['0', 60_000, 10_000],
  ['soon', 60_000, 10_000],
  ['-5', 1000, 1000],
  ['5000', 5000, 5000],
  ['Infinity', 2 ** 31 - 1, 10_000],
])('a look interval of %s', (asked, everyMs, againAfterMs) => {
  expect(lookTimes({ COMPANY_APP_LOOK_EVERY_MS: asked })).toEqual({ everyMs, againAfterMs })
})
