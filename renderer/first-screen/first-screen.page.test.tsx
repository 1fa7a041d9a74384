import type { FirstScreenState, Refusal } from '@quendal/bridges/contract'
import { firstScreenState, homeApp, sampleFace, scriptedFirstScreen, signedInState } from '@quendal/bridges/testing'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { ABSENT_FIRST_SCREEN_BRIDGE } from '../absent-bridges'
import { alerts, button, field, heading, nextFrames, show, showFirstScreen } from '../testing/in-page'
import { FirstScreen } from './first-screen'
import { createFirstScreenStore } from './store'

const NOT_READ = { id: 'apps_read_failed', line: 'Apps didn’t load.', tone: 'danger', retry: true } as const
const STARTERS = [{ key: 'habits', name: 'Habits', icon: sampleFace() }]
const shownScreen = () => document.querySelector<HTMLElement>('[data-screen]')?.dataset.screen

afterEach(() => {
  vi.restoreAllMocks()
  document.documentElement.removeAttribute('class')
})

const SCREENS: [screen: string, when: string, state: FirstScreenState][] = [
  ['welcome', 'signed out', firstScreenState({ signedOut: true, problem: NOT_READ })],
  ['welcome', 'waiting', firstScreenState({ waiting: true })],
  ['add', 'whatever else', signedInState({ mode: 'add' })],
  ['home', 'with apps', signedInState({ apps: [homeApp('Planner', { ownIcon: true }), homeApp('')] })],
  ['home', 'without the right to build', signedInState({ apps: [], canBuild: false })],
  ['home', 'with a problem', signedInState({ apps: [], problem: NOT_READ })],
  ['build', 'without apps', signedInState({ apps: [], starters: STARTERS })],
]

test.for(SCREENS.flatMap((row) => ['light', 'dark'].map((theme) => [row[0], row[1], theme, row[2]] as const)))(
  '%s shows %s, and is accessible in %s',
  async ([screen, , theme, state]) => {
    document.documentElement.className = theme
    const { container } = await showFirstScreen(state)
    expect({ shownScreen: shownScreen(), title: document.title }).toEqual({
      shownScreen: screen,
      title: screen === 'add' ? 'Add App' : 'My Orvek',
    })
    await expect.poll(alerts).toEqual(state.problem ? [expect.stringContaining(NOT_READ.line)] : [])
    // Until its picture has loaded a tile shows a letter, which the checker would read as its label.
    await expect.poll(() => container.querySelector('[data-app-picture][hidden]')).toBeNull()
    // The divider's "or" is faint on purpose, and says nothing that the buttons do not.
    expect(await accessibilityProblems({ include: container, exclude: '[data-provider-divider]' })).toEqual([])
  },
)

test('it draws before any answer, drops an answer older than the one drawn, and outlasts failed asks', async () => {
  heardConsole()
  const answers = Array.from({ length: 4 }, () => Promise.withResolvers<FirstScreenState | null>())
  const [older, newer, empty, failed] = answers
  const { bridge, send, asks } = scriptedFirstScreen({ state: () => answers.shift()?.promise ?? null })
  await show(<FirstScreen store={createFirstScreenStore(bridge)} />)
  await expect.element(page.getByRole('status', { name: 'Loading' })).toBeInTheDocument()

  for (let times = 0; times < 4; times++) send('onChanged')
  expect(asks).toHaveLength(4)
  newer?.resolve(signedInState())
  await expect.poll(shownScreen).toBe('home')
  older?.resolve(firstScreenState())
  empty?.resolve(null)
  failed?.reject(new Error('gone'))
  await nextFrames()
  expect(shownScreen()).toBe('home')
})

test('a sign-in that went through stays busy until the home can be drawn', async () => {
  const home = Promise.withResolvers<FirstScreenState>()
  const { script, send, presses } = await showFirstScreen(firstScreenState())
  script.state = () => home.promise
  script.passwordSignIn = () => {
    send('onChanged')
    return null
  }
  await field('Email').fill('mara@x.example')
  await field('Password').fill('secret')
  await userEvent.keyboard('{Enter}')
  await expect.poll(presses).toEqual([['passwordSignIn', 'mara@x.example', 'secret']])
  await nextFrames()
  expect(document.querySelector('[data-action=sign-in]')?.textContent).toContain('Signing In…')
  home.resolve(signedInState())
  await expect.poll(shownScreen).toBe('home')
  // One more Enter, of somebody who has waited for this, would open an app.
  expect(document.activeElement).toBe(document.body)
  // The keyboard went with the form.
  const firstApp = document.querySelector('[data-app-card]')
  expect(firstApp).not.toBeNull()
  await expect.poll(() => document.activeElement).toBe(firstApp)
})

test('Escape cancels only a sign-in that waits for the browser', async () => {
  const { change, presses } = await showFirstScreen(firstScreenState())
  await userEvent.keyboard('{Escape}')
  await change(firstScreenState({ waiting: true }))
  await expect.element(page.getByRole('status')).toHaveTextContent('Waiting for browser')
  await expect.element(page.getByText('Then return here.')).not.toBeInTheDocument()
  await userEvent.keyboard('{Escape}')
  await button('Cancel').click()
  await change(signedInState({ waiting: true }))
  await userEvent.keyboard('{Escape}')
  expect(presses()).toEqual([['cancel'], ['cancel']])
})

test('Add App sends the text as typed, once, and shows its refusal until the next key', async () => {
  const answer = Promise.withResolvers<Refusal>()
  const { presses, change } = await showFirstScreen(firstScreenState({ mode: 'add' }), { open: () => answer.promise })
  await userEvent.keyboard(' {Enter}')
  await expect.element(button('Add')).toBeDisabled()

  await userEvent.keyboard('hello{Enter}{Enter}')
  await expect.element(page.getByRole('status')).toHaveTextContent('Checking the link…')
  answer.resolve('Not an app link.')
  await expect.poll(alerts).toEqual(['Not an app link.'])
  await expect.element(field('App link')).toBeInvalid()
  await userEvent.keyboard('x')
  await expect.poll(alerts).toEqual([])

  await button('Back').click()
  expect(presses()).toEqual([['open', ' hello'], ['home']])
  await change(firstScreenState({ mode: 'add', canSignIn: false }))
  await expect.element(button('Back')).not.toBeInTheDocument()

  await change(signedInState())
  await expect.poll(() => document.activeElement?.hasAttribute('data-app-card')).toBe(true)
})

test('the first-app screen offers an idea for a blank box, and builds what was typed', async () => {
  const { presses } = await showFirstScreen(signedInState({ apps: [], starters: STARTERS }))
  await userEvent.keyboard('  {Enter}')
  await expect.element(field('App idea')).toHaveValue('Client tracker with due dates')
  expect(presses()).toEqual([])
  await userEvent.keyboard('Reading list')
  await expect.element(field('App idea')).toHaveValue('Reading list')

  await button('Team schedule').click()
  await userEvent.keyboard('{Shift>}{Enter}{/Shift}x{Enter}')
  await button('Open Habits').click()
  expect(presses()).toEqual([
    ['build', 'Team schedule with shifts by person and week\nx'],
    ['openApp', 'habits'],
  ])
  await expect.element(button('Open Habits')).toHaveAttribute('title', 'Habits · Starter')
})

test('the line of a failed list can be dismissed: the tiles stay, and without any the words and Try Again', async () => {
  const { change } = await showFirstScreen(signedInState({ apps: [homeApp('Planner')], problem: NOT_READ }))
  await button('Dismiss').click()
  await expect.element(button('Open Planner')).toBeVisible()
  await expect.element(page.getByText(NOT_READ.line)).not.toBeInTheDocument()

  await change(signedInState({ apps: [], problem: NOT_READ }))
  await expect.element(heading(NOT_READ.line)).toBeVisible()
  await expect.element(button('Try Again')).toBeVisible()
})

test('Try Again on a list that did not load asks for the state again', async () => {
  const { script } = await showFirstScreen(signedInState({ apps: [], problem: NOT_READ }))
  script.state = () => signedInState()
  await button('Try Again').click()
  await expect.element(heading('My Apps')).toBeVisible()
  expect(alerts()).toEqual([])
})

test('a press that the desktop process refuses is told in a notice, unless it was called off', async () => {
  heardConsole()
  const toasts = recordToasts()
  const failures = [new DOMException('off', 'AbortError'), new Error('The builder is away.')]
  await showFirstScreen(signedInState(), { page: () => Promise.reject(failures.shift()) })
  await button('New App').click()
  await button('New App').click()
  await expect
    .poll(() => toasts)
    .toMatchObject([['error', "That didn't go through", { description: 'The builder is away.' }]])
})

test('outside the application it draws the welcome, which says that there is no connection', async () => {
  const store = createFirstScreenStore(ABSENT_FIRST_SCREEN_BRIDGE)
  await store.read()
  await show(<FirstScreen store={store} />)
  await userEvent.keyboard('mara{Tab}secret{Enter}')
  await expect.poll(alerts).toEqual(['No connection.'])
})
