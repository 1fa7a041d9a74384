/*
 * Draws a closed frame as one card that fills its node: a tinted heading with the title, then
 * purpose and summary, or the title alone when the canvas is zoomed far out. What the host knows
 * comes in through hooks in the options, each with a fallback, so the face also works with nothing
 * but data. A press anywhere on the card asks for the frame to be opened, as does the button in
 * its heading. The tooltip repeats the texts, since the card cuts them off. The two handles give
 * existing lines an end here but let nobody draw new ones.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { Tooltip, TooltipContent, TooltipTrigger } from '@quendal/design-system/tooltip'
import { GROUP_HANDLES } from '@quendal/diagrams/layouts/node-facts'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { Handle, Position } from '@xyflow/react'
import { behaviourIn, type InfoData, type InfoFaceOptions, type InfoFaceProps, textIn } from './face-options'
import { frameTitleOf } from './frame-face'
import { ReadableScales } from './readable-scales'
import { closedFrameFill, frameTint } from './tints'

/**
 * The face calls both hooks on every drawing. Keep the same functions for a mounted frame:
 * swapping one for another that uses different React hooks would break React's order of hooks.
 */
interface ClosedFrameOptions {
  /** A hook: the canvas is zoomed out so far that only titles can be read. */
  readonly useZoomedOut?: () => boolean
  /** A hook: opens and closes that frame. */
  readonly useSetClosed?: (id: string) => ((closed: boolean) => void) | undefined
  /**
   * Gets the frame's data alone. With undefined or an empty text, the line is left out of both the
   * card and the tooltip.
   */
  summary?(data: InfoData): string | undefined
}

interface ClosedFrameFaceProps extends InfoFaceProps {
  readonly options?: InfoFaceOptions
  readonly closed?: ClosedFrameOptions
}

const NO_OPTIONS = {}
/**
 * Without an opener the card has no expand button, and pressing it does nothing.
 */
const noOpener = () => undefined
const never = () => false

/** A frame whose contents are put away. */
export function ClosedFrameFace({
  id,
  data,
  selected,
  options = NO_OPTIONS,
  closed = NO_OPTIONS,
}: ClosedFrameFaceProps) {
  // Without the hook, the data decides, and there only a literal `true` makes the frame read-only.
  // That merely takes away the grab cursor here: a read-only frame can still be opened.
  const { useBehaviour = behaviourIn }: InfoFaceOptions = options
  const { useZoomedOut = never, useSetClosed = noOpener, summary }: ClosedFrameOptions = closed
  const { readOnly } = useBehaviour(id, data)
  const isZoomedOut = useZoomedOut()
  const setClosed = useSetClosed(id)
  const title = frameTitleOf(data) || 'Frame'
  // Anything but a string becomes an empty text, so a description of 42 is left out instead of
  // drawn.
  const purpose = textIn(data.description)
  const contents = summary?.(data)
  return (
    <div
      className="relative size-full rounded-lg"
      style={{ background: 'var(--graph-canvas-bg, hsl(var(--background)))' }}
      data-info-frame-base
    >
      <Tooltip>
        <TooltipTrigger asChild>
          {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Its button does the same for the keyboard. */}
          <div
            className={cn(
              'flex size-full flex-col overflow-hidden rounded-lg border-2',
              !readOnly && 'cursor-grab active:cursor-grabbing',
              selected && 'ring-2 ring-primary/60',
            )}
            style={{ borderColor: frameTint(data.color).borderColor }}
            data-info-face="frame-closed"
            data-zoomed-out={flag(isZoomedOut)}
            onClick={() => setClosed?.(false)}
          >
            {isZoomedOut ? (
              <ZoomedOutTitle title={title} fill={closedFrameFill(data.color)} />
            ) : (
              <>
                <div
                  className="flex items-center gap-1.5 px-2 py-1.5"
                  style={{ backgroundColor: closedFrameFill(data.color) }}
                >
                  {setClosed && <ExpandButton onExpand={() => setClosed(false)} />}
                  <span
                    dir="auto"
                    className="line-clamp-2 font-semibold text-[0.9375rem] text-foreground leading-[1.2]"
                    data-info-frame-closed-title
                  >
                    {title}
                  </span>
                </div>
                <div className="flex min-h-0 flex-1 flex-col justify-between gap-1 px-2 py-1.5 text-[0.6875rem] text-muted-foreground leading-[0.9375rem]">
                  {purpose && (
                    <span dir="auto" className="line-clamp-2 max-h-7.5" data-info-frame-closed-purpose>
                      {purpose}
                    </span>
                  )}
                  {contents && (
                    <span dir="auto" className="mt-auto truncate" data-info-frame-closed-summary>
                      {contents}
                    </span>
                  )}
                </div>
              </>
            )}
          </div>
        </TooltipTrigger>
        <TooltipContent side="top" className="max-w-80">
          <span className="font-medium">{title}</span>
          {purpose && <span className="block">{purpose}</span>}
          {contents && <span className="block text-muted-foreground">{contents}</span>}
        </TooltipContent>
      </Tooltip>
      <Handle type="target" position={Position.Left} id={GROUP_HANDLES.target} isConnectable={false} />
      <Handle type="source" position={Position.Right} id={GROUP_HANDLES.source} isConnectable={false} />
    </div>
  )
}

/**
 * The font grows with the scale variable up to a limit: 15px where it is unset, 22.5px at 1.5, and
 * 28.5px from 1.9 on. Without the limit, a long title would soon outgrow its three lines.
 */
const ZoomedOutTitle = ({ title, fill }: { readonly title: string; readonly fill: string }) => (
  <ReadableScales>
    <div className="grid size-full place-items-center p-2 text-center" style={{ backgroundColor: fill }}>
      <span
        dir="auto"
        className="line-clamp-3 font-semibold leading-[1.15]"
        style={{ fontSize: 'calc(15px * min(var(--graph-frame-closed-scale, 1), 1.9))' }}
        data-info-frame-closed-title
      >
        {title}
      </span>
    </div>
  </ReadableScales>
)

/**
 * The keyboard's way to open the frame, since the card itself takes no focus. `nodrag` and `nopan`
 * keep React Flow from taking a press on the button as the start of a drag. `aria-expanded` can be
 * fixed because this face is for closed frames.
 */
const ExpandButton = ({ onExpand }: { readonly onExpand: () => void }) => (
  <Tooltip>
    <TooltipTrigger asChild>
      <Button
        variant="quiet"
        size="xs"
        className="nodrag nopan"
        icon={<ChevronRightGlyph size={14} />}
        aria-label="Show what this frame holds"
        aria-expanded={false}
        onClick={(event) => {
          // The click would otherwise go on to the card, whose own handler would ask for the
          // opening a second time.
          event.stopPropagation()
          onExpand()
        }}
      />
    </TooltipTrigger>
    <TooltipContent side="top">Expand</TooltipContent>
  </Tooltip>
)
