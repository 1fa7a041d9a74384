/*
 * Draws a group as a frame that fills its node, with a title, a resizer and handles. There are two
 * looks, chosen by useUnifiedBlocks: the unified one takes its tint from inline styles and hands
 * its title to FrameTitle, while the classic one uses classes and keeps the title in its own
 * corner. Both share the handles, whose ids are those of groups.
 */
import { cn } from '@quendal/design-system/cn'
import { BoxesGlyph } from '@quendal/icons/glyphs'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { NodeResizer } from '@xyflow/react'
import { frameTint } from '../../graph-canvas/information/tints'
import { FrameTitle } from '../../graph-canvas/information/title-layer'
import { GROUP_HANDLES } from '../../layouts/node-facts'
import { BoxHandles, type FaceProps, FaceRoot, labelOf, sidesOf } from './face-parts'

const TITLE = 'flex items-center gap-1.5 rounded-md border bg-card px-2 py-0.5 font-medium text-footnote shadow-sm'

/** A frame around the boxes of a group. */
export function SectionFace(props: FaceProps) {
  // Place and width are for FrameTitle, which gets them as numbers. A node without a width yet
  // counts as 0 wide.
  const { id, data, selected, positionAbsoluteX: x, positionAbsoluteY: y, width = 0 } = props
  const isUnified = useUnifiedBlocks()
  // The colour's value isn't used here, just whether one was chosen. The tint itself is drawn from
  // --primary.
  const hasColor = Boolean(data.color) && data.color !== 'auto'
  // Dashes are the classic default, so a group without a style has them too. The unified look has
  // none, but 'dotted' holds in both.
  const isDashed = !isUnified && data.groupStyle !== 'solid' && data.groupStyle !== 'dotted'
  const tint = hasColor
    ? { borderColor: 'hsl(var(--primary) / 0.6)', backgroundColor: 'hsl(var(--primary) / 0.1)' }
    : frameTint(undefined)
  // In the style below, the border of a selected frame has to follow the tint, or the tint's
  // borderColor would win. In the classic look `tint` isn't spread at all.
  return (
    <FaceRoot
      id={id}
      data={data}
      face="section"
      className={cn(
        'size-full rounded-xl border-2',
        data.groupStyle === 'dotted' && 'border-dotted',
        isDashed && 'border-dashed',
        !isUnified && 'bg-primary/5',
        selected && !isUnified && 'ring-2 ring-primary',
      )}
      style={{
        ...(isUnified && tint),
        ...(selected && { borderColor: 'hsl(var(--primary))' }),
      }}
    >
      <NodeResizer isVisible={Boolean(selected && data.editing)} minWidth={260} minHeight={180} />
      {isUnified ? (
        <FrameTitle classic={false} id={id} x={x} y={y} width={width}>
          <span dir="auto" className={TITLE} data-section-title="">
            <span className="line-clamp-2 [overflow-wrap:anywhere]">{labelOf(props) || 'Frame'}</span>
          </span>
        </FrameTitle>
      ) : (
        <span dir="auto" className={cn('absolute top-2 left-3 max-w-[calc(100%-1.5rem)]', TITLE)}>
          <BoxesGlyph size={14} className="shrink-0" />
          <span className="truncate">{labelOf(props) || 'Section'}</span>
        </span>
      )}
      <BoxHandles editing={data.editing} {...sidesOf(props)} ids={GROUP_HANDLES} />
    </FaceRoot>
  )
}
