/*
 * Takes AdvancedFilters through a whole visit by keyboard and buttons: add a layer, reorder,
 * close, remove. Filters holds the rules as a host would and feeds each change back, while the
 * mock records the lists it was given.
 */
import type { LayerField } from '@quendal/data-table/rules/filters/edit-layers'
import type { FilterLayer } from '@quendal/data-table/rules/filters/filter-layer'
import { button, named } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { AdvancedFilters } from './advanced-filters'

const FIELDS: LayerField[] = [
  { id: 'keyword', label: 'Keyword', kind: 'text' },
  { id: 'price', label: 'Price', kind: 'number' },
]
const layer = (id: string, value: string): FilterLayer => ({ id, field: 'keyword', operator: 'contains', value })

test('layers are added, moved and removed by keys; closing leaves the complete ones', async () => {
  const onChange = vi.fn()
  function Filters() {
    const [rules, setRules] = useState<readonly FilterLayer[]>([layer('a', 'pricing'), layer('b', 'x')])
    return (
      <AdvancedFilters
        fields={FIELDS}
        rules={rules}
        maxRules={3}
        onChange={(next) => {
          onChange(next)
          setRules(next)
        }}
      />
    )
  }
  await render(<Filters />)
  // A chip's name is its place followed by its summary.
  await expect.element(button('1 Keyword contains pricing')).toBeVisible()
  await button('Advanced filters').click()
  await button('Add layer').click()
  // Two layers plus the new one reach maxRules, which is 3.
  await expect.element(button('Add layer')).toBeDisabled()
  await expect.element(button('3 Choose a value')).toBeVisible()

  const handle = (place: number) => button(`Move filter layer ${place}. Use arrow keys or drag.`)
  ;(handle(1).element() as HTMLElement).focus()
  // The first layer has nowhere to go upwards, so only the second key moves it, and focus has to
  // follow it to place 2.
  await userEvent.keyboard('{ArrowUp}{ArrowDown}')
  await expect.element(handle(2)).toHaveFocus()
  await expect.element(named('textbox', 'Filter layer 1 value')).toHaveValue('x')

  // Forgets the calls for adding and moving, so that the list below holds only what closing sent.
  onChange.mockClear()
  await userEvent.keyboard('{Escape}')
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  // One call, without the third layer, which never got a value, and in the order the keys left.
  expect(onChange.mock.calls).toEqual([[[layer('b', 'x'), layer('a', 'pricing')]]])
  await button('Remove filter layer 1').click()
  expect(onChange.mock.lastCall).toEqual([[layer('a', 'pricing')]])
})
