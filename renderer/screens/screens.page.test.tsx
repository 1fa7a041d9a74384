/*
 * Draws the screens in a real browser page and checks titles, buttons, focus, alerts and what each
 * press asks of the bridge. Most tests go through one helper, which turns an address into a screen
 * and puts a scripted bridge behind it that records the calls. The tests for branding change the
 * page's own address as well, since the look is read from there.
 */
import type { ScreensBridge } from '@quendal/bridges/contract'
import { type Script, scriptedScreens } from '@quendal/bridges/testing'
import { brandFields } from '@quendal/kit/brand-in-address'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, onTestFinished, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ABSENT_SCREENS_BRIDGE } from '../absent-bridges'
import { alerts, button, heading, show } from '../testing/in-page'
import { AppScreen } from './app-screen'
import { screenAt } from './screen-at'

/**
 * `script` replaces single answers of the bridge; the rest keep the defaults of `scriptedScreens`.
 */
async function showScreen(address: string, script: Script<ScreensBridge> = {}) {
  const { bridge, asks } = scriptedScreens(script)
  const { container } = await show(<AppScreen screen={screenAt(new URL(address, location.href))} bridge={bridge} />)
  // The signed-out screen asks for the choices by itself when it appears, so that call is no
  // press. `presses` is a function because the calls are recorded later than this return.
  return { container, presses: () => asks.filter(([method]) => method !== 'signInChoices') }
}

// The primary button is starred.
test.for([
  ['problem.html?kind=missing&detail=404', 'App not available', ['Remove', '*Home'], ['remove', 'home']],
  ['problem.html?kind=denied', 'No access', ['Remove', '*Home'], ['remove', 'home']],
  ['problem.html?kind=crashed&detail=x', 'Page stopped', ['Details', 'Home', '*Reload'], ['home', 'retry']],
  ['problem.html?kind=other', 'Couldn’t open app', ['Home', '*Try Again'], ['home', 'retry']],
  ['offline.html?detail=x', 'You’re offline', ['Details', 'Try Again'], ['retry']],
  ['signing-in.html', 'Continue in browser', ['Try Again'], ['signIn']],
  ['signing-in.html?failed=No', 'Continue in browser', ['*Try Again'], ['signIn']],
  ['signed-out.html', 'You signed out', ['*Sign In'], ['signIn']],
  ['signed-out.html?asked=1', 'Sign In', ['*Sign In'], ['signIn']],
] as const)('%s says "%s" and offers %j', async ([address, title, labels, asked]) => {
  // The rejection matters only to the signed-out rows: it leads to the panel with the single Sign
  // In button instead of the account form.
  const { container, presses } = await showScreen(address, { signInChoices: () => Promise.reject(new Error('no')) })
  await expect.element(heading(title)).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])

  // Taken once, before any press, in document order, which is also the order of the expected
  // labels.
  const buttons = page.getByRole('button').elements()
  expect(buttons.map(({ dataset, textContent }) => (dataset.variant === 'primary' ? '*' : '') + textContent)).toEqual(
    labels,
  )
  // Each button is worked by keyboard alone. Enter on a submit button submits its form, which is
  // how the action runs.
  for (const each of buttons) {
    each.focus()
    await userEvent.keyboard('{Enter}')
  }
  // Details calls no bridge method, so the crashed row has three labels but only 'home' and
  // 'retry' here. Each entry is the method's name alone, so no arguments may be passed.
  expect(presses()).toEqual(asked.map((method) => [method]))
})

test('a copy for one app shows its own name and icon, wherever the application has its own', async () => {
  // The address is shared by the tests that follow, so it is put back even when this one fails.
  const before = location.href
  onTestFinished(() => history.replaceState(null, '', before))
  // The space and the ready-made '%20' show whether the path gets through the query unchanged,
  // neither decoded twice nor escaped again.
  const icon = '/icon of%20orders.png'
  history.replaceState(null, '', `?${new URLSearchParams(brandFields({ name: 'Order Desk', icon }))}`)
  const { container } = await showScreen('problem.html?kind=missing')
  const pictures = [...container.querySelectorAll<HTMLImageElement>('img:not(.art-tile)')]
  // The icon is expected in two places. `getAttribute` gives the path as it was written, where the
  // `src` property would give a resolved address.
  expect(pictures.map((picture) => picture.getAttribute('src'))).toEqual([icon, icon])
  expect(container.querySelector('.art-title')?.textContent).toBe('Order Desk')

  // Nothing from elsewhere is ever fetched for it.
  history.replaceState(null, '', `?${new URLSearchParams(brandFields({ name: 'A', icon: '//a.example/icon.png' }))}`)
  // Two leading slashes name another host, so this icon is refused and the application's usual
  // name is expected.
  await showScreen('problem.html?kind=missing')
  await expect.element(page.getByText('My Orvek')).toBeInTheDocument()
})

test('the detail is text, and out of sight until it is asked for', async () => {
  // The angle brackets would make an image if the detail were ever parsed as markup; finding the
  // literal text shows that it is not.
  await showScreen(`offline.html?detail=${encodeURIComponent('<img src=x> (-102)')}`)
  await expect.element(page.getByRole('status')).toHaveTextContent('Waiting for network')
  // The text is in the document already, only hidden, so this checks visibility and not absence.
  await expect.element(page.getByText('<img src=x> (-102)')).not.toBeVisible()
  await button('Details').click()
  await expect.element(page.getByText('<img src=x> (-102)')).toBeVisible()
})

test('a window of the web site, whose page nobody can ask for, has no button for that', async () => {
  // This needs the very object that OfflineScreen compares with, so it bypasses the helper and its
  // scripted bridge. The address has no detail, which is why no Details button appears either.
  await show(<AppScreen screen={screenAt(new URL('offline.html', location.href))} bridge={ABSENT_SCREENS_BRIDGE} />)
  await expect.element(heading('You’re offline')).toBeVisible()
  expect(page.getByRole('button').elements()).toEqual([])
})

test('a reason shows although it is no banner, in place of the waiting', async () => {
  await showScreen('signing-in.html?failed=No+browser.')
  await expect.element(page.getByRole('alert')).toBeVisible()
  // The reason is the only alert, and no status is left because the waiting line is not drawn
  // beside a reason.
  expect({ alerts: alerts(), elements: page.getByRole('status').elements() }).toEqual({
    alerts: ['No browser.'],
    elements: [],
  })
})

test('after signing out, the keyboard is on the way back in', async () => {
  // The rejection brings up the single button, the one that takes focus on its own.
  await showScreen('signed-out.html', { signInChoices: () => Promise.reject(new Error('no')) })
  await expect.element(page.getByRole('button', { name: 'Sign In' })).toHaveFocus()
})

test.for([
  ['signed-out.html?asked=1&failed=Expired.', 'Sign In'],
  ['signed-out.html?failed=Expired.', 'You signed out'],
] as const)('%s is the sign-in panel "%s" where there is an account', async ([address, title]) => {
  // No script here, so the bridge's usual answer to `signInChoices` leads to the account form.
  const { presses } = await showScreen(address)
  await expect.element(heading(title)).toBeVisible()
  // The reason from the address appears as the form's first error.
  expect(alerts()).toEqual(['Expired.'])
  // Nothing is focused beforehand: the typing reaches the name only if the form has put the
  // keyboard there itself.
  await userEvent.keyboard('mara{Tab}secret{Enter}')
  // The sign-in gets both words in this order, and the old error is gone after the attempt.
  expect({ presses: presses(), alerts: alerts() }).toEqual({
    presses: [['passwordSignIn', 'mara', 'secret']],
    alerts: [],
  })
})
