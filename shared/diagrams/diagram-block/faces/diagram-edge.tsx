/*
 * Draws one line of a diagram: its path, its heads, a wide invisible path for the pointer, and its
 * label. The route comes from useRoutedLine, and the relationship can override the chosen shape,
 * dashes and heads. In unified blocks a line may leave its end head to another line that arrives
 * at the same place. A style set on the line from outside wins over its own stroke, dashes and
 * opacity.
 */
import { accentStyle } from '@quendal/design-system/accents'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { EdgeLabelRenderer, type EdgeProps } from '@xyflow/react'
import { type CSSProperties, useContext, useId } from 'react'
import { EdgeLabel } from '../../graph-canvas/lines/edge-label'
import { ArrowheadsContext } from '../../graph-canvas/lines/line-arrival'
import { type DiagramFlowEdge, isCouple, strokeWidthOf } from '../elements/elements'
import { useRoutedLine } from './use-routed-line'

const HIT_WIDTH = 18

/**
 * The relationship goes before the chosen style, so a divorced couple's line has '6 4' even if it
 * is set to dotted. Solid lines give undefined, which leaves the stroke unbroken.
 */
function dashOf(relationship: unknown, lineStyle: string | undefined): string | undefined {
  if (relationship === 'divorced') return '6 4'
  if (relationship === 'consanguineous') return '2 3'
  if (lineStyle === 'dotted') return '2 5'
  return lineStyle === 'dashed' ? '7 5' : undefined
}

/**
 * The name is used in a `url(#…)`, so other characters are replaced. Ids such as 'a b' and 'a_b'
 * then look the same, and `place`, from React's useId, keeps their heads apart.
 */
const markerName = (id: string, place: string) =>
  `diagram-arrow-${id.replace(/[^\w-]/g, '_')}-${place.replace(/[^\w-]/g, '')}`

/** A line of a diagram, in the colours of its tone. */
export function DiagramEdge(props: EdgeProps<DiagramFlowEdge>) {
  const { id, source, target, data = {}, selected = false, style, label } = props
  const { relationship, marker = 'end', tone = 'slate', edgeType, lineStyle, strokeWidth, showLabel = true } = data
  const isUnified = useUnifiedBlocks()
  const isDouble = isCouple(relationship)
  const line = useRoutedLine({
    source,
    target,
    ends: props,
    shape: isDouble ? 'straight' : edgeType,
    relationship,
    isRouted: isUnified,
  })
  // The comparison with false below is deliberate in effect: where no set of headed lines is
  // provided, the result is undefined and the line keeps its own head.
  const headed = useContext(ArrowheadsContext)
  const heads = isDouble || data.hideArrows ? 'none' : marker
  // A line that reaches the box at a place of its own has a head of its own there.
  const sharesHead = isUnified && heads === 'end' && !line.isAside && headed?.has(id) === false
  // Only a line with a single head at its end can share it. One marked 'both' draws its two heads
  // itself.
  const hasEnd = (heads === 'end' && !sharesHead) || heads === 'both'
  const hasStart = heads === 'start' || heads === 'both'

  // A couple's double line is a stroke of width + 4 with a background-coloured one over it. At
  // width 2 that is 6 with 1.5 inside, leaving two rails of 2.25; selected, 7 with 2.5 inside
  // leaves the same rails and a wider gap.
  const width = strokeWidthOf(strokeWidth) + (selected ? 1 : 0)
  const stroke = style?.stroke ?? 'hsl(var(--primary))'
  const opacity = style?.opacity ?? (selected ? 1 : 0.9)
  const drawn: CSSProperties = {
    fill: 'none',
    stroke,
    strokeLinecap: 'round',
    strokeDasharray: style?.strokeDasharray ?? dashOf(relationship, lineStyle),
    opacity,
  }
  // Two drawings in one page must not share a head: a hidden one would take it along.
  const head = markerName(id, useId())
  const headAddress = `url(#${head})`
  const { style: accent, ...marks } = accentStyle({ id: tone })
  return (
    <g
      style={accent}
      {...marks}
      data-diagram-line={typeof relationship === 'string' && relationship ? relationship : 'line'}
      data-graph-op-mark={editMarkOf(style)}
    >
      {/* Also while no end has a head: WebKit never finds one that comes later than the line. */}
      <defs>
        <marker
          id={head}
          viewBox="0 0 10 10"
          refX={8.5}
          refY={5}
          markerWidth={6}
          markerHeight={6}
          orient="auto-start-reverse"
        >
          <path d="M0 0 L10 5 L0 10 Z" style={{ fill: stroke }} />
        </marker>
      </defs>
      <path
        className="react-flow__edge-path"
        d={line.path}
        style={{ ...drawn, strokeWidth: isDouble ? width + 4 : width }}
        markerStart={hasStart ? headAddress : undefined}
        markerEnd={hasEnd ? headAddress : undefined}
      />
      {isDouble && (
        <path
          d={line.path}
          style={{ fill: 'none', stroke: 'hsl(var(--background))', strokeWidth: Math.max(1.5, width - 0.5) }}
        />
      )}
      <path
        className="react-flow__edge-interaction"
        d={line.path}
        fill="none"
        strokeOpacity={0}
        strokeWidth={HIT_WIDTH}
      />
      {showLabel &&
        (isUnified ? (
          <EdgeLabel id={id} path={line.path} x={line.x} y={line.y} label={label} open={selected} />
        ) : (
          <PlainLabel x={line.x} y={line.y} label={label} />
        ))}
    </g>
  )
}

/** An edit that hasn't landed yet dashes the line. */
function editMarkOf(style: CSSProperties | undefined): string | undefined {
  // Goes by the style passed in, not by the line's own dashes, so a dashed line without such a
  // style has no mark. Dashes with an opacity below 1 mean a pending removal; without an opacity,
  // 1 is assumed and the edit is 'pending'.
  if (!style?.strokeDasharray) return undefined
  return Number(style.opacity ?? 1) < 1 ? 'pending_remove' : 'pending'
}

function PlainLabel({ x, y, label }: { readonly x: number; readonly y: number; readonly label: unknown }) {
  // Labels that aren't text, or are only blanks, draw nothing.
  const text = typeof label === 'string' ? label.trim() : ''
  if (!text) return null
  // The label renderer's layer ignores the pointer, so the label turns it on again for its title,
  // and `nodrag nopan` keeps the canvas from moving with it. The first translate centres the label
  // on the point that the second one moves it to.
  return (
    <EdgeLabelRenderer>
      <span
        dir="auto"
        title={text}
        className="nodrag nopan pointer-events-auto absolute max-w-45 truncate rounded-md border bg-card px-2 py-0.5 text-xs shadow-sm"
        style={{ transform: `translate(-50%, -50%) translate(${x}px, ${y}px)` }}
      >
        {text}
      </span>
    </EdgeLabelRenderer>
  )
}
