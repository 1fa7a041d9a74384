import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { runReported } from '@quendal/design-system/press'
import { useState } from 'react'
import { CitationFace, type CitationLook } from './citation-face'
import { CitationPopoverBody, type CitationPopoverBodyProps } from './citation-popover-body'

export interface CitationPopoverProps {
  look: CitationLook
  card: CitationPopoverBodyProps
}

/** A citation from its first press on: the face is the trigger, and the popover starts open. */
export function CitationPopover({ look, card }: CitationPopoverProps) {
  const [open, setOpen] = useState(true)
  const { onOpen } = card

  function openSource(): void {
    setOpen(false)
    if (onOpen) runReported(onOpen)
  }

  return (
    <Popover open={open} onOpenChange={setOpen}>
      <PopoverTrigger asChild>
        {/* It replaces the face that was pressed, and takes the keyboard first so that the popover can return it. */}
        <CitationFace {...look} autoFocus />
      </PopoverTrigger>
      <PopoverContent
        aria-label={look.label}
        sizing="content"
        align="start"
        padding="md"
        {...(look.face === 'marker' && { side: 'top', sideOffset: 6 })}
      >
        <CitationPopoverBody {...card} onOpen={onOpen && openSource} />
      </PopoverContent>
    </Popover>
  )
}
