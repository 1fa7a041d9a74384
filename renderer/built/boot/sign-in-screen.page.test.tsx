import type { BuiltBridge } from '@quendal/bridges/contract'
import { type Script, scriptedBuilt } from '@quendal/bridges/testing'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { alerts, button, show } from '../../testing/in-page'
import SignInScreen from './sign-in-screen'

afterEach(() => {
  vi.useRealTimers()
  Reflect.deleteProperty(window, 'companyApp')
})

async function showScreen(script: Script<BuiltBridge>) {
  const { bridge, asks } = scriptedBuilt(script)
  Object.assign(window, { companyApp: bridge })
  const { container } = await show(<SignInScreen />)
  return { container, signIns: () => asks.filter(([method]) => method === 'signIn').length }
}

test('a sign-in that fails says why, and the next one begins anew', async () => {
  const problems = ['Another program is using the port.', null]
  const { container } = await showScreen({ signIn: () => false, signInProblem: () => problems.shift() ?? null })
  await button('Sign In').click()
  await expect.poll(alerts).toEqual(['Another program is using the port.'])
  expect(await accessibilityProblems(container)).toEqual([])
  await button('Try Again').click()
  await expect.poll(alerts).toEqual(['Sign-in didn’t finish. Try again.'])
})

test('who has closed the browser can press again after 5 s', async () => {
  const outcome = Promise.withResolvers<boolean>()
  const { signIns } = await showScreen({ signIn: () => outcome.promise })
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  for (const presses of [1, 2]) {
    await button('Sign In').click()
    await expect.element(button('Sign In')).toBeDisabled()
    await expect.element(page.getByText('Waiting for browser')).toBeVisible()
    expect(signIns()).toBe(presses)
    vi.advanceTimersByTime(4999)
    await expect.element(button('Sign In')).toBeDisabled()
    vi.advanceTimersByTime(1)
    await expect.element(button('Sign In')).toBeEnabled()
  }
  outcome.resolve(false)
  await expect.element(button('Try Again')).toBeEnabled()
  expect(page.getByText('Waiting for browser').elements()).toEqual([])
})
