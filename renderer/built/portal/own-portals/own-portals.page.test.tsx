import { settings } from '@quendal/settings'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { KIND_ROWS, PORTAL_ITEMS, pretendPortal, tableRead } from '../testing/pretend-portals'
import { OwnPortalView } from './own-portal-list'
import { PortalSignOut } from './portal-sign-out'
import type { OwnPortalRead } from './read-own-portals'

/**
 * Returns a reader that queries the page anew on each call, so one drawing can be checked before
 * and after a search. Neighbouring elements run together in textContent, which is why the expected
 * strings lack spaces between their parts.
 */
const draw = async (read: OwnPortalRead) => {
  const { container } = await render(<OwnPortalView read={read} link={(props) => <a {...props} />} />)
  return (selector: string) => [...container.querySelectorAll(selector)].map(({ textContent }) => textContent)
}

const VISITS = { ...tableRead('invoices').table, table_id: 'visits' }

const searchField = () => page.getByRole('searchbox', { name: 'Search Portal harbor' })

// The slug holds a space to show that it is encoded in the addresses: "a b" becomes a%20b.
test('records, bills and the password open the web site in a new window', async () => {
  await draw(pretendPortal('a b'))
  const portal = `${settings.web}/portal/c/a%20b`
  for (const [name, href] of [
    [/^Navigation light/, `${portal}/r/repairs-1`],
    [/^Pay again \$86\.50/, `${portal}/r/invoices-2`],
    ['Set a password', `${portal}?set_password=1`],
  ] as const) {
    const link = page.getByRole('link', { name })
    await expect.element(link).toHaveAttribute('href', href)
    await expect.element(link).toHaveAttribute('target', '_blank')
  }
})

test('a search keeps the rows that hold its words, and asks nobody', async () => {
  const asked = vi.spyOn(window, 'fetch')
  // This row holds both words too, but its table is listed elsewhere. If it were counted, the
  // search would report 2 matches and not 1.
  const appointments = { ...tableRead('invoices', [{ title: 'Pump room, dry dock' }]), table: VISITS }
  const reads = [tableRead('invoices'), tableRead('repairs'), appointments]
  const textsOf = await draw(pretendPortal('harbor', reads, { documents: null, owed: null, listed: ['visits'] }))
  // The words differ in case from the title and do not stand side by side in it, yet "Bilge pump
  // runs dry" must match.
  await searchField().fill('PUMP dry')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText(/^1 match for “PUMP dry”\./)).toBeVisible()
  expect(textsOf('li > a')).toEqual(['Bilge pump runs dryVisit plannedVisit Jun 18, 2026, 10:30 AM PDTbilge-pump.jpg'])
  // A table without a match keeps its section, with a count of 0 and its own sentence.
  expect(textsOf('section')).toContain('Invoices0No invoice matches.')
  await expect.element(searchField()).toHaveFocus()

  // The row holds "visit", which shows as "Visit planned".
  await searchField().fill('planned')
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText(/^1 match for “planned”\./)).toBeVisible()

  // 50 letters more than the limit. The message repeats what was really searched for, so it must
  // show 200.
  await searchField().fill('x'.repeat(250))
  await userEvent.keyboard('{Enter}')
  await expect.element(page.getByText(/^Nothing matches “x{200}”\./)).toBeVisible()

  await page.getByRole('link', { name: 'Show everything' }).click()
  // The pressed link disappears with the search, so the focus has to be back in the field by now.
  await expect.element(searchField()).toHaveFocus()
  await expect.element(searchField()).toHaveValue('')
  expect(textsOf('[data-portal-search-found]')).toEqual([])
  // The spy has watched since before the first drawing, so this covers the rendering, the three
  // searches and the reset.
  expect(asked).not.toHaveBeenCalled()
})

test('what cannot be paid here says whom to ask', async () => {
  const { owed, ...read } = pretendPortal('harbor', [])
  // Rules out the absent and the failed case, which also lets the type checker accept the spread
  // below.
  if (!owed || owed === 'failed') throw new Error('The sample portal has no bills.')
  const textsOf = await draw({ ...read, owed: { ...owed, payRefusal: 'Payments can’t be taken here yet.' } })
  // The yen amount has no decimals, and the row without an amount has no "due", since dueLine
  // gives nothing for it.
  expect(textsOf('[data-portal-owed-row]')).toEqual([
    'Berth 14, June$420.00 due',
    'New mooring lines$86.50 due',
    'Winter storage¥180,000 due',
    'Bilge pump runs dryNo amount set',
  ])
  // One note serves all four rows, and its contact is the one found for the portal, not the
  // general sentence with the organization's name.
  expect(textsOf('[data-portal-pay-unavailable]')).toEqual([
    'Payments can’t be taken here yet. Call +1 206 555 0199 to pay',
  ])
})

test('a portal with items shows them in place of its tables, and none of its appointments', async () => {
  const given = { details: null, documents: null, owed: null, kindRows: KIND_ROWS, failed: ['broken'] }
  const read = pretendPortal('harbor', undefined, { ...given, membership: { items: PORTAL_ITEMS } })
  const textsOf = await draw({ ...read, charts: new Map([[0, { title: '', kind: 'kpi', refused: 'Not for you.' }]]) })
  // Three outcomes of the same kind of block: a refusal in place of the number, a computed sum,
  // and a table that the portal does not show. The refused chart was given under the key 0.
  expect(textsOf('[data-portal-block=kpi]')).toEqual([
    'Invoices–Not for you.',
    'Billed this year$926.50',
    'Total–This item reads a table this portal does not show.',
  ])
  expect(textsOf('[data-portal-block=kind] li')[1]).toBe(
    '“Navigation light” has no Visit time and Price — open it to add. Open to add',
  )
  expect(textsOf('[data-portal-block=list] li a')).toHaveLength(3)

  // Listing the repairs elsewhere removes the cards and the kind block entirely, and leaves no
  // empty frame behind.
  const withoutRepairs = await draw({ ...read, listed: ['repairs'] })
  expect(withoutRepairs('[data-portal-block=cards], [data-portal-block=kind]')).toEqual([])
})

test('a table that could not be read says so in its place', async () => {
  const read = pretendPortal('harbor', [tableRead('invoices')], { details: 'failed', documents: null, owed: null })
  const textsOf = await draw({ ...read, tables: [...read.tables, { tableId: 'repairs', data: null }] })
  // One note is for the details, which are "failed" as a whole, and one for the repairs table,
  // whose data is null.
  expect(textsOf('[data-portal-section-failed]')).toEqual(
    Array(2).fill(expect.stringMatching(/^This part of your page/)),
  )
  // Just one section is nested in the portal's own, so the failed parts draw their notes without a
  // section around them.
  expect(textsOf('section section')).toHaveLength(1)
})

test('signing out is offered where the page can do it, and once at a time', async () => {
  const { container, rerender } = await render(<PortalSignOut />)
  // Without companyApp in the window there is no way to sign out, so nothing at all is drawn.
  expect(container.textContent).toBe('')

  let end = () => {}
  // The promise stays open until end is called, which holds the button in its busy state long
  // enough to look at it.
  const signOut = vi.fn(() => new Promise<void>((resolve) => (end = resolve)))
  vi.stubGlobal('companyApp', { session: async () => null, signOut })
  // The global is stubbed after the first drawing, so a new render is needed for the button to
  // appear.
  await rerender(<PortalSignOut />)
  const button = page.getByRole('button', { name: 'Sign out' })
  await button.click()
  await expect.element(button).toBeDisabled()
  // Finishing the call must free the button again, so that signing out can be tried once more.
  end()
  await expect.element(button).toBeEnabled()
  expect(signOut).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
})
