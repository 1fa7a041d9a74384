/*
 * Checks the run locks, the cost door and the feedback strip in a browser. The lock cases steer
 * unfinished promises by hand, so that the order of start, cancel and finish is fixed. The strip
 * cases work mostly by keyboard, since focus must survive buttons that vanish or turn off during a
 * run.
 */
import { button, named, pressTo, sendKey } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render, renderHook } from 'vitest-browser-react'
import { RunButtonFeedback, useCostDoor, useRunLock, useRunLocks } from '.'

test('a run cannot start twice, and the end of a cancelled one leaves the next alone', async () => {
  // The predicate marks one key as locked from outside, without a run of its own.
  const { result, act, unmount } = await renderHook(() => useRunLocks((key) => key === 'held'))
  const signals: AbortSignal[] = []
  const works = [Promise.withResolvers<string>(), Promise.withResolvers<string>()]
  // push returns the new length, so the first call takes works[0] and the second works[1]. Each
  // run thus gets its own signal and its own promise to settle.
  const task = vi.fn((signal: AbortSignal) => works[signals.push(signal) - 1]?.promise as Promise<string>)
  const start = () => result.current.run('import', task)

  let first = Promise.resolve<string | undefined>('')
  await act(async () => {
    // Not awaited here, because this run stays open until its promise is resolved further down.
    // Awaiting it would hang the test.
    first = start()
    // Both are refused with undefined: one key is running already, the other is held. The count of
    // one below proves that neither reached the task.
    expect([await start(), await result.current.run('held', task)]).toEqual([undefined, undefined])
  })
  expect([result.current.busy('import'), result.current.busy('held'), task.mock.calls.length]).toEqual([true, true, 1])

  await act(() => result.current.cancel('import'))
  // Cancelling frees the key at once, although the first promise is still open.
  expect([result.current.busy('import'), signals[0]?.aborted]).toEqual([false, true])
  await act(() => void start())
  // The cancelled run ends while the second holds the same key. Were the lock cleared by key
  // alone, this late end would free the second run's lock.
  await act(async () => {
    works[0]?.resolve('late')
    await first
  })
  expect(result.current.busy('import')).toBe(true)
  await unmount()
  // Unmounting aborts the run that is still open.
  expect(signals[1]?.aborted).toBe(true)
})

test('a run that fails is free again, and its failure reaches the caller', async () => {
  const { result, act } = await renderHook(() => useRunLock())
  await act(async () => {
    // The lock must pass the rejection on and still let go; the check after act covers the second
    // half.
    await expect(result.current.run(() => Promise.reject(new Error('No room.')))).rejects.toThrow('No room.')
  })
  expect(result.current.busy).toBe(false)
})

/**
 * Holds the answers as a real caller would. "to" starts as a single blank, which must count as
 * empty, and "note" may stay empty. The label of blanks makes the group fall back to the name
 * "Run".
 */
function Ask({ onConfirm, onCancel }: { onConfirm: () => void; onCancel: () => void }) {
  const [texts, setTexts] = useState({ to: ' ', note: '' })
  const field = (name: 'to' | 'note', required?: boolean) => ({
    name,
    label: name,
    value: texts[name],
    required,
    onChange: (text: string) => setTexts({ ...texts, [name]: text }),
  })
  return (
    <RunButtonFeedback
      label="  "
      question="Send the report?"
      ask={{ fields: [field('to'), field('note', false)] }}
      onConfirm={onConfirm}
      onCancel={onCancel}
    />
  )
}

test('a question takes its fields by keyboard, and neither a held nor a composing Enter starts the run', async () => {
  const [onConfirm, onCancel] = [vi.fn(), vi.fn()]
  await render(<Ask onConfirm={onConfirm} onCancel={onCancel} />)
  await expect.element(named('textbox', 'to')).toHaveFocus()
  await expect.element(page.getByRole('group', { name: 'Run' })).toBeVisible()
  await expect.element(button('Send')).toBeDisabled()
  // The first Enter meets an incomplete answer and does nothing. The letters then fill the field,
  // so from here on only the kind of key press can hold the run back.
  await userEvent.keyboard('{Enter}ada')
  // Browsers report key code 229 for keys that an input method is still handling.
  sendKey({ key: 'Enter', keyCode: 229 })
  sendKey({ key: 'Enter', repeat: true })
  expect(onConfirm).not.toHaveBeenCalled()
  // A plain Enter now confirms. The strip stays, as this caller doesn't remove it, so Escape can
  // still cancel.
  await userEvent.keyboard('{Enter}{Escape}')
  expect([onConfirm.mock.calls.length, onCancel.mock.calls.length]).toEqual([1, 1])
})

test('the cost is read once, however often it is looked at', async () => {
  const read = vi.fn(async () => 'About 3 cents')
  function Costly() {
    return <RunButtonFeedback question="Run it?" {...useCostDoor(read, 'Not known')} />
  }
  await render(<Costly />)
  // Opens, closes and opens again, so a read tied to each opening would be counted twice.
  for (const name of ['See cost', 'Hide cost', 'See cost']) await button(name).click()
  await expect.element(page.getByText('About 3 cents')).toBeVisible()
  expect(read).toHaveBeenCalledTimes(1)
})

test('a failure without words still offers its ways out, and its detail is for administrators', async () => {
  await render(
    <RunButtonFeedback
      said={{ tone: 'danger', says: '', retry: true, checkAgain: true, dismiss: true }}
      onRetry={vi.fn()}
      onDismiss={vi.fn()}
      adminDetail="HTTP 500"
    />,
  )
  // "Check again" is missing although its flag is set, because no callback for it was given.
  expect(
    page
      .getByRole('button')
      .elements()
      .map((element) => element.textContent),
  ).toEqual(['Try again', 'Admin only: detail', 'Dismiss'])
  // Empty words must not leave an empty error box that is announced as an alert.
  expect(page.getByRole('alert').query()).toBeNull()
})

// Walks through the whole cycle twice, once to a cancel and once to a dismissed run. The Import
// button is off while the run goes on, so it can't hold the focus then.
test('the keyboard stays with a run, from its question to its end', async () => {
  function Run() {
    const [step, setStep] = useState<'rests' | 'asks' | 'runs'>('rests')
    return (
      <div>
        <button type="button" disabled={step === 'runs'} onClick={() => setStep('asks')}>
          Import
        </button>
        <RunButtonFeedback
          question={step === 'asks' && 'Import them?'}
          said={step === 'runs' ? { tone: 'busy', says: 'On its way.', dismiss: true } : null}
          onConfirm={() => setStep('runs')}
          onCancel={() => setStep('rests')}
          onDismiss={() => setStep('rests')}
        />
      </div>
    )
  }
  await render(<Run />)
  await pressTo('{Tab}', button('Import'))
  await pressTo('{Enter}{Tab}{Tab}', button('Cancel'))
  // Cancel removes itself with the question, and focus must return to the button that led there.
  await pressTo('{Enter}', button('Import'))
  await pressTo('{Enter}{Tab}', button('Run'))
  await userEvent.keyboard('{Enter}')
  // The confirm button is gone and Import is off, so the outcome itself has to hold the focus. It
  // is polled because the move follows the redraw.
  await expect.poll(() => document.activeElement?.getAttribute('data-run-said')).toBe('busy')
  await pressTo('{Tab}', button('Dismiss'))
  await pressTo('{Enter}', button('Import'))
})
