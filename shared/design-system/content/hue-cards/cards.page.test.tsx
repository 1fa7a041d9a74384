// Cards that can be pressed, and the small displays that would each cost a page of their own to test.
import { EntryRow } from '@quendal/design-system/entry-row'
import { IconDropdownMenu } from '@quendal/design-system/icon-dropdown-menu'
import { InlineValue } from '@quendal/design-system/inline-value'
import { button, click, named } from '@quendal/design-system/layers/testing/hands'
import { StatusBadge } from '@quendal/design-system/status-badge'
import { TileCard } from '@quendal/design-system/tile-card'
import { StarGlyph } from '@quendal/icons/glyphs'
import { heardConsole } from '@quendal/kit/testing/console'
import type { ReactElement } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { HueCard, HueGrid, HueList } from '.'

/**
 * The loop is closed in a second statement, because an object can't refer to itself while its
 * literal is being built. JSON.stringify throws on such a value.
 */
const circular: Record<string, unknown> = { name: 'x' }
circular.self = circular

// Each row pairs an element with a selector that its outermost node must match. "constructor" is a
// name that plain objects inherit, so it must fall back to slate instead of being found on the
// prototype. Of the column counts, 9 is cut to 6, NaN also gives 6, and 0 is raised to 1. A detail
// of 0 counts as given, false does not.
test.for<[ReactElement, string]>([
  [<HueCard key="" title="A" color="purple" />, 'div[data-tone=violet]'],
  [<HueCard key="" title="A" color="constructor" onClick={() => {}} />, 'button[data-tone=slate]'],
  [<HueCard key="" title="A" path="https://a.example" external />, 'a[target=_blank][rel*=noopener]'],
  [<HueCard key="" title="A" icon={<StarGlyph />} />, ':has(svg[width="28"])'],
  [<HueCard key="" title="A" icon={<StarGlyph size={9} />} compact />, ':has(svg[width="9"])'],
  [<HueGrid key="" items={[{ title: 'A' }]} columns={9} />, ':has(.xl\\:grid-cols-6)'],
  [<HueGrid key="" items={[{ title: 'A' }]} columns={Number.NaN} />, ':has(.xl\\:grid-cols-6)'],
  [<HueGrid key="" items={[{ title: 'A' }]} columns={0} />, ':has(> .grid-cols-1:not(.sm\\:grid-cols-2))'],
  [<EntryRow key="" title="A" detail={0} />, ':has([data-slot=entry-row-detail]):not(:has([role=status]))'],
  [
    <EntryRow key="" title="A" detail={false} action="Go" />,
    ':not(:has([data-slot=entry-row-detail])):has([data-slot=entry-row-trailing])',
  ],
  [<StatusBadge key="" label="Late" title="by 2 days" tone="warning" />, '[role=status][aria-label="Late: by 2 days"]'],
  [<InlineValue key="" value={false} />, 'span:not(:empty)'],
  [<InlineValue key="" value={[]} />, 'details'],
])('row %#', async ([element, selector]) => {
  // The markup goes along as the message, so that a failing row shows what was rendered.
  const { container } = await render(element)
  expect(container.firstElementChild?.matches(selector), container.innerHTML).toBe(true)
})

// HueList sets isLast for index 2 of these three, and HueRow then leaves out its border-b.
test('only the last row of a list has no rule', async () => {
  const { container } = await render(<HueList items={['A', 'B', 'C'].map((title) => ({ title }))} />)
  expect([...container.querySelectorAll('.orvek-hue-surface')].map((row) => row.matches('.border-b'))).toEqual([
    true,
    true,
    false,
  ])
})

// The first click may reach only the checkbox: onClick stays at no calls, while onCheckedChange
// gets true, the opposite of the state passed in. The second click proves that the tile itself
// still answers.
test('ticking a tile does not open it', async () => {
  const [onClick, onCheckedChange] = [vi.fn(), vi.fn()]
  await render(
    <TileCard title="Orders" onClick={onClick} select={{ checked: false, onCheckedChange, label: 'Choose Orders' }} />,
  )
  await click(named('checkbox', 'Choose Orders'))
  expect([onClick.mock.calls.length, onCheckedChange.mock.calls]).toEqual([0, [[true]]])
  await click(button('Orders'))
  expect(onClick).toHaveBeenCalledOnce()
})

// The summary holds the label and the text together, so the exact text without the label can be
// found only once the click has opened the details.
test('a value that holds itself is shown as a text', async () => {
  await render(<InlineValue value={circular} label="Record" />)
  await page.getByText('Record name: x · self: …').click()
  await expect.element(page.getByText('name: x · self: …', { exact: true })).toBeVisible()
})

test('a menu of icons shows the first option for an unknown value, and says when it has none', async () => {
  const heard = heardConsole()
  const onValueChange = vi.fn()
  const options = ['List', 'Board'].map((label) => ({ value: label, label, icon: <StarGlyph /> }))
  const { container, rerender } = await render(
    <IconDropdownMenu options={options} value="?" onValueChange={onValueChange} />,
  )
  // "?" matches neither option, so the trigger takes its name from List, the first one.
  await click(button('List'))
  await expect.element(named('menuitem', 'List')).toHaveAttribute('aria-current', 'true')
  await click(named('menuitem', 'Board'))
  expect(onValueChange).toHaveBeenCalledWith('Board')
  // Without options nothing is rendered and the effect warns. Comparing the whole list of warnings
  // also proves that the earlier renders gave none.
  await rerender(<IconDropdownMenu options={[]} value="?" onValueChange={onValueChange} />)
  expect([container.innerHTML, heard.warn]).toEqual([
    '',
    ['IconDropdownMenu: no option to show — pass at least one option.'],
  ])
  vi.restoreAllMocks()
})
