import { ControlBadge } from '@quendal/design-system/badge'
import { cn } from '@quendal/design-system/cn'
import { IconButton } from '@quendal/design-system/icon-button'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import {
  BookOpenGlyph,
  CheckGlyph,
  ClockGlyph,
  ExternalLinkGlyph,
  FileTextGlyph,
  GlobeGlyph,
  type Glyph,
  HeartGlyph,
  PlayGlyph,
  StarGlyph,
  UsersGlyph,
  VideoGlyph,
  ZapGlyph,
} from '@quendal/icons/glyphs'
import { ownValue } from '@quendal/kit/own-value'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import type { ResourceItem } from './resources-data'

const TYPE_LOOKS: Readonly<Record<string, readonly [glyph: Glyph, ink: string]>> = {
  documentation: [BookOpenGlyph, 'text-[hsl(var(--orvek-chip-blue))]'],
  tool: [ZapGlyph, 'text-[hsl(var(--orvek-chip-violet))]'],
  video: [VideoGlyph, 'text-[hsl(var(--orvek-chip-rose))]'],
  article: [FileTextGlyph, 'text-[hsl(var(--orvek-chip-emerald))]'],
  course: [UsersGlyph, 'text-[hsl(var(--orvek-chip-orange))]'],
  book: [BookOpenGlyph, 'text-[hsl(var(--orvek-chip-indigo))]'],
  tutorial: [PlayGlyph, 'text-[hsl(var(--orvek-chip-pink))]'],
}
const OTHER_LOOK = [GlobeGlyph, 'text-muted-foreground'] as const

const LEVEL_TONES: Readonly<Record<string, 'success' | 'warning' | 'destructive'>> = {
  beginner: 'success',
  intermediate: 'warning',
  advanced: 'destructive',
}
const STARS = [1, 2, 3, 4, 5]

interface ResourceCardProps {
  resource: ResourceItem
  isSaved: boolean
  isDone: boolean
  onSave(): void
  onDone(): void
}

export function ResourceCard({ resource, isSaved, isDone, onSave, onDone }: ResourceCardProps) {
  const { title, description, url, type, difficulty, duration, rating, ratingText } = resource
  const [Icon, ink] = ownValue(TYPE_LOOKS, type) ?? OTHER_LOOK
  const struck = isDone && 'text-muted-foreground line-through'
  return (
    <li className={cn('flex min-w-0 flex-col gap-2 rounded-lg p-3', isDone ? 'bg-success/10' : 'bg-muted')}>
      <div className="flex min-w-0 flex-wrap items-start justify-end gap-x-1">
        <h2
          className={cn('flex min-w-[min(8rem,100%)] flex-1 items-start gap-2 py-1 font-semibold text-callout', struck)}
        >
          <Icon className={cn('mt-0.5 size-4 shrink-0', ink)} />
          <span className="min-w-0">
            <RichContentInline source={title} />
          </span>
        </h2>
        <IconButton
          icon={HeartGlyph}
          tooltip={isSaved ? 'Remove from saved' : 'Save resource'}
          glyphTone={isSaved ? 'destructive' : undefined}
          onClick={onSave}
        />
        <IconButton
          icon={CheckGlyph}
          tooltip={isDone ? 'Mark incomplete' : 'Mark complete'}
          glyphTone={isDone ? 'success' : undefined}
          onClick={onDone}
        />
      </div>
      {description && (
        <p className={cn('text-footnote', struck)}>
          <RichContentInline source={description} />
        </p>
      )}
      {(difficulty || duration) && (
        <p className="flex flex-wrap items-center gap-2 text-footnote text-muted-foreground">
          {difficulty && <ControlBadge tone={ownValue(LEVEL_TONES, difficulty)}>{difficulty}</ControlBadge>}
          {duration && (
            <span className="flex items-center gap-1">
              <ClockGlyph className="size-3.5" />
              {duration}
            </span>
          )}
        </p>
      )}
      <div className="mt-auto flex items-center gap-2 text-footnote">
        {rating > 0 && (
          <span role="img" aria-label={`${rating} of 5 stars`} className="flex">
            {STARS.map((star) => (
              <StarGlyph
                key={star}
                className={cn('size-3.5', star <= Math.round(rating) ? 'fill-current text-gold' : 'text-border')}
              />
            ))}
          </span>
        )}
        {ratingText && <span className="text-muted-foreground tabular-nums">{ratingText}</span>}
        {url && (
          <OutboundLink
            href={url}
            aria-label={`Open ${title}`}
            className="focus-ring ms-auto flex items-center gap-1 rounded-sm font-medium text-primary-ink hover:underline"
          >
            <ExternalLinkGlyph className="size-3.5" />
            <span className="hidden sm:inline">Open</span>
          </OutboundLink>
        )}
      </div>
    </li>
  )
}
