/*
 * Renders standard page templates in a browser, inside the site's frame and with the pretend
 * company's data, and checks accessibility, overflow, the menu's room, wording and icons. fileOf
 * turns a template's page tree into a page file, and Site sets it between header and footer. The
 * tests share one document and one window, so a page is unmounted before the next is drawn.
 */
import { IDLE_ORGANIZATION_SNAPSHOT, type OrganizationSnapshot } from '@quendal/auth/organization'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { resizePage } from '@quendal/testing/page-size'
import { renderToStaticMarkup } from 'react-dom/server'
import { afterEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { siteIcon } from '../../company-page/site-icons'
import { OrganizationSwitch } from '../../organization-switch'
import { SiteFrame, type SiteParts, StoredFileView } from '../../site-chrome'
import { portalLook } from '../../site-data/portal-look'
import { templatePageFile } from '../../site-model/templates'
import { pretendSite } from './pretend-site'

/**
 * The keys are relative paths such as ../home.tsx, which fileOf rebuilds from the template's key.
 * A key without a template gives undefined as its compiled content.
 */
const TREES = import.meta.glob<unknown>('../*.tsx', { query: '?page-tree', import: 'default', eager: true })
const fileOf = (key: string) => templatePageFile(key, { compiled: TREES[`../${key}.tsx`] })

/**
 * Ten characters fifty times make 500, without a space at which a line could break.
 */
const LONG_NAME = 'Quarterly_'.repeat(50)

/**
 * The account corner gets the long name as well, so the organization switch is part of what the
 * overflow test measures.
 */
const organization = { ...IDLE_ORGANIZATION_SNAPSHOT, status: 'ready', organization: { id: 'o', name: LONG_NAME } }
const CONTEXT = { subscribe: () => () => {}, snapshot: () => organization as OrganizationSnapshot, switchTo: vi.fn() }

const parts: SiteParts = {
  accountCorner: <OrganizationSwitch organization={CONTEXT} />,
  icon:
    () =>
    ({ size }) => <svg aria-hidden="true" width={size} height={size} />,
}

function Site({ page, data = pretendSite('/forms') }: { page: string; data?: ReturnType<typeof pretendSite> }) {
  const common = { data, slug: 'northwind', parts, islands: { organizationId: 'o' } }
  return (
    <SiteFrame
      {...{ slug: 'northwind', base: '', styleVars: null, menu: null, currentId: null, crumbs: null }}
      files={{ header: fileOf('header'), footer: fileOf('footer'), data }}
      link={(props) => <a {...props} />}
      file={(props) => <StoredFileView {...common} {...props} />}
    >
      <StoredFileView {...common} {...({ role: 'page' } as const)} file={fileOf(page)} />
    </SiteFrame>
  )
}

// Theme and text size are set on the root element, which unmount does not touch. Left there, they
// would carry over into the next test.
afterEach(() => {
  for (const attribute of ['class', 'style']) document.documentElement.removeAttribute(attribute)
})

const PAGES = [
  'home',
  'forms',
  'status',
  'account',
  'portal',
  'portal-documents',
  'workspace-v2',
  'workspace-directory',
  'sign-in',
  'not-found',
  'form-done',
  'privacy',
]

test.for(['light', 'dark'])('an accessibility check finds nothing in the standard pages in %s', async (theme) => {
  document.documentElement.className = theme
  for (const page of PAGES) {
    const { container, unmount } = await render(<Site page={page} />)
    // The page's name leads both arrays, so a failure tells which page has the problems listed
    // after it.
    expect([page, ...(await accessibilityProblems(container))]).toEqual([page])
    await unmount()
  }
})

test.for(['100%', '200%'])('in a narrow window with text at %s, long names push nothing out of reach', async (size) => {
  await resizePage(320, 700)
  document.documentElement.style.fontSize = size
  // Name, welcome and description are all long here, and so is the label of the current place in
  // the next line.
  const look = portalLook({ display_name: LONG_NAME, welcome: LONG_NAME, description: LONG_NAME })
  const long = { ...pretendSite('/forms', false, { look, here: { label: LONG_NAME, path: '/forms' } }) }
  for (const page of PAGES) {
    const { container, unmount } = await render(<Site page={page} data={long} />)
    // Measures what can be pressed, and the heading. Elements that are not visible are left out,
    // and a right edge of 321 in the window of 320 counts as out of reach. Texts are cut to 40
    // characters to keep a failure readable.
    const outside = [...container.querySelectorAll('a, button, summary, h1')]
      .filter((element) => element.checkVisibility() && element.getBoundingClientRect().right > 320)
      .map(({ textContent }) => textContent?.slice(0, 40))
    expect([page, ...outside]).toEqual([page])
    await unmount()
  }
})

test('a long company name leaves the main menu its room', async () => {
  const look = portalLook({ display_name: LONG_NAME })
  for (const width of [800, 1280]) {
    await resizePage(width, 700)
    const { container, unmount } = await render(<Site page="home" data={pretendSite('/', false, { look })} />)
    const links = [...container.querySelectorAll<HTMLElement>('nav[aria-label=Main] a')]
    // Without this the next check would also pass on an empty list, when no menu is drawn at all.
    expect(links.length).toBeGreaterThan(2)
    // A link that is higher than it is wide has been squeezed until its label broke into many
    // short lines.
    expect(links.filter(({ offsetHeight, offsetWidth }) => offsetHeight > offsetWidth)).toEqual([])
    await unmount()
  }
})

test('what another client may have written or uploaded is not said to be from the company', async () => {
  for (const [page, shown] of [
    ['portal', 'The crates leave on Monday.'],
    ['portal-messages', 'The crates leave on Monday.'],
    ['portal-documents', 'Price list.pdf'],
  ] as const) {
    const { container, unmount } = await render(<Site page={page} />)
    // A page without a main element gives undefined here, which fails the first expectation below.
    const said = container.querySelector('main')?.textContent
    expect(said).toContain(shown)
    expect(said).not.toMatch(/from (?:us|the company)/i)
    await unmount()
  }
})

test('a form says beforehand that it opens on the website', async () => {
  for (const [page, form] of [
    ['forms', 'Ask for an offer Form on the website'],
    ['portal', 'Supplier questionnaire on the website'],
    ['portal-applications', 'Supplier questionnaire on the website'],
  ] as const) {
    const { getByRole, unmount } = await render(<Site page={page} />)
    // The words are looked for in the link's accessible name, so they have to belong to the link
    // and not stand beside it.
    await expect.element(getByRole('link', { name: form })).toBeVisible()
    await unmount()
  }
})

test('the icons of the standard pages come without the whole icon set', () => {
  // Reads the templates and their pieces as raw text. Only names written out in the markup are
  // found, such as icon="users"; a name worked out in code goes unchecked.
  const sources = import.meta.glob<string>('../**/*.tsx', { query: '?raw', import: 'default', eager: true })
  const names = Object.values(sources).flatMap((source) =>
    [...source.matchAll(/(?:icon|<Icon name)="([\w-]+)"/g)].map(([, name]) => name ?? ''),
  )
  // Static markup is drawn once, without effects or waiting, so an icon that still has to be
  // loaded shows no shape here.
  const drawnAtOnce = (name: string) => {
    const Icon = siteIcon(name)
    const markup = Icon ? renderToStaticMarkup(<Icon />) : ''
    return markup.includes('<path') || markup.includes('<rect') || markup.includes('<circle')
  }
  expect(names.length).toBeGreaterThan(20)
  // "cat" is the counterexample: its false proves that the check can tell the two kinds apart. A
  // template's icon that is not drawn at once would follow it in the array by name.
  expect([drawnAtOnce('cat'), ...names.filter((name) => !drawnAtOnce(name))]).toEqual([false])
})
