/*
 * Renders LabeledField and HelpIcon in a browser. The field tests follow which note stands under
 * the control as the props change, and the help tests follow the panel through keyboard, mouse and
 * presses, including the difference between a panel that shows and one that is pinned.
 */
import { Input } from '@quendal/design-system/control-input'
import { ErrorActionsProvider } from '@quendal/design-system/errors'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { HelpIcon, LabeledField, type LabeledFieldProps } from '.'

/**
 * The input falls back to an empty string, but the field gets the value as passed, so leaving it
 * out differs from passing ''. The provider supplies the report button that the error tests look
 * for.
 */
const field = (props: Partial<LabeledFieldProps>) => (
  <ErrorActionsProvider render={({ message }) => <button type="button">Report {message}</button>}>
    <LabeledField label="Name" htmlFor="name" {...props}>
      <Input id="name" placeholder="Ada" value={String(props.value ?? '')} readOnly />
    </LabeledField>
  </ErrorActionsProvider>
)

test('a required field says that it is empty, and an error goes before that', async () => {
  const { rerender } = await render(field({ required: true }))
  const notice = () => page.getByText(/^Empty/)
  // The input is empty here too, but the field was told no value and so makes no claim about it.
  expect(notice().query()).toBeNull()
  await rerender(field({ required: true, value: '' }))
  await expect.element(notice()).toBeVisible()
  await rerender(field({ required: true, value: '', error: 'Too short' }))
  // The alert holds the error and, right behind it, the report button, so the two texts run
  // together.
  await expect.element(page.getByRole('alert')).toHaveTextContent('Too shortReport Too short')
  await expect.element(button('Report Too short')).toBeVisible()
  expect(notice().query()).toBeNull()
  await rerender(field({ error: 'Too short', errorState: 'guidance' }))
  expect(page.getByRole('button').query()).toBeNull()
})

test('a counter warns before the text is too long', async () => {
  const { container, rerender } = await render(field({}))
  const states = []
  // With a limit of 100, the mark "near" begins above 90 and "over" above 100, so 90 is still
  // unmarked.
  for (const count of [90, 91, 101]) {
    await rerender(field({ count, maxCount: 100 }))
    states.push(container.querySelector('.tabular-nums')?.getAttribute('data-state'))
  }
  expect(states).toEqual([null, 'near', 'over'])
  await expect.element(page.getByText('101 / 100')).toBeVisible()
})

test('help opens by the keyboard and by a press, and copies its lines', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  onTestFinished(() => void vi.restoreAllMocks())
  // JSX attributes don't read escapes, so this text holds a backslash and an "n"; the copy is
  // expected to hold a real line break.
  await render(<HelpIcon title="Names" text="One\nTwo" />)
  const panel = named('dialog', 'Names')
  await pressTo('{Tab}', button('Names'))
  await expect.element(panel).toBeVisible()
  await userEvent.keyboard('{Escape}')
  // The panel has to be gone first, so that the next press opens it afresh.
  await expect.poll(() => panel.query()).toBeNull()
  await click(button('Names'))
  await click(button('Copy to clipboard'))
  expect(writeText).toHaveBeenCalledWith('One\nTwo')
})

test('help that only shows gives way to a press elsewhere, and a press on its mark keeps it', async () => {
  await render(
    <>
      <HelpIcon title="Names" text="One" />
      <button type="button">Next</button>
    </>,
  )
  const panel = named('dialog', 'Names')
  await pressTo('{Tab}', button('Names'))
  await expect.element(panel).toBeVisible()
  await click(button('Next'))
  await expect.poll(() => panel.query()).toBeNull()
  await userEvent.hover(button('Names'))
  await expect.element(panel).toBeVisible()
  await click(button('Names'))
  // Leaving the mark would close a panel that only shows; the press before has pinned this one.
  await userEvent.hover(button('Next'))
  await expect.element(panel).toBeVisible()
  // A second press on the mark of a pinned panel closes it.
  await click(button('Names'))
  await expect.poll(() => panel.query()).toBeNull()
})
