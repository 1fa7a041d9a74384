/*
 * Checks how a site's files are chosen, how templates are followed, which paths name a screen, and
 * how a company's links and links to data tables are recognised. The tests of readSiteFiles call
 * options() anew for each read, so the reads share no mock.
 */
import { expect, test, vi } from 'vitest'
import { companyLinks, SOCIAL_LINKS, socialNetworkOf } from './company-links'
import { isOwnWorkspaceApp, SCREEN_KEYS, screenOfPath, systemScreenKey } from './screens'
import { readSiteFiles, type SiteFileOptions } from './site-files'
import { newestTemplateKey, templatePageFile } from './templates'
import { DATA_TABLE_LINK } from './words'

/**
 * sign-in-2 is here and sign-in is not, so the sign-in screen expected below depends on following
 * the template map.
 */
const IN_BUNDLE = ['header', 'footer', 'portal', 'sign-in-2']

function options() {
  const platformFile = vi.fn(async (key: string) =>
    templatePageFile(key, IN_BUNDLE.includes(key) ? { compiled: { v: 1 } } : undefined),
  )
  const followedTemplateKey = (key: string) => newestTemplateKey(key, { 'sign-in': 'sign-in-2' }, () => true)
  return {
    platformFile,
    followedTemplateKey,
    currentRow: (file) => file,
    screenKeys: SCREEN_KEYS,
  } satisfies SiteFileOptions
}

const file = (id: string, more: object = {}) => ({ id, compiled: { v: 1 }, ...more })

test('a site is drawn from its own files, from current templates, and from the platform’s header and footer', async () => {
  // Each file is a case of its own: the header is customized and stays, the page and the sign-in
  // are plain copies that give way to current templates, not_found names a template outside the
  // bundle and is kept, and terms is no file at all. The footer is missing, so the platform's is
  // expected.
  const row = {
    organization_id: 'o',
    page_template_key: 'site:/portal',
    files: {
      header: file('own-header', { template_key: 'header', customized: true }),
      page: file('old-copy', { template_key: 'site:/portal' }),
      screens: {
        'system:sign_in': file('old-sign-in', { template_key: 'system:sign_in' }),
        'system:not_found': file('kept', { template_key: 'gone' }),
        'system:terms': 'nonsense',
      },
    },
  }
  const files = await readSiteFiles(row, '/portal', options())
  expect(files).toMatchObject({
    organizationId: 'o',
    madeWithShown: true,
    header: { id: 'own-header' },
    footer: { id: 'template:footer' },
    page: { id: 'template:portal' },
    pageIsStandardTemplate: true,
  })
  // Compared whole, so this also shows that terms is left out, which toMatchObject would let pass.
  // The keys come back without their prefix and with hyphens.
  expect(Object.entries(files?.screens ?? {}).map(([key, { id }]) => [key, id])).toEqual([
    ['sign-in', 'template:sign-in-2'],
    ['not-found', 'kept'],
  ])

  // page_customized on the row is enough to keep the same page file.
  const changed = await readSiteFiles({ ...row, page_customized: true, made_with_shown: false }, '/portal', options())
  expect(changed).toMatchObject({ page: { id: 'old-copy' }, pageIsStandardTemplate: false, madeWithShown: false })
})

test.for([null, [], 'row'])('no files come of %j', async (row) => {
  expect(await readSiteFiles(row, '/', options())).toBeNull()
})

test('a template is followed to its newest form that is there, and never in a circle', () => {
  const newest = (key: string, missing = '') =>
    newestTemplateKey(key, { a: 'b', b: 'c', c: 'b', d: 5 }, (each) => each !== missing)
  // From a the way is b, then c, where it stops because b was already passed; without c it ends at
  // b. d leads to a number, and toString is no own key of the map, so both stay as they are.
  expect([newest('a'), newest('a', 'c'), newest('d'), newest('toString')]).toEqual(['c', 'b', 'd', 'toString'])
})

test('a path names a screen only where there is no section', () => {
  // /workspace only begins like an app's path, and constructor is an inherited property name that
  // ownValue must not find.
  expect(['/terms', '/workspace/crm', '/workspace', 'constructor'].map(screenOfPath)).toEqual([
    'terms',
    'workspace-crm',
    null,
    null,
  ])
  expect(systemScreenKey('auth-signup')).toBe('system:auth_signup')
  expect([isOwnWorkspaceApp('hr', { 'workspace-hr': {} }), isOwnWorkspaceApp('crm', {})]).toEqual([true, false])
})

test.for([
  ['https://www.Instagram.com/a', 'Instagram'],
  ['https://twitter.com/a', 'X'],
  ['https://threads.net/@a', 'Threads'],
  ['https://instagram.com.evil.example', null],
  ['https://constructor/', null],
  ['instagram', null],
])('the network of %s is %s', ([address, network]) => {
  expect(socialNetworkOf(address as string)).toBe(network)
})

test('a company’s links are safe, each there once, with their marks', () => {
  // The javascript: address, the site's own address and the null are left out; a blank label is
  // filled from the network.
  const filledIn = [
    { label: '', href: 'https://instagram.com/a' },
    { label: 'Run', href: 'javascript:alert(1)' },
    { label: 'Site', href: 'https://northwind.example/' },
    { label: 'Blog', href: 'https://blog.example/a/' },
    { label: 'Google', href: 'https://g.page/a' },
    null,
  ]
  // The first differs from a link above only by its closing slash, so it counts as the same one.
  const footer: { label: string; href: string }[] = [
    { label: 'Insta', href: 'https://instagram.com/a/' },
    { label: ' ', href: 'mailto:a@b.example' },
  ]
  expect(companyLinks(filledIn, 'https://northwind.example', footer)).toEqual([
    { label: 'Instagram', href: 'https://instagram.com/a', mark: 'instagram' },
    { label: 'Blog', href: 'https://blog.example/a/', mark: null },
    { label: 'Google', href: 'https://g.page/a', mark: 'google_business_profile' },
    { label: 'a@b.example', href: 'mailto:a@b.example', mark: null },
  ])
  expect(SOCIAL_LINKS.map(({ example }) => socialNetworkOf(example)).slice(0, 7)).not.toContain(null)
})

const TABLE = '0b0c1d6e-3f0e-4b8a-9d64-0a5e2b9c41f7'

test.for([
  [`/data/${TABLE}`, true],
  [`http://ORVEK.localhost:22443/data/tables/${TABLE}/?view=1`, true],
  [`https://other.example/data/${TABLE}`, false],
  [`/data/${TABLE}/rows`, false],
])('%s leads to a data table: %s', ([address, isTable]) => {
  // exec gives null for an address that does not match, hence undefined; group 1 holds the table's
  // id alone.
  expect(DATA_TABLE_LINK.exec(address as string)?.[1]).toBe(isTable ? TABLE : undefined)
})
