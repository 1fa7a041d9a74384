/*
 * Drives roving groups and the tool rail with real keys and presses, because focus, tab stops and
 * visibility are the browser's to decide. `pressTo` presses keys and names the button that should
 * then have the keyboard, so each test reads as a walk from item to item. The mocks are shared by
 * the whole module, so a test that counts calls depends on what ran before it unless it resets
 * them.
 */
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { ToolRail, type ToolRailProps } from '@quendal/design-system/tool-rail'
import { StarGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { enterRovingGroup, focusRovingEdge, RovingGroup } from '.'

const onLeaveStart = vi.fn()

/**
 * "Off" is disabled and stands between two others, so that a step from "One" has something to
 * skip.
 */
function Toolbar({ dir, names = ['One', 'Off', 'Two', 'Three'] }: { dir?: string; names?: string[] }) {
  return (
    <>
      <Button>Before</Button>
      <RovingGroup aria-label="Tools" dir={dir} onLeaveStart={onLeaveStart}>
        {names.map((name) => (
          <Button key={name} icon={<StarGlyph />} aria-label={name} disabled={name === 'Off'} />
        ))}
      </RovingGroup>
      <Button>After</Button>
    </>
  )
}

test.for([
  ['ltr', 'ArrowRight', 'ArrowLeft'],
  ['rtl', 'ArrowLeft', 'ArrowRight'],
])('the arrows move in a %s toolbar, which is one tab stop', async ([dir, onwards, back]) => {
  // The test runs once for each direction, and the call of the first run would spoil the count of
  // the second.
  onLeaveStart.mockReset()
  await render(<Toolbar dir={dir} />)
  await click(button('Before'))
  await pressTo('{Tab}', button('One'))
  await pressTo(`{${onwards}}`, button('Two'))
  await pressTo('{End}', button('Three'))
  // The last item keeps the keyboard: the arrows don't go round in this group.
  await pressTo(`{${onwards}}`, button('Three'))
  // With Shift held, the group leaves the arrow alone.
  await pressTo(`{Shift>}{${back}}{/Shift}`, button('Three'))
  // Tab leaves the group from "Three" at once, which shows that it is one tab stop.
  await pressTo('{Tab}', button('After'))
  focusRovingEdge(named('group', 'Tools').element(), 'end')
  await pressTo('{Home}', button('One'))
  // Nothing lies ahead of "One", so the key turns into a call of `onLeaveStart`.
  await userEvent.keyboard(`{${back}}`)
  expect(onLeaveStart).toHaveBeenCalledOnce()
})

test('after a press on the empty page, Tab leads to the first item again', async () => {
  await render(
    <>
      <Toolbar />
      <p>Empty</p>
    </>,
  )
  await click(button('Two'))
  // The blur has no next element while the window keeps the keyboard, so the group forgets its
  // active item. Otherwise Tab would lead back to "Two".
  await click(page.getByText('Empty'))
  await expect.poll(() => document.activeElement).toBe(document.body)
  await click(button('Before'))
  await pressTo('{Tab}', button('One'))
})

test('the neighbour takes over when the item that has the keyboard goes', async () => {
  const { rerender } = await render(<Toolbar />)
  enterRovingGroup(named('group', 'Tools').element())
  await pressTo('{ArrowRight}', button('Two'))
  // "Two" was at place 1 among the enabled items One, Two, Three. Of the remaining One and Three,
  // place 1 is "Three".
  await rerender(<Toolbar names={['One', 'Off', 'Three']} />)
  await expect.element(button('Three')).toHaveFocus()
  // Only the order changes. The observer finds "Three" again, so it must neither move the keyboard
  // nor forget the active item.
  await rerender(<Toolbar names={['One', 'Three', 'Off']} />)
  await pressTo('{ArrowLeft}', button('One'))
})

test('the keys of a menu that opens from an item are its own', async () => {
  await render(
    <RovingGroup onLeaveStart={onLeaveStart}>
      <DropdownMenu>
        <DropdownMenuTrigger asChild>
          <Button icon={<StarGlyph />} aria-label="More" />
        </DropdownMenuTrigger>
        <DropdownMenuContent>
          <DropdownMenuItem>First</DropdownMenuItem>
          <DropdownMenuItem>Last</DropdownMenuItem>
        </DropdownMenuContent>
      </DropdownMenu>
      <Button icon={<StarGlyph />} aria-label="Next" />
    </RovingGroup>,
  )
  await click(button('More'))
  await expect.element(named('menuitem', 'First')).toBeVisible()
  // React hands the menu's key events to the group too. Their target isn't one of the group's
  // items, so the group must not act on End.
  await pressTo('{End}', named('menuitem', 'Last'))
  await pressTo('{Escape}', button('More'))
  await pressTo('{ArrowRight}', button('Next'))
})

const onValueChange = vi.fn()
const TOOLS = [
  [
    { id: 'a', label: 'Select', icon: StarGlyph },
    { id: 'b', label: 'Text', icon: StarGlyph, disabled: true },
  ],
  [{ id: 'c', label: 'Pen', icon: StarGlyph, shortcut: 'P' }],
]

function Rail(props: Partial<ToolRailProps<(typeof TOOLS)[number][number]>>) {
  // Starts on "Text", which is disabled, so the tests also show that Tab gets in when the chosen
  // tool can't be used.
  const [tool, setTool] = useState<string | null>('b')
  return (
    <ToolRail
      aria-label="Draw"
      groups={TOOLS}
      value={tool}
      onValueChange={(next) => {
        onValueChange(next)
        setTool(next)
      }}
      {...props}
    />
  )
}

test('the arrows go round a tool rail without choosing, and a press puts the tool down', async () => {
  await render(<Rail allowDeselect />)
  await pressTo('{Tab}', button('Select'))
  await pressTo('{ArrowDown}', button('Pen (P)'))
  // Unlike the plain group, the rail goes round: from the last tool onwards to the first, then
  // back.
  await pressTo('{ArrowDown}', button('Select'))
  await pressTo('{ArrowUp}', button('Pen (P)'))
  expect(onValueChange).not.toHaveBeenCalled()
  // The first Enter chooses the pen. The second puts it down, which `allowDeselect` permits, and
  // so reports null.
  await userEvent.keyboard('{Enter}{Enter}')
  expect(onValueChange.mock.calls).toEqual([['c'], [null]])
  await expect.element(page.getByRole('separator')).toHaveAttribute('aria-orientation', 'horizontal')
})

test('a tool that goes off keeps the keyboard, and the arrows lead on', async () => {
  onValueChange.mockReset()
  const { rerender } = await render(<Rail />)
  await pressTo('{Tab}{ArrowDown}', button('Pen (P)'))
  // A copy with only the pen switched off; `TOOLS` itself is shared by the other tests and stays
  // as it is.
  const off = TOOLS.map((group) => group.map((tool) => (tool.id === 'c' ? { ...tool, disabled: true } : tool)))
  await rerender(<Rail groups={off} />)
  // The pen still has the keyboard after going off, but a press on it no longer chooses.
  await pressTo('{Enter}', button('Pen (P)'))
  expect(onValueChange).not.toHaveBeenCalled()
  await pressTo('{ArrowUp}', button('Select'))
})

test('from right to left the arrows of a lying tool rail follow the eye', async () => {
  await render(
    <div dir="rtl">
      <Rail orientation="horizontal" value="a" />
    </div>,
  )
  // "Pen" lies to the left of "Select" here, so ArrowLeft leads onwards and ArrowRight back.
  await pressTo('{Tab}', button('Select'))
  await pressTo('{ArrowLeft}', button('Pen (P)'))
  await pressTo('{ArrowRight}', button('Select'))
})
