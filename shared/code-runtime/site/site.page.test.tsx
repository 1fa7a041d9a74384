/*
 * Runs the site's parts in a real browser and checks what a person would see, hear from a screen
 * reader or reach by keyboard. `draw` puts a part inside the two contexts it reads, with the site
 * data and an optional action runner. Tests of flat nodes render without it, since
 * `FlatIslandView` sets up those contexts from its own data. The last test covers the notices,
 * which are raised by plain calls to `toast` and shown by `StoredCodeToaster`.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import type { ReactElement } from 'react'
import { expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { interpretStoredPage, type StoredPageNode } from '../stored-page'
import { AccountMenu, AccountProfile, PhoneMenu, SignIn } from '.'
import { drawFlatNodes, FlatIslandView } from './flat-nodes'
import { type SiteActionRunner, SiteActionsContext, SiteDataContext } from './site-data'
import { StoredCodeToaster, toast } from './substitutes/toasts'

/**
 * The picture's address is http, not https, so the portrait falls back to the first letter of the
 * email.
 */
const VIEWER = { signedIn: true, email: 'ada@northwind.example', avatarUrl: 'http://northwind.example/ada.png' }
/**
 * The sign-in address begins with two slashes, which browsers read as another host, so it has to
 * be refused.
 */
const ACCOUNT = { accountHref: '/account', homeHref: '/hub', homeLabel: 'Quendal home', signInHref: '//evil.example' }

const draw = (part: ReactElement, site: object, runAction?: SiteActionRunner) =>
  render(
    <SiteActionsContext value={runAction}>
      <SiteDataContext value={{ ...site }}>{part}</SiteDataContext>
    </SiteActionsContext>,
  )

test('the account menu says why a sign-out failed, and stays', async () => {
  // The first sign-out gets the failure and the second the success, in this order.
  const answers = [{ ok: false, error: 'No network.' }, { ok: true }] as const
  const run = vi.fn<SiteActionRunner>()
  for (const answer of answers) run.mockResolvedValueOnce(answer)
  const page = await draw(<AccountMenu />, { viewer: VIEWER, account: ACCOUNT }, run)
  const button = page.getByRole('button', { name: 'Your account' })
  await expect.element(button).toHaveTextContent('A')
  await button.click()
  const menu = page.getByRole('menu', { name: 'Your account' })
  // The text of label and items runs together without spaces: email, account link, home link, sign
  // out.
  await expect.element(menu).toHaveTextContent('ada@northwind.exampleAccountQuendal homeSign out')
  const signOut = page.getByRole('menuitem', { name: 'Sign out' })
  await signOut.click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('No network.')
  expect(await accessibilityProblems(menu.element())).toEqual([])
  await signOut.click()
  // After a success the state stays at working, so the item remains disabled while the page is
  // expected to go.
  await expect.element(signOut).toHaveAttribute('aria-disabled', 'true')
  expect(run.mock.calls).toEqual([
    ['sign_out', {}],
    ['sign_out', {}],
  ])
  await userEvent.keyboard('{Escape}')
})

test('a page that can run no actions says so', async () => {
  // There is no account record here. The hook then gives an empty one, and the menu still opens
  // with its sign-out item.
  const page = await draw(<AccountMenu label="You" />, { viewer: VIEWER })
  await page.getByRole('button', { name: 'You' }).click()
  await page.getByRole('menuitem', { name: 'Sign out' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('Sign out is not connected on this page.')
  await userEvent.keyboard('{Escape}')
})

test('a visitor has no account, and an unsafe sign-in is not offered', async () => {
  // The viewer has an email but isn't signed in, so the first two parts draw nothing. `SignIn`
  // does so because of its address.
  const { container } = await draw(
    <>
      <AccountMenu />
      <AccountProfile />
      <SignIn />
    </>,
    { viewer: { signedIn: false, email: 'x' }, account: ACCOUNT },
  )
  expect(container.innerHTML).toBe('')
})

test('the phone menu opens a sheet of its safe links, and Escape gives the keyboard back', async () => {
  // Two of the four items survive: the second has a refused address and the last is no record.
  const items = [
    { label: 'Home', path: '/', current: true },
    { label: 'Away', path: '//evil.example' },
    { label: 'Hours', href: '#hours' },
    null,
  ]
  const page = await draw(<PhoneMenu items={items} />, {})
  const button = page.getByRole('button', { name: 'Menu' })
  await button.click()
  const links = page.getByRole('dialog', { name: 'Menu' }).getByRole('link')
  expect(links.elements().map((link) => [link.textContent, link.getAttribute('aria-current')])).toEqual([
    ['Home', 'page'],
    ['Hours', null],
  ])
  expect(await accessibilityProblems(page.container)).toEqual([])
  await userEvent.keyboard('{Escape}')
  expect(page.getByRole('dialog').elements()).toEqual([])
  // The focus must return to the button, since the sheet that might have held it is gone.
  await expect.element(button).toHaveFocus()
})

test('what the interpreter drew becomes elements', async () => {
  // Each node tries one rule: a refused address and a false value are dropped, a void tag loses
  // its key and its child, flat content inside a property is drawn, an inherited name is no part,
  // a refused tag becomes a note, and a `prim` node finds a part of the site.
  const nodes: StoredPageNode[] = [
    { t: 'el', tag: 'a', props: { href: 'javascript:alert(1)', hidden: false }, kids: [{ t: 'text', v: 'one' }] },
    { t: 'el', tag: 'br', props: { key: 'x' }, kids: [{ t: 'text', v: 'never' }] },
    { t: 'client', name: 'Counter', props: { label: { __flat: [{ t: 'text', v: 'two' }] } }, kids: [] },
    { t: 'client', name: 'toString', props: {}, kids: [] },
    { t: 'el', tag: 'script', props: {}, kids: [] },
    { t: 'prim', name: 'Link', cls: 'leaf', props: { href: '/a' }, kids: [{ t: 'text', v: 'three' }] },
  ]
  const Counter = ({ label }: { label: ReactElement }) => <b>{label}</b>
  const { container } = await render(drawFlatNodes(nodes, { Counter }))
  // The `br` adds no text, so `one` and `two` meet. The two notes follow, and `three` comes from
  // the link.
  expect(container.textContent).toBe(
    'onetwo<toString> is not in this file<script> cannot be drawn on a company pagethree',
  )
  expect([...container.children].map((child) => child.outerHTML).slice(0, 3)).toEqual([
    '<a>one</a>',
    '<br>',
    '<b>two</b>',
  ])
})

test('an island is drawn from flat data with its own site', async () => {
  // The smallest tree that the interpreter takes: a root that is one text, so `kids` holds a
  // single text node.
  const tree = { main: { ps: [], lets: [], root: { t: 'text', v: 'kid' } as const }, components: {} }
  const data = { part: 'Who', props: { size: 2 }, kids: interpretStoredPage(tree, {}), site: { viewer: VIEWER } }
  const Who = (props: { size: number; children: ReactElement }) => (
    <div>
      {props.size} {props.children} <AccountProfile />
    </div>
  )
  // `Who` gets its size and children from the flat data, while the `AccountProfile` inside it
  // reads the viewer from the `site` of the same data.
  const page = await render(<FlatIslandView data={data} parts={{ Who }} />)
  expect(page.container.textContent).toBe('2 kid ada@northwind.exampleProfile and settings')
  await page.rerender(<FlatIslandView data={null} parts={{ Who }} />)
  expect(page.container.textContent).toBe('<?> is not in this file')
})

test('notices of stored code say how something ended', async () => {
  const page = await render(<StoredCodeToaster />)
  const shown = () => [...page.container.querySelectorAll('li')].map((item) => item.textContent)
  const failing = Promise.reject(new Error('offline'))
  // The very same promise must come back, so that the caller can go on to handle its failure.
  expect(toast.promise(failing)).toBe(failing)
  await expect.poll(shown).toEqual(['That did not work'])
  const id = toast.loading('Saving', { description: 'Two files', duration: 1 })
  await expect.poll(shown).toEqual(['That did not work', 'SavingTwo files'])
  expect(await accessibilityProblems(page.container)).toEqual([])
  // The same id turns the loading notice into this one instead of adding another, and the old
  // description goes with it. The endless duration keeps it there for the next check.
  toast.success('Saved', { id, duration: Number.POSITIVE_INFINITY })
  // This one runs out after a millisecond, so the poll settles on the two others.
  toast('Sent', { duration: 1 })
  await expect.poll(shown).toEqual(['That did not work', 'Saved'])
  // Without an id, all notices go.
  toast.dismiss()
  await expect.poll(shown).toEqual([])
})
