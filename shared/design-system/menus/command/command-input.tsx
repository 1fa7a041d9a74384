/*
 * Draws the search row of a command menu: an icon, the field and, inside a dialog that offers its
 * close slot, the close button. `CommandInput` picks the field's size from the two word tables and
 * always places `CommandRowClose`, which draws nothing unless this row claims the slot.
 */
import type { WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { DialogCloseButton, useRowClaimsClose } from '@quendal/design-system/dialog/close-slot'
import { MagnifyingGlassIcon15 } from '@quendal/icons/icons-15'
import { ownValue } from '@quendal/kit/own-value'
import { Command as Primitive } from 'cmdk'
import type { ComponentProps } from 'react'

/**
 * Without a `height` the field gets `h-10`, and without a `textSize` it gets `text-sm`.
 */
const HEIGHTS = { sm: 'h-8', md: 'h-9' }
const TEXT_SIZES = { xs: 'text-xs', base: 'text-base' }

/** The dialog's close button, when this row is the one that holds it. */
export function CommandRowClose({ className }: { className?: string }) {
  if (!useRowClaimsClose()) return null
  return (
    <DialogCloseButton
      className={className}
      onKeyDown={(event) => {
        // The menu would take the key, and run the highlighted command.
        if (event.key === 'Enter') event.stopPropagation()
      }}
    />
  )
}

/**
 * The native `height` attribute is left out of the type so that the name can take a word from
 * `HEIGHTS`.
 */
interface CommandInputProps extends Omit<ComponentProps<typeof Primitive.Input>, 'height'> {
  height?: WordOf<typeof HEIGHTS>
  textSize?: WordOf<typeof TEXT_SIZES>
}

/**
 * `className` goes to the field rather than the wrapper, and comes last in the list of classes.
 */
export function CommandInput({ height, textSize, className, ...props }: CommandInputProps) {
  return (
    <div cmdk-input-wrapper="" className="flex shrink-0 items-center gap-2 border-b px-3">
      <MagnifyingGlassIcon15 className="size-4 shrink-0 text-muted-foreground" />
      <Primitive.Input
        className={cn(
          'w-full min-w-0 text-ellipsis bg-transparent outline-none placeholder:text-muted-foreground disabled:cursor-not-allowed disabled:text-disabled-foreground',
          ownValue(HEIGHTS, height) ?? 'h-10',
          ownValue(TEXT_SIZES, textSize) ?? 'text-sm',
          className,
        )}
        {...props}
      />
      <CommandRowClose className="-me-1" />
    </div>
  )
}
