/*
 * Checks how the chosen organization is encoded in a cookie, found again among several copies, and
 * written or cleared on a page. Header tests need no page; those for writing stub a global
 * `document` that records each assignment.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createActiveOrgCookie, parseCookieHeader } from './organization-cookie'

/**
 * The final f gives even the ids made of digits a letter, so that changing the case has an effect
 * on them.
 */
const [ADA, BEN, ONE, TWO] = ['a', 'b', '1', '2'].map((digit) => `${digit.repeat(8)}-0000-0000-0000-00000000000f`) as [
  string,
  string,
  string,
  string,
]
/**
 * Mixed case, because the configured domain has to be lowercased before it is compared.
 */
const codec = createActiveOrgCookie({ apexDomains: ['Orvek.Example'] })
/**
 * Repeats one name, as a browser does when it holds a host-only and an apex-wide copy.
 */
const header = (...values: string[]) => values.map((value) => `orvek-active-org=${value}`).join('; ')

// Without this the stubbed page would still be there for the last test.
afterEach(() => vi.unstubAllGlobals())

test.each([
  ['behind somebody else’s', header(`${BEN}:${ONE}`, `${ADA}:${TWO}`), TWO],
  ['behind a malformed copy', header('nonsense', `${ADA}:${ONE}`, `${ADA}:${TWO}`), ONE],
  ['in capitals', header(`${ADA}:${ONE}`.toUpperCase()), ONE],
  ['with an escaped colon', header(`${ADA}%3A${ONE}`), ONE],
  ['of somebody else only', header(`${BEN}:${ONE}`), null],
  ['with two colons, or a half missing', header(`${ADA}:${ONE}:`, `${ADA}:`, `${ADA}:acme`), null],
  ['under another name', `other=${ADA}:${ONE}`, null],
  ['in no header', undefined, null],
])('a choice %s', (_case, cookies, organization) => {
  expect(codec.readFromCookieHeader(cookies, ADA.toUpperCase())).toBe(organization)
  // Without a person no choice is given out, even if the header holds one.
  expect(codec.readFromCookieHeader(cookies, null)).toBeNull()
})

test('a header is read piece by piece', () => {
  // Only the first equals sign separates name and value. A piece without a name is dropped, and
  // '100%' stays as it is because it can't be decoded.
  expect(parseCookieHeader(' a = b=c ; flag; =x; d=100%; a=2')).toEqual([
    { name: 'a', value: 'b=c' },
    { name: 'flag', value: '' },
    { name: 'd', value: '100%' },
    { name: 'a', value: '2' },
  ])
})

test.each([
  ['orvek.example', '.orvek.example'],
  ['WWW.orvek.example:8443', '.orvek.example'],
  ['notorvek.example', undefined],
  ['localhost:3000', undefined],
  [undefined, undefined],
])('the cookie of %s has the domain %s', (host, domain) => {
  // The comparison includes the leading dot, so 'notorvek.example' does not pass for a host under
  // 'orvek.example'. The port is cut off first.
  expect(codec.optionsForHost(host).domain).toBe(domain)
})

test('ids that are no UUIDs are not written', () => {
  // Unchecked, this id would add an attribute of its own to the cookie line.
  expect(() => codec.serialize('localhost', { userId: ADA, organizationId: 'acme; Path=/x' })).toThrow(
    'encodeActiveOrgSelection: userId and organizationId must both be UUIDs.',
  )
})

test.each([
  [
    'https://www.orvek.example',
    [
      'orvek-active-org=; Path=/; Max-Age=0; SameSite=Lax; Secure',
      `orvek-active-org=${ADA}:${ONE}; Path=/; Max-Age=31536000; SameSite=Lax; Domain=.orvek.example; Secure`,
      'orvek-active-org=; Path=/; Max-Age=0; SameSite=Lax; Secure',
      'orvek-active-org=; Path=/; Max-Age=0; SameSite=Lax; Domain=.orvek.example; Secure',
    ],
  ],
  [
    'http://localhost:3000',
    [
      `orvek-active-org=${ADA}:${ONE}; Path=/; Max-Age=31536000; SameSite=Lax`,
      'orvek-active-org=; Path=/; Max-Age=0; SameSite=Lax',
    ],
  ],
])('a page at %s writes and clears its choice', (address, lines) => {
  const written: string[] = []
  vi.stubGlobal('document', {
    location: new URL(address),
    // Gives a fixed choice whatever was written, so the final read shows that the page's cookie is
    // consulted.
    get cookie() {
      return header(`${ADA}:${TWO}`)
    },
    set cookie(line) {
      written.push(line)
    },
  })
  codec.write({ userId: ADA.toUpperCase(), organizationId: ONE })
  codec.clear()
  // Under the apex domain the host-only copy is expired before each write, which makes four lines.
  // On localhost there is one kind of cookie, hence two.
  expect(written).toEqual(lines)
  expect(codec.read(ADA)).toBe(TWO)
})

test('without a page nothing is read or written', () => {
  codec.write({ userId: ADA, organizationId: ONE })
  expect(codec.read(ADA)).toBeNull()
})
