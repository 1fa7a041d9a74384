/*
 * Mounts the record id in a browser page and checks which controls it offers, how it reports a
 * refused opening, and how it reaches the quick look of a table. The table of cases compares
 * accessible names only, while the later tests press the controls and wait for what appears.
 */
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { RecordId, type RecordIdProps } from '.'

const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'
/**
 * The first eight characters, "2f1d1c5e", are what the accessible names below contain for this
 * UUID.
 */
const SHORT = ID.slice(0, 8)

test.for<[string, RecordIdProps, string[]]>([
  ['alone', { value: ID }, ['Copy ID']],
  ['with a label', { value: ID, label: 'Order' }, ['Copy Order ID']],
  ['a label that is one', { value: ID, label: 'order_id' }, ['Copy order_id']],
  ['as an icon', { value: ID, look: 'icon', onOpen: () => {}, href: '/o/x' }, ['Copy ID']],
  [
    'to open',
    { value: ID, onOpen: () => {}, href: '/o/x' },
    [`Open record ${SHORT}`, 'Copy ID', 'Open record in a new tab'],
  ],
  [
    'with an address',
    { value: ID, href: '/o/x', label: 'Order' },
    [`Open Order ${SHORT} in a new tab`, 'Copy Order ID'],
  ],
  ['forbidden', { value: ID, forbidden: true, onOpen: () => {}, href: '/o/x' }, ['Copy ID']],
  ['inert', { value: ID, inert: true, onOpen: () => {} }, []],
])('%s', async ([, props, controls]) => {
  const { container } = await render(<RecordId {...props} />)
  // The names are compared in document order, so a missing, additional or moved control fails the
  // case. The inert one has to yield an empty list.
  expect([...container.querySelectorAll('button, a')].map(({ ariaLabel }) => ariaLabel)).toEqual(controls)
})

test('an id that does not open says why, here or in the table around', async () => {
  const onRow = vi.fn()
  const error = vi.fn()
  const refused = <RecordId value={ID} onOpen={async () => 'forbidden'} />
  const { rerender } = await render(
    // biome-ignore lint/a11y: a row of a table, as far as presses go.
    <div onClick={onRow}>{refused}</div>,
  )
  const open = page.getByRole('button', { name: `Open record ${SHORT}` })
  await open.click()
  await expect.element(page.getByRole('alert')).toHaveTextContent("No access. This account can't open this record")
  await expect.element(open).toHaveAttribute('data-action', 'failed')
  await page.getByRole('button', { name: 'Dismiss notification' }).click()
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
  // Both the opening press and the dismissal happened inside the row, and neither may reach its
  // click handler.
  expect(onRow).not.toHaveBeenCalled()

  // With a host that has its own notifier, the refusal goes there and not into a local alert. One
  // mock stands for both outcomes, so the single call shows that a message was sent, not of which
  // sort.
  await rerender(<OrvekDataTableHost value={{ notify: { success: error, error } }}>{refused}</OrvekDataTableHost>)
  await open.click()
  await expect.poll(() => error).toHaveBeenCalledOnce()
})

test('a table that knows the record offers a quick look', async () => {
  const host = {
    // The kind "order" has to win over the token "record", while the button still says "record"
    // because no label is given.
    resolveEntityDoors: () => ({ canPeek: true, peekKind: 'order' }),
    ResourcePeek: ({ kind }: { kind: string }) => <p>A look at the {kind}</p>,
  }
  await render(
    <OrvekDataTableHost value={host}>
      <RecordId value={ID} token="record" />
    </OrvekDataTableHost>,
  )
  await page.getByRole('button', { name: 'Quick look at record' }).click()
  await expect.element(page.getByText('A look at the order')).toBeVisible()
})
