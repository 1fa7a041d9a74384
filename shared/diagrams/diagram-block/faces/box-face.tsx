/*
 * Draws a diagram's box as a card with an icon, a label and further words. The shape decides the
 * padding, the size and whether the card is cut to a polygon, and the outline and tint follow from
 * that. The tint lies on a plane of its own beneath the words, so it can be clipped or rounded
 * separately. Handles and the resizer are laid over the card.
 */
import { cn } from '@quendal/design-system/cn'
import { ownValue } from '@quendal/kit/own-value'
import type { NodeShape } from '@quendal/rich-content/figures/diagram-spec'
import { NodeResizer } from '@xyflow/react'
import type { CSSProperties } from 'react'
import type { DiagramNodeData } from '../elements/elements'
import { BoxHandles, type FaceProps, FaceRoot, IconTile, labelOf, sidesOf, useSmallText, Words } from './face-parts'

/** These are cut out of a coloured plane, which has no border. */
const POLYGONS: Readonly<Partial<Record<NodeShape, string>>> = {
  diamond: 'polygon(50% 0, 100% 50%, 50% 100%, 0 50%)',
  hexagon: 'polygon(12% 0, 88% 0, 100% 50%, 88% 100%, 12% 100%, 0 50%)',
}

/** The room for words grows with the letters, or large ones would be broken in the middle of words. */
const SHAPES: Readonly<Record<NodeShape, { readonly className: string; readonly size?: CSSProperties }>> = {
  rounded: { className: 'rounded-xl px-3.5 py-3' },
  rectangle: { className: 'rounded-sm px-3.5 py-3' },
  pill: { className: 'rounded-full px-6 py-3' },
  circle: {
    className: 'justify-center rounded-full px-[14px] py-3',
    size: { width: 'calc(9.5rem + 28px)', height: 'calc(9.5rem + 28px)' },
  },
  diamond: {
    className: 'justify-center px-[48px] py-[40px]',
    size: { width: 'calc(8.375rem + 96px)', minHeight: 170 },
  },
  hexagon: {
    className: 'justify-center px-[40px] py-[24px]',
    size: { width: 'calc(10.625rem + 80px)', minHeight: 130 },
  },
}

/**
 * A missing or unknown shape becomes 'rounded', so the lookups in SHAPES that follow find an
 * entry.
 */
const shapeOf = ({ shape }: DiagramNodeData): NodeShape => (ownValue(SHAPES, shape) ? (shape as NodeShape) : 'rounded')

/**
 * With a width of its own the card fills the canvas's box, which carries that size, though a
 * diamond still keeps its minimum height of 170. Otherwise a circle, diamond or hexagon has a set
 * width: the pixels in its calc are the padding of both sides, such as 2 × 48 = 96 for the
 * diamond. Other shapes grow with their words up to 17.5rem.
 */
function sizeOf(data: DiagramNodeData, shape: NodeShape): CSSProperties {
  const { size } = SHAPES[shape]
  if (data.hasExplicitWidth) return { width: '100%', height: '100%', minWidth: 160, minHeight: size?.minHeight }
  return size ?? { minWidth: data.diagramType === 'orgchart' ? 200 : 168, maxWidth: '17.5rem' }
}

/**
 * A border would follow the rectangle and not the polygon, so polygons get none. Their drop shadow
 * is a filter, which traces what is painted, and Plane shows their selection by a stronger tint.
 */
function lookOf(data: DiagramNodeData, shape: NodeShape, selected: boolean | undefined): string {
  if (POLYGONS[shape]) return 'drop-shadow-md'
  return cn(
    'border bg-card shadow-sm transition-shadow',
    data.borderStyle === 'dashed' && 'border-dashed',
    data.borderStyle === 'dotted' && 'border-dotted',
    selected ? 'border-primary shadow-lg ring-2 ring-primary' : 'border-primary/40 hover:shadow-md',
  )
}

/** A card in one of six shapes. */
export function BoxFace(props: FaceProps) {
  const { id, data, selected } = props
  const isPerson = data.diagramType === 'orgchart'
  const shape = shapeOf(data)
  const polygon = POLYGONS[shape]
  // Words at the left edge would run into the slanted or round sides of these shapes, so they are
  // centred whatever `textAlign` says.
  const isCentred = isPerson || data.textAlign === 'center' || shape === 'circle' || polygon !== undefined
  const isFlat = shape === 'pill' || shape === 'circle'
  const label = labelOf(props)
  const small = useSmallText()
  // The plane is positioned absolutely and comes first; the words are `relative` and come later,
  // so they are painted over it. The resizer needs both selection and editing. A circle keeps its
  // ratio and stops at 120 each way, other shapes at 140 by 56.
  return (
    <FaceRoot
      id={id}
      data={data}
      face="box"
      className={cn('flex flex-col', SHAPES[shape].className, lookOf(data, shape, selected))}
      style={sizeOf(data, shape)}
      clipPath={polygon}
    >
      <Plane polygon={polygon} isFlat={isFlat} selected={selected} />
      <NodeResizer
        isVisible={Boolean(selected && data.editing)}
        minWidth={shape === 'circle' ? 120 : 140}
        minHeight={shape === 'circle' ? 120 : 56}
        keepAspectRatio={shape === 'circle'}
      />
      <div className={cn('relative flex min-w-0 gap-2.5', isCentred && 'flex-col items-center text-center')}>
        <IconTile name={data.icon} />
        <div className="min-w-0 max-w-full">
          <p
            dir="auto"
            title={label}
            className={cn(
              'line-clamp-6 font-semibold text-foreground leading-snug [overflow-wrap:anywhere]',
              isPerson ? 'text-base' : 'text-sm',
            )}
          >
            {label}
          </p>
          <Words words={data.description} className="text-xs" />
          <Words words={data.details} className={cn('italic', small)} />
        </div>
      </div>
      <BoxHandles editing={data.editing} {...sidesOf(props, isPerson)} />
    </FaceRoot>
  )
}

interface PlaneProps {
  readonly polygon: string | undefined
  readonly isFlat: boolean
  readonly selected: boolean | undefined
}

/** The tint behind the words. */
function Plane({ polygon, isFlat, selected }: PlaneProps) {
  if (polygon) {
    // The tint is translucent, and CSS allows a plain colour only in the last background layer. A
    // gradient between two equal colours puts it over the opaque card colour, so that lines behind
    // the box don't show through.
    const tint = `hsl(var(--primary) / ${selected ? 0.35 : 0.18})`
    return (
      <span
        aria-hidden
        className="absolute inset-0"
        style={{ clipPath: polygon, background: `linear-gradient(${tint}, ${tint}), hsl(var(--card))` }}
      />
    )
  }
  // Pills and circles get an even tint, since the bar along the left side would be cut off by
  // their rounding.
  if (isFlat) return <span aria-hidden className="absolute inset-0 rounded-[inherit] bg-primary/10" />
  // `overflow-hidden` with the inherited radius trims the bar and the gradient to the card's
  // corners.
  return (
    <span aria-hidden className="absolute inset-0 overflow-hidden rounded-[inherit]">
      <span className="absolute inset-0 bg-linear-to-br from-primary/10 to-transparent" />
      <span className="absolute inset-y-0 left-0 w-1 bg-primary" />
    </span>
  )
}
