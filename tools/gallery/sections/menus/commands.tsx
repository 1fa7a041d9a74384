/*
 * Shows one command list in three frames: fixed in a panel, in a palette dialog and in a popover
 * picker. The same rows serve each frame, and a callback handed down by the page tells them that
 * there is an overlay to close. The page holds which overlay is open, while the rows read the
 * gallery's switches to decide whether to add a long run of guests. Choosing a row with a handler
 * first closes the overlay, if there is one, and then reports through a toast.
 */
import {
  Command,
  CommandDialog,
  CommandEmpty,
  CommandGroup,
  CommandInput,
  CommandItem,
  CommandList,
  CommandSeparator,
  CommandShortcut,
} from '@quendal/design-system/command'
import { Button } from '@quendal/design-system/control-button'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { ChevronDownGlyph, CopyGlyph, FilePlusGlyph, Trash2Glyph } from '@quendal/icons/glyphs'
import { PersonIcon15 } from '@quendal/icons/icons-15'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, NUMBERS_TO_500 } from '../../samples'
import { useSwitches } from '../../switches'

export const title = 'Command menu'

/**
 * Returns bare parts without a root, so the caller has to wrap it in Command or CommandDialog.
 * Without onRun, as in the panel, the second of the two equally named people gets no href; with
 * it, the same row carries a link.
 */
function Commands({ onRun, height }: { onRun?: () => void; height?: 'palette' }) {
  const { many } = useSwitches()
  // Calling this while rendering only builds the handler, and the toast waits until the row is
  // selected. The panel passes no onRun because it has nothing to close.
  const running = (what: string) => () => {
    onRun?.()
    toast.success(what)
  }
  return (
    <>
      <CommandInput placeholder="Type a command or a name" />
      <CommandList height={height}>
        <CommandEmpty>Nothing matches.</CommandEmpty>
        <CommandGroup heading="Commands">
          <CommandItem onSelect={running('A page was made')}>
            <FilePlusGlyph /> New page <CommandShortcut>Ctrl+N</CommandShortcut>
          </CommandItem>
          <CommandItem onSelect={running('The page was duplicated')}>
            <CopyGlyph /> Duplicate
          </CommandItem>
          <CommandItem disabled>
            <Trash2Glyph /> Delete
          </CommandItem>
        </CommandGroup>
        <CommandSeparator />
        <CommandGroup heading="People">
          <CommandItem onSelect={running('The first Mara Lind')}>
            <PersonIcon15 /> Mara Lind
          </CommandItem>
          <CommandItem onSelect={running('The second Mara Lind')} href={onRun && 'https://example.com/mara'}>
            <PersonIcon15 /> Mara Lind
          </CommandItem>
          <CommandItem nested current>
            {LONG_NAME}
          </CommandItem>
          {many &&
            NUMBERS_TO_500.map((number) => (
              <CommandItem key={number} onSelect={running(`Guest ${number}`)}>
                Guest {number}
              </CommandItem>
            ))}
        </CommandGroup>
      </CommandList>
    </>
  )
}

export default function CommandMenu() {
  // One value serves both overlays, so opening one closes the other, and undefined means that
  // neither is open.
  const [open, setOpen] = useState<'palette' | 'picker'>()
  // It ignores its arguments, so as the palette's onOpenChange it closes on whatever change is
  // reported. The palette opens only through its button.
  const close = () => setOpen(undefined)
  return (
    <>
      <Example title="In a panel" note="The two Mara Linds are two rows.">
        <Command label="Commands" className="max-w-96 rounded-group border">
          <Commands />
        </Command>
      </Example>
      <Example title="As a palette, and as a picker">
        <Button onClick={() => setOpen('palette')}>Open the palette</Button>
        <CommandDialog open={open === 'palette'} onOpenChange={close}>
          <Commands height="palette" onRun={close} />
        </CommandDialog>
        <Popover open={open === 'picker'} onOpenChange={(next) => setOpen(next ? 'picker' : undefined)}>
          <PopoverTrigger asChild>
            <Button iconEnd={<ChevronDownGlyph />}>Pick</Button>
          </PopoverTrigger>
          <PopoverContent aria-label="Pick" align="start" padding="none">
            <Command label="Pick">
              <Commands onRun={close} />
            </Command>
          </PopoverContent>
        </Popover>
      </Example>
    </>
  )
}
