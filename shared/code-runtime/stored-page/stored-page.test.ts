import { expect, test } from 'vitest'
import { formatPageValue, type PageClientCode, pageClientModuleBody, readStoredHtmlPage, storedPageHookValues } from '.'

const HTML = { v: 1, kind: 'html', mode: 'inline', html: 'x' } as const
const READ = { ...HTML, shell: 'company', metadata: {}, forms: 0, why: '' }

test.for([
  [{ ...HTML, shell: 'frame', metadata: [], forms: '2', why: 3 }, READ],
  [
    { ...HTML, shell: 'none', metadata: { title: 'A' }, forms: 2, why: 'script' },
    { ...READ, shell: 'none', metadata: { title: 'A' }, forms: 2, why: 'script' },
  ],
  [{ ...HTML, v: 2 }, null],
  [{ ...HTML, mode: 'popup' }, null],
  [{ ...HTML, html: null }, null],
  [[HTML], null],
  [null, null],
])('the stored value %j', ([stored, page]) => {
  expect(readStoredHtmlPage(stored)).toEqual(page)
})

const lateEvening = new Date(2026, 2, 5, 23, 30)
const at = (day: number, hour: number) => new Date(2026, 2, day, hour).getTime()

test.for<[format: string, values: unknown[], text: string]>([
  ['year', [], '2026'],
  ['number', [1234.5], '1,234.5'],
  ['number', ['many'], 'many'],
  ['number', [null], ''],
  ['money', [5], '$5.00'],
  ['money', [500, 'JPY'], '¥500'],
  ['money', ['free'], 'free'],
  ['date', ['2026-03-05'], 'Mar 5, 2026'],
  ['date', ['soon'], 'soon'],
  ['relative', ['2026-03-05'], 'today'],
  ['relative', [at(6, 1)], 'tomorrow'],
  ['relative', [at(4, 23)], 'yesterday'],
  ['relative', ['2026-03-08'], 'in 3 days'],
])('fmt.%s of %j', ([format, values, text]) => {
  expect(formatPageValue(format, values, lateEvening)).toBe(text)
})

test('an unknown format is refused', () => {
  expect(() => formatPageValue('weekday', [], lateEvening)).toThrow('fmt.weekday is not a format')
})

const CODE: PageClientCode = { source: '', islands: [], hooks: [] }
const treeWith = (client: PageClientCode | null) => ({ main: { ps: [], lets: [] }, components: {}, client })

test('browser code gets the site data that it asks for', () => {
  const data = {
    company: { name: 'Northwind' },
    nav: {},
    viewer: { signedIn: true, accountHref: '/account', homeHref: '/hub', homeLabel: 'Home', token: 'x' },
  }
  const addresses = { profileHref: '/settings', signInHref: 'javascript:alert(1)' }
  const valuesOf = (client: PageClientCode | null) => storedPageHookValues(treeWith(client), data, addresses)
  const { token: _, ...viewer } = data.viewer

  expect(valuesOf(null)).toEqual({})
  expect(valuesOf({ ...CODE, hooks: ['useCompany', 'useKpis', 'toString', 'useViewer'] })).toEqual({
    company: data.company,
    viewer,
  })
  expect(valuesOf({ ...CODE, source: 'return <SignInBox/>' })).toEqual({})
  expect(valuesOf({ ...CODE, source: 'return <SignIn/>' })).toEqual({
    viewer,
    account: { accountHref: '/account', homeHref: '/hub', homeLabel: 'Home', profileHref: '/settings' },
  })
})

test('the default export of browser code becomes a constant', () => {
  const source = 'const A = 1\nexport default function () {} ; \nconst B = 2'
  const defaultAt = [source.indexOf('export'), source.indexOf('function'), source.indexOf('\nconst B')] as const
  expect(pageClientModuleBody({ ...CODE, source, defaultAt, islands: ['A', 'default'] })).toEqual({
    body: 'const A = 1\nconst __OrvekDefault = function () {} ;\nconst B = 2',
    parts: '"A": A, "default": __OrvekDefault',
  })
  expect(pageClientModuleBody({ ...CODE, source: 'let a' }).body).toBe('let a\nconst __OrvekDefault = null;')
})
