// A dialog has exactly one close button. The first header or row to claim it shows it; else it gets a row of its own.

import { cn } from '@quendal/design-system/cn'
import { XGlyph } from '@quendal/icons/glyphs'
import { sharedContext } from '@quendal/kit/shared-context'
import { Dialog as Primitive } from 'radix-ui'
import { type ComponentProps, use, useCallback, useId, useLayoutEffect, useMemo, useState } from 'react'

export interface CloseButtonSlot {
  readonly owner: string | undefined
  /** Answers what withdraws the claim. */
  claim(id: string): () => void
}

export const HeaderCloseSlotProvider = sharedContext<CloseButtonSlot | null>(
  'quendal.design-system.header-close-slot',
  null,
)
export const RowCloseSlotProvider = sharedContext<CloseButtonSlot | null>('quendal.design-system.row-close-slot', null)

export function useCloseButtonSlot(enabled: boolean): { slot: CloseButtonSlot | null; claimed: boolean } {
  const [claimants, setClaimants] = useState<readonly string[]>([])
  const claim = useCallback((id: string) => {
    setClaimants((before) => [...before, id])
    return () => setClaimants((before) => before.filter((claimant) => claimant !== id))
  }, [])
  const [owner] = claimants
  const slot = useMemo(() => (enabled ? { owner, claim } : null), [enabled, owner, claim])
  return { slot, claimed: enabled && owner !== undefined }
}

/** Claims the slot, when there is one, and answers whether the caller owns the button. */
export function useClaimsClose(slot: CloseButtonSlot | null): boolean {
  const id = useId()
  const claim = slot?.claim
  useLayoutEffect(() => claim?.(id), [claim, id])
  return slot?.owner === id
}

export const useRowClaimsClose = (): boolean => useClaimsClose(use(RowCloseSlotProvider))

export function DialogCloseButton({ className, ...props }: ComponentProps<typeof Primitive.Close>) {
  return (
    <Primitive.Close
      data-slot="dialog-close"
      aria-label="Close"
      className={cn(
        'focus-ring relative inline-flex size-[min(2.75rem,13.75vw)] shrink-0 cursor-default items-center justify-center rounded-lg text-muted-foreground outline-none transition-colors duration-100 hover:bg-fill hover:text-foreground focus-visible:outline-solid active:bg-fill-tertiary lg:size-8',
        className,
      )}
      {...props}
    >
      <XGlyph className="size-4" />
      <span className="sr-only">Close</span>
    </Primitive.Close>
  )
}

export function DialogCloseRow({ className, ...props }: ComponentProps<'div'>) {
  // It reaches half into the card's padding, and so takes less of its room. Sideways only the button does: with a wider
  // row WebKit lets the whole card scroll.
  const classes = cn('-my-[calc(var(--dialog-pad,0px)/2)] flex shrink-0 justify-end', className)
  return (
    <div data-slot="close-row" className={classes} {...props}>
      <DialogCloseButton className="-me-[calc(var(--dialog-pad,0px)/2)]" />
    </div>
  )
}
