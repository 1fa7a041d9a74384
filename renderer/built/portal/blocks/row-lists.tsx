/*
 * Draws rows that are already put into words, as a list or as a grid of cards, with the whole row
 * inside one link to its record. Both layouts share the same link, clamped text and chips, and
 * differ in spacing and in where the chevron stands. The components for links, badges and files
 * come in through `parts`. Rows keep the order they are given in, and no rows give an empty `ul`,
 * so a caller that wants a sentence there has to check first.
 */
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { portalRecordPath } from '../portal-paths'
import type { LinePart } from '../record-words/record-line'
import type { ListParts } from './parts'
import type { RowWords } from './row-words'

interface RowListProps {
  slug: string
  rows: readonly RowWords[]
  parts: ListParts
}

/** Rows one below the other, each a link to its record. */
export const RowList = ({ slug, rows, parts }: RowListProps) => (
  <ul className="divide-y">
    {rows.map((row) => (
      <li key={row.id}>
        <RowLink {...{ slug, row, parts }} className="flex items-center gap-3 px-4 py-3">
          <span className="flex min-w-0 flex-1 flex-col gap-1">
            <Clamped>{row.title}</Clamped>
            <RowChips chips={row.chips} badge={parts.badge} />
            {row.files.length > 0 && <parts.files files={row.files} size="sm" />}
          </span>
          <Chevron />
        </RowLink>
      </li>
    ))}
  </ul>
)

/** The same as cards. */
export const RowCards = ({ slug, rows, parts }: RowListProps) => (
  <ul className="grid gap-3 sm:grid-cols-2">
    {rows.map((row) => (
      <li key={row.id} className="min-w-0 overflow-clip rounded-group bg-card shadow-raised">
        <RowLink {...{ slug, row, parts }} className="flex h-full flex-col gap-1.5 p-4">
          <span className="flex items-start gap-3">
            <span className="min-w-0 flex-1">
              <Clamped>{row.title}</Clamped>
            </span>
            <Chevron />
          </span>
          <RowChips chips={row.chips} badge={parts.badge} />
          {row.files.length > 0 && <parts.files files={row.files} size="sm" />}
        </RowLink>
      </li>
    ))}
  </ul>
)

interface RowLinkProps {
  slug: string
  row: RowWords
  parts: ListParts
  className: string
  children: React.ReactNode
}

/**
 * The part is renamed to `Link` because JSX takes a lower-case tag for a plain HTML element. The
 * layout classes of the caller are appended to the shared ones, so focus ring and hover fill stay
 * the same in both layouts.
 */
const RowLink = ({ slug, row, parts: { link: Link }, className, children }: RowLinkProps) => (
  <Link
    href={portalRecordPath(slug, row.id)}
    data-tap-target=""
    className={`focus-ring -outline-offset-2 hover:bg-fill-secondary ${className}`}
  >
    {children}
  </Link>
)

/** In an element of its own, as screen readers would else join a clamped text and the next one into one word. */
const Clamped = ({ children }: { children: string }) => (
  <span className="min-w-0">
    <span className="wrap-anywhere line-clamp-4">{children}</span>
  </span>
)

/**
 * Mirrored on right-to-left pages, so that it points along the reading direction there too.
 */
const Chevron = () => <ChevronRightGlyph className="size-4 shrink-0 text-muted-foreground rtl:-scale-x-100" />

/**
 * No parts must give null and not an empty span, which would still be a flex child and add a gap
 * below the title.
 */
function RowChips({ chips, badge: Badge }: { chips: readonly LinePart[]; badge: ListParts['badge'] }) {
  if (chips.length === 0) return null
  return (
    <span className="flex min-w-0 flex-wrap items-center gap-x-3 gap-y-1 text-callout text-muted-foreground">
      {chips.map(({ key, text, isChip }) =>
        isChip ? <Badge key={key}>{text}</Badge> : <Clamped key={key}>{text}</Clamped>,
      )}
    </span>
  )
}
