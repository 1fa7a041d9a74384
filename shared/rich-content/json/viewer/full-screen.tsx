import { Dialog, DialogCloseButton, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { besideNotices, useTabRing } from '@quendal/design-system/focus/tab-ring'
import { layerAround } from '@quendal/design-system/layers/layer-around'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { type KeyboardEvent as ReactKeyboardEvent, useEffect, useState } from 'react'

interface JsonFullScreenProps {
  title: string
  /** Gets the element into which the viewer moves, before the dialog hides all others from screen readers. */
  slotRef(slot: HTMLElement | null): void
  onClose(): void
}

export function JsonFullScreen({ title, slotRef, onClose }: JsonFullScreenProps) {
  return (
    <Dialog modal open onOpenChange={(open) => !open && onClose()}>
      <DialogContent
        size="full"
        height="tall"
        padding="none"
        showCloseButton={false}
        onInteractOutside={(event) => {
          // What the viewer opens, such as its menu, lies over this dialog and is no part of it.
          if (event.target instanceof Element && layerAround(event.target) !== document.body) event.preventDefault()
        }}
      >
        <DialogTitle className="sr-only">{title}</DialogTitle>
        {/* At the end of the viewer's header, which leaves room for it. */}
        <DialogCloseButton className="absolute end-1 top-0 z-1 size-7 lg:size-7" />
        <Slot slotRef={slotRef} />
      </DialogContent>
    </Dialog>
  )
}

function Slot({ slotRef }: Pick<JsonFullScreenProps, 'slotRef'>) {
  const [slot, setSlot] = useState<HTMLElement | null>(null)

  // To React the viewer isn't inside the dialog, which so hears nothing of a Tab at the viewer's end.
  const leaveByTab = useTabRing(null, (element) => ({
    before: undefined,
    after: besideNotices(element.closest<HTMLElement>('[role=dialog]') ?? element).after,
  }))
  useEffect(() => {
    const leave = (event: KeyboardEvent) => leaveByTab(event as unknown as ReactKeyboardEvent<HTMLElement>)
    slot?.addEventListener('keydown', leave)
    return () => slot?.removeEventListener('keydown', leave)
  })
  return <div ref={useMergedRefs(setSlot, slotRef)} className="flex min-h-0 flex-1 flex-col" />
}
