/*
 * Draws what surrounds a kind's skeleton while its value is awaited: a framed block with icon,
 * heading and up to two lines, or an inline pill that has no skeleton. The phase decides the look:
 * `arriving` shows a spinner, while `reserved` has a dashed border and says that the value comes
 * later. The frame passes phase and tone on by context, so the parts of the skeleton needn't be
 * given them as props.
 */
import { kindWords } from '@quendal/content-ir/readable/titles'
import { cn } from '@quendal/design-system/cn'
import { ShimmerText } from '@quendal/design-system/loaders'
import { Spinner } from '@quendal/design-system/spinner'
import {
  ChartColumnGlyph,
  CodeXmlGlyph,
  FileTextGlyph,
  GalleryVerticalEndGlyph,
  GitBranchGlyph,
  type Glyph,
  ImageGlyph,
  KanbanGlyph,
  LayoutGridGlyph,
  ListChecksGlyph,
  MapGlyph,
  MessagesSquareGlyph,
  NetworkGlyph,
  PresentationGlyph,
  ShapesGlyph,
  TableGlyph,
  TextCursorInputGlyph,
  TimerResetGlyph,
  TrendingUpGlyph,
} from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import type { ReactNode } from 'react'
import { type KindLoadingPhase, type KindLoadingTone, LoadingLook } from './look'

export const KIND_LOADING_ICONS = {
  card: LayoutGridGlyph,
  list: ListChecksGlyph,
  table: TableGlyph,
  timeline: TimerResetGlyph,
  chart: ChartColumnGlyph,
  deck: PresentationGlyph,
  form: TextCursorInputGlyph,
  media: ImageGlyph,
  stats: TrendingUpGlyph,
  document: FileTextGlyph,
  diagram: NetworkGlyph,
  chat: MessagesSquareGlyph,
  gallery: GalleryVerticalEndGlyph,
  kanban: KanbanGlyph,
  tree: GitBranchGlyph,
  code: CodeXmlGlyph,
  map: MapGlyph,
  shapes: ShapesGlyph,
} satisfies Record<string, Glyph>

export interface KindLoadingProps {
  kind?: string | null
  /** `reserved`: the value comes later, and nothing is being loaded yet. */
  phase?: KindLoadingPhase
  /** `bare`: the skeleton alone. */
  chrome?: 'full' | 'bare'
  title?: string
  loadingMessage?: string
  description?: string
  loadingSubtext?: string
  /** A key of `KIND_LOADING_ICONS`; others are ignored. */
  icon?: string
  tone?: KindLoadingTone
  count?: number
}

export interface KindLoadingFrameProps extends KindLoadingProps {
  defaultIcon: Glyph
  children?: ReactNode
}

/**
 * The class only names the `orvek-pulse` keyframes, so a stylesheet has to define them. It is used
 * for reserved places alone.
 */
const BREATHING = 'motion-safe:animate-[orvek-pulse_3.2s_ease-in-out_infinite]'
const LATER = 'Coming up'

/**
 * An absent or empty kind is marked `unknown`, so the attribute always has a value to select by.
 */
const attributesOf = (kind: string | null | undefined, phase: KindLoadingPhase) => ({
  'data-kind-loading': kind || 'unknown',
  'data-kind-loading-phase': phase,
})
/**
 * `undefined` leaves `aria-busy` out while a place is reserved, as nothing is being loaded then.
 */
const statusOf = (phase: KindLoadingPhase) =>
  ({ role: 'status', 'aria-busy': phase === 'reserved' ? undefined : true }) as const

/**
 * Falls back to the raw kind when no readable words come out of it. The result may still be falsy,
 * so callers put a text of their own behind it.
 */
const labelOf = (kind: string | null | undefined) => kindWords(kind ?? '') || kind

/** The lines below the heading. */
function linesOf(props: KindLoadingProps): readonly (string | undefined)[] {
  // With a title, the message goes below it; without one, the message has become the heading, so
  // the description comes next. Given just the message `Reading` and the subtext `Soon`, the
  // second line is `Soon`, and the comparison drops the third so that it isn't said twice.
  const { phase, title, loadingMessage, description, loadingSubtext } = props
  if (phase === 'reserved') return [LATER]
  const second = (title ? loadingMessage || description : description || loadingSubtext) || undefined
  return [second, loadingSubtext === second ? undefined : loadingSubtext]
}

function Heading({ kind, phase, title, loadingMessage }: KindLoadingProps) {
  const text = title || loadingMessage
  const isReserved = phase === 'reserved'
  // The text is also the key, so React mounts a new span when the words change and the fade from
  // `starting:opacity-0` runs again.
  if (text) {
    return (
      <span
        key={text}
        className={cn(
          'min-w-0 truncate motion-safe:transition-opacity motion-safe:duration-600 motion-safe:starting:opacity-0',
          isReserved && 'text-muted-foreground',
        )}
      >
        {text}
      </span>
    )
  }
  if (isReserved) return <span className="min-w-0 truncate text-muted-foreground">{labelOf(kind) || LATER}</span>
  return <ShimmerText text={labelOf(kind) || 'Loading…'} className="min-w-0 truncate" />
}

/** Holds the place of a value that is still to come: what it will be, over a skeleton of its shape. */
export function KindLoadingFrame({ defaultIcon, children, ...props }: KindLoadingFrameProps) {
  // The defaults exist only in these variables; `props.phase` may still be undefined, which is why
  // the resolved phase is passed on explicitly below.
  const { kind, phase = 'arriving', chrome = 'full', icon, tone = 'violet' } = props
  const isReserved = phase === 'reserved'
  const skeleton = <LoadingLook value={{ phase, tone }}>{children}</LoadingLook>
  // The bare form has the data attributes but no status role, so it is not a live region. When
  // reserved, its whole skeleton breathes; in the full form just the icon does.
  if (chrome === 'bare') {
    return (
      <div {...attributesOf(kind, phase)} className={cn('w-full', isReserved && BREATHING)}>
        {skeleton}
      </div>
    )
  }

  // Looks at own keys only, so an icon name such as `toString` gives the default glyph and not
  // something inherited from `Object.prototype`.
  const Icon = ownValue(KIND_LOADING_ICONS, icon) ?? defaultIcon
  const [second, third] = linesOf({ ...props, phase })
  return (
    <div
      {...attributesOf(kind, phase)}
      {...statusOf(phase)}
      data-tone={tone}
      className={cn(
        'w-full space-y-3 rounded-lg border p-3',
        isReserved
          ? 'border-dashed bg-card/40'
          : 'bg-card bg-linear-to-br from-[hsl(var(--orvek-tone)/0.06)] to-transparent',
      )}
    >
      <div className="flex items-center gap-3">
        <span
          className={cn(
            'grid size-8 shrink-0 place-items-center rounded-md bg-[hsl(var(--orvek-tone)/0.1)] text-[hsl(var(--orvek-tone-ink))]',
            isReserved && BREATHING,
          )}
        >
          <Icon className="size-4" />
        </span>
        <div className="min-w-0 flex-1">
          <div className="flex items-center gap-2 text-headline">
            <Heading {...props} phase={phase} />
            {!isReserved && <Spinner size="xs" className="shrink-0 text-[hsl(var(--orvek-tone))]" />}
          </div>
          {second && <p className="truncate text-muted-foreground text-sm">{second}</p>}
          {third && <p className="truncate text-muted-foreground text-xs">{third}</p>}
        </div>
      </div>
      {skeleton}
    </div>
  )
}

/** For a value inside a line. */
export function KindLoadingPill({ kind, phase = 'arriving', title, loadingMessage }: KindLoadingProps) {
  const isReserved = phase === 'reserved'
  // A title or message wins over `Coming up`. While arriving without either, this is `false`, and
  // the shimmering label is drawn instead.
  const text = title || loadingMessage || (isReserved && LATER)
  return (
    <span
      {...attributesOf(kind, phase)}
      {...statusOf(phase)}
      data-tone="violet"
      className={cn(
        'inline-flex max-w-full items-center gap-1.5 rounded-md border px-2 py-0.5 text-sm',
        isReserved && 'border-dashed',
      )}
    >
      {isReserved ? (
        <span className={cn('size-1.5 shrink-0 rounded-full bg-[hsl(var(--orvek-tone))]', BREATHING)} />
      ) : (
        <Spinner size="xs" className="shrink-0 text-[hsl(var(--orvek-tone))]" />
      )}
      {text ? (
        <span className="truncate text-muted-foreground">{text}</span>
      ) : (
        <ShimmerText text={labelOf(kind) || 'Loading…'} className="truncate" />
      )}
    </span>
  )
}
