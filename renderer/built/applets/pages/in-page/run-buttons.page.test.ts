import type { JobRunEvent } from '@quendal/applets/contract'
import { doubleKey } from '@quendal/design-system/layers/testing/hands'
import { faceRules } from '@quendal/kit/run-button/faces'
import { failureWords } from '@quendal/kit/run-button/failure-words'
import { spendingRules } from '@quendal/kit/run-button/spending'
import { expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { HostConnection } from './connect-to-host'
import { type RunButtonOptions, runButtons } from './run-buttons'
import { runModel } from './run-model'

type Answer = (args: readonly unknown[]) => unknown

/** A button in a page whose host gives these answers, and what it was asked. */
function button(answers: Readonly<Record<string, Answer>>, options: Partial<RunButtonOptions> = {}) {
  const asked: string[] = []
  let tell = (_event: JobRunEvent) => {}
  const host: Pick<HostConnection, 'call' | 'follow'> = {
    async call(method, args) {
      asked.push(method)
      return answers[method]?.(args) ?? null
    },
    follow(_subscription, listener) {
      tell = listener as typeof tell
      return () => {}
    },
  }
  const place = document.body.appendChild(document.createElement('div'))
  onTestFinished(() => place.remove())
  const words = failureWords()
  const make = runButtons(host as HostConnection, runModel(), faceRules(words), spendingRules(words))
  make(place, { job: 'note', label: 'Write', ...options })
  const pressable = (name: string) => [...place.querySelectorAll('button')].find((one) => one.textContent === name)
  return { place, asked, pressable, tell: (event: JobRunEvent) => tell(event) }
}

const REF = { requestId: 'run-1', conversationId: 'chat-1', mandateKey: 'orders.note' }
const started = () => ({ ref: REF, subscriptionId: 'sub-1' })

test('pressed twice at once, it runs once', async () => {
  const { asked, pressable } = button({ jobCosts: () => [], job: started, jobResult: () => new Promise(() => {}) })
  for (const _ of [1, 2]) pressable('Write')?.click()
  await expect.poll(() => asked).toContain('jobResult')
  expect(asked.filter((method) => method === 'job')).toHaveLength(1)
})

test('the key that asks for a run does not agree to its cost while it is held, or pressed again as the question comes', async () => {
  const { pressable } = button({ jobCosts: () => ['run_mandate'] })
  pressable('Write')?.click()
  await expect.poll(() => document.activeElement?.textContent).toBe('Run')
  const press = (repeat: boolean) =>
    pressable('Run')?.dispatchEvent(
      new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }),
    )
  expect([press(true), press(false)]).toEqual([false, false])
})

test.for(['{Enter}', ' '])('the key "%s" pressed twice does not agree to what nobody has read', async (key) => {
  const jobResult = () => new Promise(() => {})
  const { asked, pressable } = button({ jobCosts: () => ['run_mandate'], job: started, jobResult })
  pressable('Write')?.focus()
  await doubleKey(key)
  await expect.poll(() => document.activeElement?.textContent).toBe('Run')
  expect(asked).not.toContain('job')
  await userEvent.keyboard(key)
  await expect.poll(() => asked).toContain('job')
})

test.for([
  ['for the page', () => ({ status: 'cut_off', note: 'Cut off.' })],
  ['for a row', () => Promise.reject(new Error('Cut off.'))],
] as const)('half an answer %s stays until somebody dismisses it', async ([, end]) => {
  const { promise, resolve } = Promise.withResolvers<void>()
  const answers = { jobCosts: () => [], job: started, jobResult: () => promise.then(end) }
  const { place, asked, pressable, tell } = button(answers)
  pressable('Write')?.click()
  await expect.poll(() => asked).toContain('jobResult')
  tell({ type: 'text', delta: 'Door: 1.250,00 €' })
  resolve()
  await expect.poll(() => place.textContent).toContain('Cut off.')
  expect(place.textContent).toContain('Door: 1.250,00 €')
  pressable('Dismiss')?.click()
  expect(place.textContent?.trim()).toBe('Write')
})

test('an answer that did not get through stays where it was typed, and can be sent again', async () => {
  const sent: unknown[] = []
  const { place, asked, pressable, tell } = button({
    jobCosts: () => [],
    job: started,
    jobResult: () => new Promise(() => {}),
    jobAnswer([, answers]) {
      sent.push(answers)
      if (sent.length === 1) throw new Error('The server could not be reached.')
    },
  })
  pressable('Write')?.click()
  await expect.poll(() => asked).toContain('jobResult')
  tell({ type: 'needs_input', inputs: [{ name: 'city', label: 'Which city?', kind: 'text', required: true }] })
  const field = () => place.querySelector('input')
  Object.assign(field() ?? {}, { value: 'Lyon' })
  place.querySelector('form')?.requestSubmit()
  await expect.poll(() => place.textContent).toContain('The server could not be reached.')
  expect(field()?.value).toBe('Lyon')
  place.querySelector('form')?.requestSubmit()
  await expect.poll(() => sent).toEqual([{ city: 'Lyon' }, { city: 'Lyon' }])
  expect(asked.filter((method) => method === 'job')).toHaveLength(1)
})
