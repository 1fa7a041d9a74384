import { boxOf, button, doublePress, pressAt } from '@quendal/design-system/layers/testing/hands'
import { toast } from '@quendal/kit/notify'
import { outdatePresses } from '@quendal/kit/presses/outdated-presses'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { whenDrawn } from '@quendal/kit/when-drawn'
import { StrictMode, useLayoutEffect, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  ActionPhaseGlyph,
  BusyGlyph,
  earlyPress,
  type PressAction,
  runWhenIdle,
  useActionClick,
  watchEarlyPress,
} from '.'

function PressProbe({ action, takesEveryPress }: { action: PressAction; takesEveryPress?: boolean }) {
  const { phase, onClick } = useActionClick(action, { takesEveryPress })
  return (
    <button type="submit" aria-busy={phase === 'busy'} onClick={onClick}>
      Save {phase && <ActionPhaseGlyph phase={phase} className="size-4" />}
    </button>
  )
}

const save = page.getByRole('button')
const settledGlyph = () => document.querySelector('[data-action-glyph]')?.getAttribute('data-action-glyph')

test.for([
  [false, 1],
  [true, 3],
] as const)('takesEveryPress %s: three presses run %d, then it is done', async ([takesEveryPress, runs]) => {
  const work = Promise.withResolvers()
  const action = vi.fn(() => work.promise)
  const onSubmit = vi.fn((event) => event.preventDefault())
  await render(
    <StrictMode>
      <form onSubmit={onSubmit}>
        <PressProbe action={action} takesEveryPress={takesEveryPress} />
      </form>
    </StrictMode>,
  )
  await save.click()
  await userEvent.keyboard('{Enter}{Enter}')
  await expect.element(save).toHaveAttribute('aria-busy', 'true')
  expect([action.mock.calls.length, onSubmit.mock.calls.length]).toEqual([runs, runs])
  work.resolve(undefined)
  await expect.poll(settledGlyph).toBe('done')
})

test.for([{ role: 'alert' }, { 'data-failure-notice': '' }])(
  'a failure shown in the page as %j is not told again',
  async (mark) => {
    const heard = heardConsole()
    const toasts = recordToasts()
    function Form() {
      const [failed, setFailed] = useState(false)
      const action = async () => {
        await Promise.resolve()
        setFailed(true)
        throw new Error('Taken')
      }
      return (
        <>
          <PressProbe action={action} />
          {failed && (
            <div>
              <p {...mark}>That name is taken.</p>
            </div>
          )}
        </>
      )
    }
    await render(<Form />)
    await save.click()
    await expect.poll(settledGlyph).toBe('failed')
    expect([toasts, heard.error]).toEqual([[], []])
  },
)

test.for([
  ['in its form', 'form', 'failed'],
  ['elsewhere', 'main', 'done'],
] as const)('an alert %s', async ([, place, phase]) => {
  const work = Promise.withResolvers<void>()
  await render(
    <main>
      <form onSubmit={(event) => event.preventDefault()}>
        <PressProbe action={() => work.promise} />
      </form>
    </main>,
  )
  await save.click()
  const alert = Object.assign(document.createElement('p'), { role: 'alert', textContent: 'That name is taken.' })
  document.querySelector(place)?.append(alert)
  work.resolve()
  await expect.poll(settledGlyph).toBe(phase)
})

test('the notice of one failure does not pass for that of another', async () => {
  heardConsole()
  onTestFinished(() => void toast.dismiss())
  const [one, other] = [Promise.withResolvers(), Promise.withResolvers()]
  await render(
    <>
      <PressProbe action={() => one.promise} />
      <PressProbe action={() => other.promise} />
    </>,
  )
  for (const button of save.elements()) (button as HTMLElement).click()
  one.reject(new Error('The project is locked.'))
  await expect.element(page.getByRole('alert')).toHaveTextContent("That didn't go throughThe project is locked.")
  other.reject(new Error('The project was deleted.'))
  await expect
    .element(page.getByRole('alert').last())
    .toHaveTextContent("That didn't go throughThe project was deleted.")
})

test('a press that never settles stops watching the page when its button leaves', async () => {
  const disconnect = vi.spyOn(MutationObserver.prototype, 'disconnect')
  onTestFinished(() => disconnect.mockRestore())
  const { unmount } = await render(<PressProbe action={() => new Promise(() => {})} />)
  await save.click()
  await expect.element(save).toHaveAttribute('aria-busy', 'true')
  disconnect.mockClear()
  await unmount()
  expect(disconnect).toHaveBeenCalledOnce()
})

test('the busy glyph turns, and is announced only with a label', async () => {
  await render(
    <>
      <BusyGlyph />
      <BusyGlyph label="Sending" />
    </>,
  )
  const announced = page.getByRole('img').elements()
  expect(announced.map((glyph) => [glyph.ariaLabel, glyph.getAnimations().length])).toEqual([['Sending', 1]])
})

test('the early press is known while the pointer is down', async () => {
  const during: unknown[] = []
  const stop = watchEarlyPress()
  await render(
    <button type="button" onMouseDown={() => during.push(earlyPress()?.type)}>
      Save
    </button>,
  )
  await save.click()
  expect(earlyPress()).toBeUndefined()
  stop()
  await save.click()
  expect(during).toEqual(['pointerdown', undefined])
})

test('an idle task runs unless it was called off', async () => {
  const ran: string[] = []
  runWhenIdle(() => ran.push('called off'))()
  runWhenIdle(() => ran.push('kept'), { timeout: 100 })
  await expect.poll(() => ran).toEqual(['kept'])
})

test('whoever presses on and on answers no question that has come under the pointer', async () => {
  const onYes = vi.fn()
  function Deletion() {
    const [isAsked, setAsked] = useState(false)
    useLayoutEffect(outdatePresses)
    return (
      <div role={isAsked ? 'alertdialog' : undefined}>
        <button type="button" onClick={isAsked ? onYes : () => setAsked(true)}>
          {isAsked ? 'Yes' : 'Delete'}
        </button>
      </div>
    )
  }
  await render(<Deletion />)
  const place = boxOf(button('Delete'))
  const began = performance.now()
  pressAt(place, began)
  await expect.element(button('Yes')).toBeVisible()
  await new Promise((seen) => whenDrawn(seen))
  pressAt(place, began + 300)
  pressAt(place, began + 600)
  expect(onYes).not.toHaveBeenCalled()
  pressAt(place, began + 2000)
  expect(onYes).toHaveBeenCalledOnce()
})

test('a double press is for one row, also where that goes to the end of the list at the first half', async () => {
  const pressed: string[] = []
  function Tasks() {
    const [done, setDone] = useState<readonly string[]>([])
    const open = ['Dig', 'Sow', 'Mow'].filter((task) => !done.includes(task))
    const finish = (task: string) => {
      pressed.push(task)
      setDone([...done, task])
    }
    return (
      // Where no other test has just pressed.
      <ul className="m-40">
        {[...open, ...done].map((task) => (
          <li key={task}>
            <button type="button" onClick={() => finish(task)}>
              Finish {task}
            </button>
          </li>
        ))}
      </ul>
    )
  }
  await render(<Tasks />)
  await doublePress(button('Finish Dig'))
  expect(pressed).toEqual(['Dig'])
})

test('a press is for what stands there, also where that has moved there only now', async () => {
  const pressed: string[] = []
  const list = (tasks: readonly string[]) => (
    <ul className="m-20">
      {tasks.map((task) => (
        <li key={task}>
          <button type="button" onClick={() => pressed.push(task)}>
            {task}
          </button>
        </li>
      ))}
    </ul>
  )
  const { rerender } = await render(list(['Sow', 'Mow']))
  const place = boxOf(button('Mow'))
  await rerender(list(['Dig', 'Sow', 'Mow']))
  pressAt(place)
  expect(pressed).toEqual(['Sow'])
})
