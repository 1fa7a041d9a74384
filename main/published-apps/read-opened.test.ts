/*
 * Checks how the platform's answer about an app or a company site becomes the record that a window
 * is opened from. Fake networks return fixed JSON and a status, so each test decides what the
 * platform says and looks at the outcome. Apps can be refused with an error, while a site opens in
 * spite of a failed read and carries the problem as text. Reading as the person adds a second try
 * through the account's profile.
 */
import { FakeClock } from '@quendal/window-layer/fake/clock'
import { expect, test, vi } from 'vitest'
import { quickPointer } from '../pointer'
import { appsWereNotRead, companySignInApp, readOpened, readOpenedAsPerson } from './read-opened'

const platform = 'https://www.orvek.example'
const origin = 'https://acme.example'
const crm = quickPointer('crm')
const least = { id: 'crm', name: 'CRM', start: `${origin}/crm` }
const companyId = '0A1B2C3D-0000-4000-8000-000000000001'

/**
 * The response is built inside the function because a body can be read only once, and one fake may
 * be asked again.
 */
const answering = (json: unknown, status = 200) => ({
  clock: new FakeClock(),
  fetch: vi.fn(async (_address: unknown) => Response.json(json, { status })),
})
const read = (json: unknown, onDropped = () => {}) => readOpened(answering(json), crm, platform, onDropped)

// Direction marks vanish from the names, an empty page becomes null, and the company's name and
// the revision are cut to 120 and 200 characters. The places of `inside` come before those of
// `always_allowed`.
test('reads all that the platform publishes of an app, and drops what is no place', async () => {
  const onDropped = vi.fn()
  const answer = {
    ...least,
    name: '\u2067C\u202ERM',
    icon_url: `${origin}/icon.png`,
    applet: 'board',
    kind: 'applet',
    page: '',
    company: { host: 'acme.example', id: companyId, slug: 'acme', name: ` \u202E${'n'.repeat(130)}` },
    inside: [{ origin, prefix: '/crm' }, { origin: `${origin}/`, prefix: '/x' }, null],
    always_allowed: [{ origin: platform, prefix: '/help' }],
    frames: [],
    revision: 'r'.repeat(250),
    chat: { on: true, assistant: 'agent', shared_with_company: true },
  }
  expect(await read(answer, onDropped)).toEqual({
    name: 'CRM',
    iconUrl: `${origin}/icon.png`,
    applet: 'board',
    kind: 'applet',
    page: null,
    companyHost: 'acme.example',
    companyId,
    companySlug: 'acme',
    companyName: 'n'.repeat(120),
    start: least.start,
    places: [
      { origin, prefix: '/crm' },
      { origin: platform, prefix: '/help' },
    ],
    frames: [],
    revision: 'r'.repeat(200),
    chat: { on: true, app: 'crm', assistant: 'agent', sharedWithCompany: true },
  })
  // The null element has neither origin nor prefix, so it is told as two empty texts with a space
  // between.
  expect(onDropped.mock.calls).toEqual([[`${origin}/ /x`], [' ']])
})

test('of a long list of things that are no places only the first are told', async () => {
  const onDropped = vi.fn()
  await read({ ...least, inside: Array(1000).fill({ origin: 'x', prefix: '' }) }, onDropped)
  expect(onDropped).toHaveBeenCalledTimes(10)
})

// A shown name ends at 200 characters: "C Exec=x " takes 9, which leaves 191 for the M's. The slug
// gives an icon address only when `icon_url` is absent or empty; an http icon is dropped without
// falling back to it.
test.for([
  [{ name: '' }, { name: '', frames: null, places: [], revision: null }],
  [{ name: `C\r\nExec=x\0\u2028${'M'.repeat(2_000_000)}` }, { name: `C Exec=x ${'M'.repeat(191)}` }],
  [{ name: `Payroll${'\u2003\u3164\u2800'.repeat(50)}2` }, { name: 'Payroll 2' }],
  [{ company: { slug: 'acme' } }, { iconUrl: `${platform}/api/company-app/icon/acme/192` }],
  [{ company: { slug: 'acme' }, icon_url: 'http://acme.example/i.png' }, { iconUrl: null }],
  [
    { company: { slug: 'Acme', id: 'short', name: '  ' } },
    { iconUrl: null, companySlug: null, companyId: null, companyName: null },
  ],
  [{ chat: { on: 'true' } }, { chat: { on: false } }],
] as const)('an answer with %j', async ([fields, expected]) => {
  expect(await read({ ...least, ...fields })).toMatchObject(expected)
})

// The id is compared exactly, capitals included, before the name and start are looked at.
test.for([
  [{ ...least, id: 'CRM' }, 'answered for app CRM'],
  [null, 'answered for app undefined'],
  [{ ...least, start: 'http://acme.example' }, 'answered without a usable name and https start'],
  [{ ...least, name: 7 }, 'answered without a usable name and https start'],
] as const)('%j is refused', async ([answer, words]) => {
  await expect(read(answer)).rejects.toThrow(`${platform}/api/company-app/apps/crm ${words}`)
})

// Only a 404 in a profile other than the account's leads to a second read. The network passed
// first answers 500, so these outcomes also show that the profiles' own `fetch` is used.
test.for([
  [404, 'persist:app-crm', 'CRM'],
  [403, 'persist:app-crm', 403],
  [404, 'persist:account', 404],
] as const)('after a %s in %s, reading as the person gives %s', async ([status, name, outcome]) => {
  const own = { name, ...answering({}, status) }
  const account = { name: 'persist:account', ...answering(least) }
  const reading = readOpenedAsPerson(answering({}, 500), crm, platform, () => {}, own, account)
  expect(await reading.then((opened) => opened.name).catch((error) => error.status)).toBe(outcome)
})

// The order of kinds beats the order in the list, and the list decides between equals: "b" wins
// over "c". When no kind is a known one, the first valid id is taken, so "no id", which has a
// space, is passed over.
test.for([
  [
    [
      { id: 'a', kind: 'portal' },
      { id: 'b', kind: 'company' },
      { id: 'c', kind: 'company' },
    ],
    { app: 'b' },
  ],
  [
    [
      { id: 'a', kind: 'new' },
      { id: 'b', kind: 'applet' },
    ],
    { app: 'b' },
  ],
  [[null, { id: 'no id', kind: 'company' }, { id: 'a' }, { id: 'b', kind: 'new' }], { app: 'a' }],
  [
    'none',
    { problem: "acme.example has no published app to sign in to. Open the link to your company's app instead." },
  ],
] as const)('a company with the apps %j signs in through %j', async ([apps, expected]) => {
  const signIn = await companySignInApp(answering({ apps }), platform, 'acme.example')
  expect({ signIn, appsWereNotRead: appsWereNotRead(signIn) }).toEqual({ signIn: expected, appsWereNotRead: false })
})

// The port belongs to the host that is asked for, and its colon is encoded as "%3A" in the query.
test("a site can be opened even when its company's apps cannot be read", async () => {
  const site = { kind: 'site', origin: `${origin}:8443` } as const
  const list = `${platform}/api/company-app/apps?company=acme.example%3A8443`
  const problem = `The company's apps could not be read (${list} answered 500).`
  expect(await readOpened(answering({}, 500), site, platform, () => {})).toEqual({
    name: 'acme.example:8443',
    iconUrl: null,
    applet: null,
    companyHost: 'acme.example:8443',
    companyId: null,
    start: `${site.origin}/`,
    places: [
      { origin: site.origin, prefix: '' },
      { origin: platform, prefix: '/api/org-space/carry' },
    ],
    chat: { on: false },
    signInApp: null,
    signInProblem: problem,
  })
  // The two kinds of problem are told apart only by how the text begins, so that wording must stay
  // the same in both places.
  expect(appsWereNotRead({ problem })).toBe(true)
})
