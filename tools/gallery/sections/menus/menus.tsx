/*
 * Gathers dropdown menus, a context menu, rows that only look like a menu, selects and sliders on
 * one page. A small wrapper gives each dropdown its button and, unless told otherwise, a standard
 * set of rows with their own state. Most examples loop over a list of widths, sides or sizes and
 * build the button's label from the value. Those labels are also how the page test finds what to
 * press, so a changed text has to be changed there as well.
 */
import {
  ContextMenu,
  ContextMenuCheckboxItem,
  ContextMenuContent,
  ContextMenuItem,
  ContextMenuLabel,
  ContextMenuSeparator,
  ContextMenuShortcut,
  ContextMenuTrigger,
} from '@quendal/design-system/context-menu'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenu,
  DropdownMenuCheckboxItem,
  DropdownMenuContent,
  type DropdownMenuContentProps,
  DropdownMenuItem,
  DropdownMenuLabel,
  DropdownMenuRadioGroup,
  DropdownMenuRadioItem,
  DropdownMenuSeparator,
  DropdownMenuShortcut,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { MenuLookDivider, MenuLookItem, MenuLookPanel, MenuLookPopoverContent } from '@quendal/design-system/menu-look'
import { Popover, PopoverTrigger } from '@quendal/design-system/popover'
import { Slider } from '@quendal/design-system/slider'
import { BoxesGlyph, CopyGlyph, PencilGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import { Example } from '../../example'
import { AccessSelect, numbersTo, SIDES } from '../../overlay-samples'
import { useSwitches } from '../../switches'

export const title = 'Menus, selects and sliders'

/**
 * The standard rows of a dropdown, covering a link, a disabled row, a current row, a checkbox, a
 * submenu with a radio group and an action that fails. They come as a fragment and need a
 * DropdownMenuContent around them. The failing action creates its rejected promise inside the
 * handler, so nothing is rejected until the row is chosen.
 */
function ViewRows() {
  // Held per instance, so ticking the box in one dropdown leaves the other dropdowns as they are.
  const [archived, setArchived] = useState(true)
  // Has to equal one of the radio values below, which serve as key, value and visible text at
  // once. With a start value outside that list no row would be marked.
  const [order, setOrder] = useState('Name')
  return (
    <>
      <DropdownMenuLabel>Spring campaign</DropdownMenuLabel>
      <DropdownMenuItem>
        Rename <DropdownMenuShortcut>F2</DropdownMenuShortcut>
      </DropdownMenuItem>
      <DropdownMenuItem href="https://example.org/" target="_blank">
        Open the website
      </DropdownMenuItem>
      <DropdownMenuItem disabled>Publish</DropdownMenuItem>
      <DropdownMenuSeparator />
      <DropdownMenuItem current>As a list</DropdownMenuItem>
      <DropdownMenuCheckboxItem checked={archived} onCheckedChange={setArchived}>
        Show archived
      </DropdownMenuCheckboxItem>
      <DropdownMenuSub>
        <DropdownMenuSubTrigger>Sort by</DropdownMenuSubTrigger>
        <DropdownMenuSubContent>
          <DropdownMenuRadioGroup value={order} onValueChange={setOrder}>
            {['Name', 'Last opened', 'Owner'].map((value) => (
              <DropdownMenuRadioItem key={value} value={value}>
                {value}
              </DropdownMenuRadioItem>
            ))}
          </DropdownMenuRadioGroup>
        </DropdownMenuSubContent>
      </DropdownMenuSub>
      <DropdownMenuSeparator />
      <DropdownMenuItem tone="destructive" onSelect={() => Promise.reject(new Error('The project is locked.'))}>
        Delete, and fail
      </DropdownMenuItem>
    </>
  )
}

/**
 * Takes label out for the button and passes the remaining props to the content. They are spread
 * after align, so a caller can override it: side="right" keeps the start alignment, while
 * align="end" would replace it. The standard rows appear only when children is left out, as in the
 * width and side examples; the long list and the hard names bring their own.
 */
function Dropdown({ label, children = <ViewRows />, ...props }: DropdownMenuContentProps & { label: string }) {
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>
        <Button>{label}</Button>
      </DropdownMenuTrigger>
      <DropdownMenuContent align="start" {...props}>
        {children}
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

/**
 * One constant is drawn in two places, the open panel and the popover. That works because React
 * elements are mere descriptions and these rows hold no state here. The large size is set on the
 * popover content and not on the rows, so both places can share them.
 */
const LOOK_ROWS = (
  <>
    <MenuLookItem icon={<BoxesGlyph />} label="Planner" description="Northwind" current />
    <MenuLookItem icon={<PencilGlyph />} label="Notes" trail="Yesterday" />
    <MenuLookItem icon={<CopyGlyph />} label="Expenses" badge="3" />
    <MenuLookDivider />
    <MenuLookItem icon={<Trash2Glyph />} label="Remove" shortcut="Del" destructive />
  </>
)

export default function Menus() {
  // Raises the long menu from 40 to 500 folders; its maxHeight is set so that such a list has a
  // limit to scroll within.
  const { many } = useSwitches()
  // Used by the checkbox in the context menu alone. The hard names nearby test layout instead: 500
  // letters without a space give no ordinary place to break the line, and dir="auto" lets the
  // browser take the direction from the text, here right to left. Among the sliders, two start
  // values such as 20 and 80 make a range, and a single value makes one handle.
  const [pinned, setPinned] = useState(true)
  return (
    <>
      <Example title="Dropdown menus">
        {['standard', 'wide', 'content', 'picker'].map((width) => (
          <Dropdown key={width} label={`Width ${width}`} width={width} />
        ))}
        {SIDES.map((side) => (
          <Dropdown key={side} label={`Side ${side}`} side={side} />
        ))}
        <Dropdown label="Long" maxHeight="md">
          {numbersTo(many ? 500 : 40).map((number) => (
            <DropdownMenuItem key={number}>Folder {number}</DropdownMenuItem>
          ))}
        </Dropdown>
        <Dropdown label="Hard names">
          <DropdownMenuItem>{'W'.repeat(500)}</DropdownMenuItem>
          <DropdownMenuItem dir="auto">تقرير المبيعات الشهري</DropdownMenuItem>
        </Dropdown>
      </Example>
      <Example title="Context menu">
        <ContextMenu>
          <ContextMenuTrigger asChild>
            <button
              type="button"
              className="focus-ring w-full max-w-sm rounded-group bg-muted p-6 text-label-secondary"
            >
              Right-click, or press and hold
            </button>
          </ContextMenuTrigger>
          <ContextMenuContent>
            <ContextMenuLabel>Planner</ContextMenuLabel>
            <ContextMenuItem>
              Open <ContextMenuShortcut>Enter</ContextMenuShortcut>
            </ContextMenuItem>
            <ContextMenuSeparator />
            <ContextMenuCheckboxItem checked={pinned} onCheckedChange={setPinned}>
              Show in the system's menu
            </ContextMenuCheckboxItem>
          </ContextMenuContent>
        </ContextMenu>
      </Example>
      <Example title="The menu look" className="items-start">
        <MenuLookPanel roving aria-label="Apps">
          {LOOK_ROWS}
        </MenuLookPanel>
        <Popover>
          <PopoverTrigger asChild>
            <Button>Large, in a popover</Button>
          </PopoverTrigger>
          <MenuLookPopoverContent roving size="large" aria-label="Apps">
            {LOOK_ROWS}
          </MenuLookPopoverContent>
        </Popover>
      </Example>
      <Example title="Selects">
        {['sm', 'default', 'lg', 'auto'].map((size) => (
          <AccessSelect key={size} aria-label={`Access, ${size}`} size={size} width="6xl" />
        ))}
      </Example>
      <Example title="Sliders" className="grid max-w-sm gap-4">
        <Slider size="sm" aria-label="Volume" defaultValue={[30]} />
        <Slider aria-label="Price" defaultValue={[20, 80]} />
        <Slider size="lg" aria-label="Zoom" defaultValue={[60]} />
        <Slider aria-label="Speed" defaultValue={[45]} disabled />
      </Example>
    </>
  )
}
