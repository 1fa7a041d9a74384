/*
 * Tests in a real browser the parts that show settings: the property row, the help button with its
 * panel, and the table. The help tests move real focus and a real pointer, because the panel opens
 * and closes by where these two are. The table test changes the page's width, on which the labels
 * inside the cells depend.
 */
import { atRest, button, click, pressTo } from '@quendal/design-system/layers/testing/hands'
import { PropertyRow, type PropertyRowProps } from '@quendal/design-system/property-row'
import { resizePage } from '@quendal/testing/page-size'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ConfigurationTable, ConfigurationTableRow, FieldHelp } from '.'

// Each text is the whole content of the row's `dd`. 0 counts as a value but false does not; words
// in `missing` give way to a value, whereas `missing: true` hides it.
test.for<[Partial<PropertyRowProps>, string]>([
  [{ value: 0 }, '0'],
  [{ value: false }, 'Not provided'],
  [{ missing: 'Ask Ada' }, 'Ask Ada'],
  [{ value: 'x', missing: 'Ask Ada' }, 'x'],
  [{ value: 'x', missing: true }, 'Not provided'],
  [{ data: ['a', 'b'] }, '2 items · a, b'],
  [{ value: { a: 1 } as never }, 'a: 1'],
  [{ value: 'x', source: 'Import', state: 'Draft' }, 'xSource: ImportState: Draft'],
])('a row with %o shows "%s"', async ([props, text]) => {
  const { container } = await render(<PropertyRow label="Name" {...props} />)
  expect(container.querySelector('dd')?.textContent).toBe(text)
  expect(container.querySelector('dl')?.dataset.orvekPropertyRow).toBe(props.source ? 'inline' : 'stacked')
})

test('a row opens by its value, and the keyboard goes on at its toggle', async () => {
  const row = (missing: boolean) => (
    <PropertyRow label="Address" value="Short" expanded={<p>Long</p>} missing={missing} />
  )
  const { rerender } = await render(row(false))
  await userEvent.keyboard('{Tab}')
  await pressTo('{Tab}', button('Short'))
  await pressTo('{Enter}', button('Collapse Address'))
  await expect.element(page.getByText('Long')).toBeVisible()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Short')).toBeVisible()
  // Once marked as missing the row has nothing to open, though its value and its long form are
  // still passed.
  await rerender(row(true))
  expect(page.getByRole('button').elements()).toEqual([])
})

/**
 * Trigger and panel share the name "Help: …", so the role has to tell them apart.
 */
const panel = (name: string) => page.getByRole('dialog', { name: `Help: ${name}` })

test('a help opens by keyboard, mouse and press, and only one at a time', async () => {
  await render(
    <>
      <FieldHelp label="Region">Where it runs</FieldHelp>
      <FieldHelp label="Plan" unavailable>
        What it costs
      </FieldHelp>
      <button type="button">After</button>
    </>,
  )
  await pressTo('{Tab}', button('Help: Region'))
  await expect.element(panel('Region')).toBeVisible()
  // Escape closes the panel while the trigger has the keyboard. `stays` then keeps that same focus
  // from opening it again.
  await pressTo('{Escape}', button('Help: Region'))
  await expect.poll(() => panel('Region').query()).toBeNull()

  // `unavailable` only sets aria-disabled on the trigger, so a press still opens the help.
  await click(button('Help: Plan'))
  await expect.element(panel('Plan')).toBeVisible()
  // Opening Region sends its id over the document, and Plan closes on hearing an id other than its
  // own.
  await (await atRest(button('Help: Region'))).hover()
  await expect.element(panel('Region')).toBeVisible()
  await expect.poll(() => panel('Plan').query()).toBeNull()
  // Leaving the trigger starts the 200 ms timer. The panel stays because the pointer is on it by
  // the time the timer looks.
  await (await atRest(panel('Region'))).hover()
  await expect.element(panel('Region').getByText('Where it runs')).toBeVisible()
  await click(button('Close help: Region'))
  await expect.poll(() => panel('Region').query()).toBeNull()
})

test('the keyboard opens each help that it comes to, also one that the mouse or another help has closed', async () => {
  await render(
    <>
      <FieldHelp label="Region">Where it runs</FieldHelp>
      <FieldHelp label="Plan">What it costs</FieldHelp>
    </>,
  )
  await pressTo('{Tab}', button('Help: Region'))
  await expect.element(panel('Region')).toBeVisible()
  button('Help: Plan').element().focus()
  await expect.element(panel('Plan')).toBeVisible()
  await expect.poll(() => panel('Region').query()).toBeNull()
  // Region was closed after its trigger had lost the keyboard, so `stays` is false and coming back
  // opens it once more.
  button('Help: Region').element().focus()
  await expect.element(panel('Region')).toBeVisible()
})

test('a narrow table puts each value under its label', async () => {
  // "constructor" is a name that every plain object inherits. The row below has no such cell, so
  // it must read "Not specified" and not find the inherited function.
  const columns = [
    { key: 'size', label: 'Size' },
    { key: 'constructor', label: 'Colour' },
  ]
  await render(
    <ConfigurationTable label="Options" columns={columns}>
      <ConfigurationTableRow columns={columns} cells={{ size: 'Large' }} />
    </ConfigurationTable>,
  )
  // The label is in the document at both widths, so the test asks whether it is visible. The colon
  // tells it from the heading.
  const isLabelled = () => page.getByText('Size:').element().checkVisibility()
  expect(isLabelled()).toBe(false)
  await resizePage(390)
  await expect.poll(isLabelled).toBe(true)
  await expect.element(page.getByText('Not specified')).toBeVisible()
})
