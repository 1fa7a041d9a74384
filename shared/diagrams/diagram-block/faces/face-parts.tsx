/*
 * Holds what the faces of boxes have in common: their props, the coloured root, the ends for
 * lines, and small pieces of text and icon. A face wraps its content in FaceRoot, which adds the
 * status mark on top, and puts BoxHandles inside it with the sides that sidesOf picks. Text goes
 * through wordsIn, so a face can test for an empty string to leave a part out.
 */
import { accentStyle } from '@quendal/design-system/accents'
import { cn } from '@quendal/design-system/cn'
import { IconResolver, NO_ICON } from '@quendal/icons/by-name'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { Handle, Position } from '@xyflow/react'
import type { CSSProperties, ReactNode } from 'react'
import type { DiagramFlowNode, DiagramNodeData } from '../elements/elements'
import { NodeStatusMark } from './status-mark'
import { wordsIn } from './words'

export interface FaceProps {
  readonly id: string
  readonly data: DiagramNodeData
  readonly selected?: boolean
  readonly sourcePosition?: Position
  readonly targetPosition?: Position
  /**
   * A face wrapped in drawnAnywhere isn't drawn anew when only these two change, so it must not
   * draw anything from them. SectionFace needs them, and is registered without that wrapper.
   */
  readonly positionAbsoluteX: number
  readonly positionAbsoluteY: number
  readonly width?: number
}

interface FaceRootProps {
  readonly id: string
  readonly data: DiagramNodeData
  readonly face: string
  readonly className?: string
  readonly style?: CSSProperties
  /**
   * It is handed on to the status mark alone. The root itself isn't cut, so a face with cut
   * corners has to clip its own shape too.
   */
  readonly clipPath?: string
  readonly children: ReactNode
}

/** The outermost element of a face: everything in it has the colours of the box's tone. */
export function FaceRoot({ id, data, face, className, style, clipPath, children }: FaceRootProps) {
  // A box without a tone is slate. The accent's style comes first below, so a face's own `style`
  // wins where both set a property. The root is `relative` because the status mark is laid out
  // against it.
  const { style: accent, ...marks } = accentStyle({ id: data.tone ?? 'slate' })
  return (
    <div className={cn('relative', className)} style={{ ...accent, ...style }} data-diagram-face={face} {...marks}>
      {children}
      <NodeStatusMark id={id} clipPath={clipPath} />
    </div>
  )
}

interface BoxHandlesProps {
  readonly editing: boolean | undefined
  readonly source: Position
  readonly target: Position
  readonly ids?: { readonly source: string; readonly target: string }
}

/**
 * A line that names a handle is joined to it by these ids. A face whose lines use other names
 * passes its own, as SectionFace does with GROUP_HANDLES.
 */
const BOX_HANDLES = { source: 'output', target: 'input' }

/** Where lines leave and reach a box. Only who can draw lines sees them. */
export function BoxHandles({ editing, source, target, ids = BOX_HANDLES }: BoxHandlesProps) {
  // The handles stay in place when nobody may edit, invisible and deaf to the pointer, because
  // React Flow measures them to find where lines end. The exclamation marks make these classes win
  // over the library's own styles.
  const className = editing
    ? 'size-2.5! border-2! border-background! bg-primary!'
    : 'pointer-events-none! size-1! min-h-0! min-w-0! border-0! opacity-0!'
  return (
    <>
      <Handle type="target" id={ids.target} position={target} className={className} />
      <Handle type="source" id={ids.source} position={source} className={className} />
    </>
  )
}

/**
 * Each side falls back by itself: with just a sourcePosition of Top, a line leaves at the top and
 * still arrives at the left.
 */
export const sidesOf = ({ sourcePosition, targetPosition }: FaceProps, isVertical = false) => ({
  source: sourcePosition ?? (isVertical ? Position.Bottom : Position.Right),
  target: targetPosition ?? (isVertical ? Position.Top : Position.Left),
})

/** The box's icon in a tinted tile; nothing for a box that wants none. */
export function IconTile({ name }: { readonly name: string | undefined }) {
  if (!name || name === 'none') return null
  return (
    <span aria-hidden className="grid size-7 shrink-0 place-items-center rounded-md bg-primary/15 text-primary-ink">
      <IconResolver fallbackIcon={NO_ICON} iconName={name} className="size-4" />
    </span>
  )
}

interface LineOfWordsProps {
  readonly words: unknown
  readonly className?: string
}

export function Words({ words, className }: LineOfWordsProps) {
  // Without words there is no paragraph at all, so its spacing doesn't remain either.
  const text = wordsIn(words)
  return text ? (
    <p dir="auto" className={cn('whitespace-pre-line text-muted-foreground [overflow-wrap:anywhere]', className)}>
      {text}
    </p>
  ) : null
}

/** Of small notes beside a name. */
export const useSmallText = (): string => (useUnifiedBlocks() ? 'text-footnote' : 'text-[0.6875rem]')

/** The name that a box shows where there is room for nothing else. */
export const labelOf = ({ data }: Pick<DiagramFlowNode, 'data'>): string => wordsIn(data.label)
