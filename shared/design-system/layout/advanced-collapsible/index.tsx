/*
 * Keeps one body and moves it between a card and a full-screen dialog. Both offer an empty div as
 * a slot, held in state as card and screen, and KeptPortal draws the children into whichever is
 * due. The tools row is drawn in both places and works on the same body, which copying reads
 * through a ref. On the way to full screen the card's height is measured first, then the state
 * flips, and the body moves once the dialog's slot exists.
 */
import { ActionFeedbackButton } from '@quendal/design-system/action-feedback-button'
import { isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Collapsible, CollapsibleContent, CollapsibleTrigger } from '@quendal/design-system/collapsible'
import { Dialog, DialogContent, DialogDescription, DialogHeader, DialogTitle } from '@quendal/design-system/dialog'
import { IconButton } from '@quendal/design-system/icon-button'
import { KeptPortal } from '@quendal/design-system/kept-portal'
import { layerAround } from '@quendal/design-system/layers/layer-around'
import {
  ChevronDownGlyph,
  CopyGlyph,
  Maximize2Glyph,
  Minimize2Glyph,
  RotateCcwGlyph,
  SaveGlyph,
} from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { type ReactNode, useRef, useState } from 'react'

export interface AdvancedCollapsibleProps {
  icon?: ReactNode
  title: ReactNode
  initialOpen?: boolean
  onStateChange?(open: boolean): void
  onSave?(): unknown
  onReset?(): unknown
  /** The body's text was copied. */
  onCopy?(): void
  saveTooltip?: string
  resetTooltip?: string
  copyTooltip?: string
  fullscreenTooltip?: string
  fullscreenExitTooltip?: string
  /**
   * Without it the dialog is named by title, or by Content if title is not plain text.
   */
  fullScreenTitle?: string
  fullScreenDescription?: string
  className?: string
  children?: ReactNode
}

/** A card whose body opens and closes, and can be saved, reset, copied and shown full screen. */
export function AdvancedCollapsible({
  icon,
  title,
  initialOpen = true,
  onStateChange,
  onSave,
  onReset,
  onCopy,
  saveTooltip = 'Save',
  resetTooltip = 'Reset',
  copyTooltip = 'Copy to clipboard',
  fullscreenTooltip = 'Expand to full screen',
  fullscreenExitTooltip = 'Exit full screen',
  fullScreenTitle,
  fullScreenDescription,
  className,
  children,
}: AdvancedCollapsibleProps) {
  const [open, setOpen] = useState(initialOpen)
  const [fullScreen, setFullScreen] = useState(false)
  // State and not a ref: the slot's arrival has to cause a render, or the portal would not learn
  // of it. Radix unmounts the content of a closed section, so this is null then.
  const [card, setCard] = useState<HTMLElement | null>(null)
  const [screen, setScreen] = useState<HTMLElement | null>(null)
  const [height, setHeight] = useState<number>()
  // Right after the press the dialog's slot is not there yet, and the body stays in the card until
  // it is. On the way back fullScreen alone sends it home, even if the slot still stands.
  const isElsewhere = fullScreen && screen !== null
  const body = useRef<HTMLDivElement>(null)

  // Reads the text from wherever the body now stands. Two paragraphs, One and Two, come out on
  // separate lines. Text that is empty after trimEnd is not copied, and onCopy waits for
  // copyWithNotice to give a truthy result.
  async function copyBody(): Promise<void> {
    // biome-ignore lint/performance/useDomNodeTextContent: only the text as it is seen has its line breaks.
    const text = (body.current?.innerText || body.current?.textContent)?.trimEnd()
    if (text && (await copyWithNotice(text, 'Copied to clipboard'))) onCopy?.()
  }
  const tools = (
    <div className="flex justify-end gap-2">
      {onSave && (
        <ActionFeedbackButton
          icon={<SaveGlyph />}
          glyphTone="info"
          tooltip={saveTooltip}
          successTooltip="Saved!"
          onClick={onSave}
        />
      )}
      {onReset && (
        <ActionFeedbackButton
          icon={<RotateCcwGlyph />}
          glyphTone="warning"
          tooltip={resetTooltip}
          successTooltip="Reset!"
          onClick={onReset}
        />
      )}
      <IconButton icon={CopyGlyph} tooltip={copyTooltip} onClick={copyBody} />
      <IconButton
        icon={fullScreen ? Minimize2Glyph : Maximize2Glyph}
        glyphTone="primary"
        tooltip={fullScreen ? fullscreenExitTooltip : fullscreenTooltip}
        onClick={() => {
          // Measured while the body is still in the card, since afterwards the slot is empty.
          // Leaving full screen keeps the old number, which isElsewhere then takes out of use.
          if (!fullScreen) setHeight(card?.offsetHeight)
          setFullScreen(!fullScreen)
        }}
      />
    </div>
  )
  // The portal stands beside the card and the dialog, not in either, so that unmounting one of
  // them does not unmount the children and their state.
  return (
    <>
      <Collapsible
        open={open}
        onOpenChange={(next) => {
          setOpen(next)
          onStateChange?.(next)
        }}
        className={cn('w-full rounded-lg border bg-card shadow-xs', className)}
      >
        <CollapsibleTrigger className="group focus-ring flex w-full items-center gap-2 rounded-lg px-4 py-3 text-start hover:bg-fill-secondary">
          {icon}
          <span className="wrap-anywhere min-w-0 flex-1 font-medium">{title}</span>
          <ChevronDownGlyph className="size-4 shrink-0 text-muted-foreground transition-transform duration-(--orvek-motion-duration-base) group-data-[state=open]:rotate-180 motion-reduce:transition-none" />
        </CollapsibleTrigger>
        <CollapsibleContent>
          <div className="mx-8 h-px bg-border" />
          {/* The page keeps its height while the content is elsewhere. */}
          <div ref={setCard} style={{ minHeight: isElsewhere ? height : undefined }} className="p-4" />
          <div className="px-4 pb-4">{tools}</div>
        </CollapsibleContent>
      </Collapsible>
      <Dialog open={fullScreen} onOpenChange={setFullScreen}>
        <DialogContent
          size="full"
          height="tall"
          onInteractOutside={(event) => {
            // What the body opens, such as a menu, lies over this dialog and is no part of it.
            if (event.target instanceof Element && layerAround(event.target) !== document.body) event.preventDefault()
          }}
        >
          <DialogHeader>
            <DialogTitle>{fullScreenTitle ?? (isText(title) ? title : 'Content')}</DialogTitle>
            {fullScreenDescription && <DialogDescription>{fullScreenDescription}</DialogDescription>}
          </DialogHeader>
          {tools}
          <div ref={setScreen} className="min-h-0 flex-1 overflow-auto p-4" />
        </DialogContent>
      </Dialog>
      {/* There is one body. A second one, or one that is drawn anew, would lose what was typed in it. */}
      <KeptPortal container={isElsewhere ? screen : card}>
        <div ref={body}>{children}</div>
      </KeptPortal>
    </>
  )
}
