import { deferredDialog } from '@quendal/design-system/deferred-dialog'
import { LookScope } from '@quendal/design-system/dialog'
import { WritingInputProvider } from '@quendal/design-system/writing-box'
import { markAppBooted } from '@quendal/kit/chunk-loading'
import { resetRetries } from '@quendal/kit/chunk-loading/retry-queue'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { resizePage } from '@quendal/testing/page-size'
import { type ComponentType, type ReactNode, useState } from 'react'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  AuthGateDialog,
  ClipboardFallbackDialog,
  EmailInputDialog,
  SandboxGateDialog,
  ScopeMismatchDialog,
  TextInputDialog,
  type TextInputDialogProps,
  ValuePromptsDialog,
  type ValuePromptsRequest,
} from '.'
import { useValuePrompts } from './use-value-prompts'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const [dialog, alert, field] = [page.getByRole('dialog'), page.getByRole('alert'), page.getByRole('textbox')]
const opening = page.getByRole('status', { name: 'Opening' })

/** Sends the Enter that ends a composition, and answers whether a form would still take it for a submit. */
const sendImeEnter = () =>
  document.activeElement?.dispatchEvent(
    new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229, bubbles: true, cancelable: true }),
  )

function Owner({ children }: { children(open: boolean, close: () => void): ReactNode }) {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Ask
      </button>
      {children(open, () => setOpen(false))}
    </>
  )
}

let heard: ReturnType<typeof heardConsole>
beforeEach(() => {
  heard = heardConsole()
})

describe('deferredDialog', () => {
  type Props = { open: boolean }
  const Loaded = ({ open }: Props) => <p>{open ? 'Open' : 'Closed'}</p>

  test('loads once, at the first opening, and blocks the page only while it is meant to be open', async () => {
    const code = Promise.withResolvers<ComponentType<Props>>()
    const load = vi.fn(() => code.promise)
    const Dialog = deferredDialog('Sample', load, ({ open }) => open)
    const { rerender } = await render(<Dialog open={false} />)
    expect(load).not.toHaveBeenCalled()
    await rerender(<Dialog open />)
    void Dialog.preload()
    expect(document.elementFromPoint(5, 5)).toBe(opening.element())
    await rerender(<Dialog open={false} />)
    await expect.element(opening).not.toBeInTheDocument()
    code.resolve(Loaded)
    await expect.element(page.getByText('Closed')).toBeVisible()
    expect([load.mock.calls.length, (await render(<Dialog open />)).container.textContent]).toEqual([1, 'Open'])
  })

  test('after a failed load the page is free, and the next press loads again', async () => {
    markAppBooted()
    onTestFinished(resetRetries)
    let presses = 0
    const Dialog = deferredDialog<Props>(
      'Sample',
      async () => (presses < 2 ? Promise.reject(new TypeError('Importing a module script failed.')) : Loaded),
      ({ open }) => open,
    )
    const count = () => presses++
    window.addEventListener('click', count, true)
    onTestFinished(() => window.removeEventListener('click', count, true))
    await render(<Owner>{(open) => <Dialog open={open} />}</Owner>)
    await button('Ask').click()
    await expect.element(opening).not.toBeInTheDocument()
    await button('Ask').click()
    await expect.element(page.getByText('Open')).toBeVisible()
  })
})

describe('TextInputDialog', () => {
  const asking = (props: Partial<TextInputDialogProps>) => (
    <Owner>
      {(open, close) => (
        <TextInputDialog title="Rename" onConfirm={close} {...props} open={open} onOpenChange={close} />
      )}
    </Owner>
  )

  // First in this file, so that the dialog's code is not there yet to see the press.
  test('where a press outside closes it, a second press on its opener does not', async () => {
    await render(<LookScope look="desktop">{asking({})}</LookScope>)
    const opener = button('Ask').element().getBoundingClientRect()
    await button('Ask').click()
    await expect.element(field).toHaveFocus()
    const scrim = page.elementLocator(document.querySelector('[data-slot=dialog-overlay]') as Element)
    await scrim.click({
      x: Math.round(opener.left + 5 - window.innerWidth / 2),
      y: Math.round(opener.top + 5 - window.innerHeight / 2),
    })
    await expect.element(dialog).toHaveAttribute('data-state', 'open')
    await scrim.click({ x: 400, y: 300 })
    await expect.element(dialog).not.toBeInTheDocument()
  })

  test('says why it cannot confirm, locks while the owner answers, and gives the keyboard back with a refusal', async () => {
    const answer = Promise.withResolvers<string>()
    const onConfirm = vi.fn(() => answer.promise)
    await render(
      asking({
        label: 'Name',
        leadingField: { label: 'Folder', defaultValue: ' Old ' },
        validate: (name) => name.length < 2 && 'Too short',
        onConfirm,
      }),
    )
    const name = page.getByRole('textbox', { name: 'Name' })
    await button('Ask').click()
    await expect.element(page.getByRole('textbox', { name: 'Folder' })).toHaveFocus()
    await userEvent.keyboard('{Enter}')
    await expect.element(name).toHaveAccessibleDescription('Required')
    await userEvent.keyboard(' a{Enter}')
    await expect.element(alert).toHaveTextContent('Too short')
    expect(sendImeEnter()).toBe(false)
    await userEvent.keyboard('b {Enter}')
    await expect.element(name).toBeDisabled()
    expect(onConfirm.mock.calls).toEqual([['ab', 'Old']])
    answer.resolve(' That name is taken. ')
    await expect.element(alert).toHaveTextContent('That name is taken.')
    await expect.element(name).toHaveFocus()
  })

  test.for([
    ['a text', async (late: Promise<void>) => late.then(() => 'Taken.')],
    ['a failure', async (late: Promise<void>) => late.then(() => Promise.reject(new Error('Taken.')))],
  ] as const)(
    '%s that comes after the closing is a notification, and leaves the next opening alone',
    async ([, answer]) => {
      const [toasts, late] = [recordToasts(), Promise.withResolvers<void>()]
      await render(asking({ defaultValue: 'Old', onConfirm: () => answer(late.promise) }))
      await button('Ask').click()
      await expect.element(field).toHaveFocus()
      await userEvent.keyboard('New{Enter}{Escape}')
      await expect.element(dialog).not.toBeInTheDocument()
      await button('Ask').click()
      late.resolve()
      await expect
        .poll(() => toasts)
        .toEqual([['error', "That didn't go through", expect.objectContaining({ description: 'Taken.' })]])
      await expect.element(field).toHaveValue('Old')
      expect([alert.query(), field.element().matches(':enabled')]).toEqual([null, true])
    },
  )

  test('opened as a drawer it stays one, with what was typed, when the window widens', async () => {
    await resizePage(400)
    await render(asking({}))
    await button('Ask').click()
    await expect.element(field).toHaveFocus()
    await userEvent.keyboard('New')
    await resizePage(1000)
    await expect.poll(() => window.innerWidth).toBe(1000)
    await expect.element(dialog).toHaveAttribute('data-slot', 'drawer-content')
    await expect.element(field).toHaveValue('New')
  })
})

describe('ValuePromptsDialog', () => {
  test('answers outlive a request made anew, but not other fields; any name is a name', async () => {
    const onSettle = vi.fn()
    const asking = (...names: string[]) => (
      <ValuePromptsDialog
        open
        onSettle={onSettle}
        request={{ title: 'Fill in', fields: names.map((name) => ({ name, prompt: name, required: true })) }}
      />
    )
    const { rerender } = await render(asking('__proto__', 'constructor'))
    await expect.element(field.first()).toHaveFocus()
    await userEvent.keyboard('a{Tab} ')
    await expect.element(button('Continue')).toBeDisabled()
    await rerender(asking('__proto__', 'constructor'))
    await userEvent.keyboard('b')
    await button('Continue').click()
    expect(JSON.stringify(onSettle.mock.calls)).toBe('[[{"__proto__":"a","constructor":" b"}]]')
    await userEvent.type(field.first(), 'c')
    await rerender(asking('__proto__', 'other'))
    await expect.element(field.first()).toHaveValue('')
    expect(heard.warn).toEqual([expect.stringContaining('A multi-line writing box drew as a plain Textarea')])
  })

  test('a single field is the host’s input, and Enter submits it, but not an input method’s', async () => {
    const onSettle = vi.fn()
    const request: ValuePromptsRequest = {
      title: 'Count',
      fields: [{ name: 'n', prompt: 'How many?', defaultValue: 0 }],
    }
    await render(
      <WritingInputProvider Box={(props) => <input data-hosts="" {...props} />}>
        <ValuePromptsDialog open request={request} onSettle={onSettle} />
      </WritingInputProvider>,
    )
    await expect.element(field).toHaveFocus()
    await expect.element(field).toHaveAttribute('data-hosts')
    sendImeEnter()
    await userEvent.keyboard('7{Enter}{Escape}')
    expect(onSettle.mock.calls).toEqual([[{ n: '7' }], [null]])
  })
})

test('EmailInputDialog asks for a full address, and cannot be closed while it sends', async () => {
  const sending = Promise.withResolvers<void>()
  const onSubmit = vi.fn().mockReturnValueOnce(sending.promise)
  await render(<Owner>{(open, close) => <EmailInputDialog isOpen={open} onClose={close} onSubmit={onSubmit} />}</Owner>)
  await button('Ask').click()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(alert).toHaveTextContent('Email is required')
  await userEvent.keyboard('mara@north')
  await expect.element(page.getByText(/^Not a full address yet/)).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(alert).toHaveTextContent('Please enter a valid email address')
  await userEvent.keyboard('.example{Enter}{Escape}')
  await expect.element(button('Sending...')).toBeDisabled()
  sending.reject(new Error('duplicate key value violates unique constraint "outbox_pkey"'))
  await expect.element(alert).toHaveTextContent('Failed to send email')
  await button('Send Email').click()
  await expect.element(dialog).not.toBeInTheDocument()
  expect(onSubmit.mock.calls).toEqual([['mara@north.example'], ['mara@north.example']])
})

test('ClipboardFallbackDialog selects its text, and says whether the button’s copy went through', async () => {
  vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('Refused')).mockResolvedValue()
  vi.spyOn(document, 'execCommand').mockReturnValue(false)
  const showing = (length: number) => <ClipboardFallbackDialog open url={'x'.repeat(length)} onOpenChange={() => {}} />
  const shown = () => {
    const { localName, selectionStart, selectionEnd } = document.activeElement as HTMLInputElement
    return [localName, selectionStart, selectionEnd]
  }
  const { rerender } = await render(showing(120))
  await expect.poll(shown).toEqual(['input', 0, 120])
  await rerender(showing(121))
  await button('Copy').click()
  await expect.element(page.getByRole('status')).toHaveTextContent('Still blocked. Press Cmd/Ctrl+C to copy.')
  expect(shown()).toEqual(['textarea', 0, 121])
  await button('Copy').click()
  await expect.element(button('Copied')).toBeVisible()
})

test('AuthGateDialog falls back to its own addresses, also for a script, and warns once', async () => {
  const onNavigate = vi.fn()
  await render(
    <AuthGateDialog
      isOpen
      onClose={() => {}}
      signInHref="javascript:alert(1)"
      signUpHref="/join"
      onNavigate={onNavigate}
    />,
  )
  await expect.element(dialog).toHaveAccessibleDescription('this feature requires an account')
  await button('Sign In').click()
  await button('Create Free Account').click()
  expect([onNavigate.mock.calls, heard.warn]).toEqual([
    [['/login'], ['/join']],
    [expect.stringContaining('AuthGateDialog opened without')],
  ])
})

test.for([
  [SandboxGateDialog, { Cancel: 'cancel', 'Send without sandbox': 'detach', 'Retry with sandbox': 'attach' }],
  [
    ScopeMismatchDialog,
    { "Keep chat's context": 'keep', 'Combine both': 'combine', 'Use current selection': 'update' },
  ],
] as const)('each button is one choice, and Escape cancels (%#)', async ([Dialog, choices]) => {
  const onChoose = vi.fn()
  await render(
    <Dialog open onChoose={onChoose} current={[{ id: '1', typeLabel: 'Client', name: 'Northwind' }]} chat={[]} />,
  )
  for (const name of Object.keys(choices)) await button(name).click()
  await userEvent.keyboard('{Escape}')
  expect([onChoose.mock.calls.flat(), heard.warn.length]).toEqual([[...Object.values(choices), 'cancel'], 1])
})

test('a component that makes its request anew at each draw can use the prompts itself', async () => {
  function Asker() {
    const { answers, setAnswer } = useValuePrompts({ title: 'Ask', fields: [{ name: 'a', prompt: 'A' }] }, () => {})
    return <input aria-label="A" value={answers.a} onChange={(event) => setAnswer('a', event.target.value)} />
  }
  await render(<Asker />)
  await field.click()
  await userEvent.keyboard('hi')
  await expect.element(field).toHaveValue('hi')
})
