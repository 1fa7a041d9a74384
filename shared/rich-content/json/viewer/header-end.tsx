/*
 * Draws the copy control and the "More" popover that close a JSON viewer's header. The props for
 * copying are split off, and the rest pass unchanged to the menu, whose code is imported lazily.
 * Whether the popover is open is held here, so the menu shuts it through the `close` it is handed.
 */
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { CopyGlyph, EllipsisGlyph } from '@quendal/icons/glyphs'
import { useClipboard } from '@quendal/kit/clipboard'
import { clientLazy } from '@quendal/kit/lazy'
import { useState } from 'react'
import { JsonIconButton } from './bars'
import { jsonViewerHost, notifyJsonCopy } from './host'
import type { JsonMoreMenuProps } from './more-menu'
import type { OrvekJsonProps } from './props'

/** Loaded when somebody comes near the viewer. */
export const MoreMenu = clientLazy(async () => (await import('./more-menu')).JsonMoreMenu)

/**
 * `close` is left out because HeaderEnd makes it from its own open state.
 */
interface HeaderEndProps extends Omit<JsonMoreMenuProps, 'close'>, Pick<OrvekJsonProps, 'agentCopy' | 'copyPresets'> {}

/** The end of the viewer's header: copying, and a menu of all that is done rarely. */
export function HeaderEnd({ agentCopy, copyPresets, ...menu }: HeaderEndProps) {
  // Read from `menu` without being taken out of it, since the menu needs `ctx` too.
  const { ctx } = menu
  // Looked up on each drawing, so pieces that a host adds later are used from the next one.
  // Without CopyButtons a plain button copies the pretty text.
  const { CopyButtons } = jsonViewerHost()
  const { copyText } = useClipboard({ notify: notifyJsonCopy })
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      {CopyButtons ? (
        <CopyButtons
          label={ctx.label}
          size="xs"
          triggerVariant="icon"
          data={ctx.hasData ? ctx.data : ctx.prettyText}
          dataType="JSON"
          {...(copyPresets && copyPresets.length > 0 && { copyPresets })}
          agent={agentCopy ?? { hide: ['ai'] }}
        />
      ) : (
        <JsonIconButton Icon={CopyGlyph} title="Copy" onClick={() => void copyText(ctx.prettyText, 'Copied')} />
      )}
      <DeferredPopover open={isOpen} onOpenChange={setOpen}>
        <DeferredPopoverTrigger asChild>
          <JsonIconButton Icon={EllipsisGlyph} title="More" />
        </DeferredPopoverTrigger>
        <DeferredPopoverContent
          align="end"
          sizing="fit"
          padding="none"
          aria-label="More"
          className="max-h-(--radix-popover-content-available-height) overflow-y-auto"
        >
          <MoreMenu {...menu} close={() => setOpen(false)} />
        </DeferredPopoverContent>
      </DeferredPopover>
    </>
  )
}
