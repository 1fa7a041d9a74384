/*
 * Draws a toggle for archived things, with the note and the children below it while it is open.
 * The open state is the caller's when open is given, and is otherwise kept here, starting from
 * defaultOpen; onOpenChange hears of a press in both cases. A noun changes several defaults at
 * once: the title, the note, and whether the toggle stays when nothing is archived.
 */
import { isGiven } from '@quendal/design-system/children'
import { DisclosureHeader } from '@quendal/design-system/disclosure'
import { ArchiveGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useId, useState } from 'react'

export const ARCHIVED_NEVER_DESTROYED =
  'Archiving never destroys anything. What you put away waits here until somebody brings it back.'

export interface ArchivedDisclosureProps {
  count?: number
  open?: boolean
  defaultOpen?: boolean
  onOpenChange?(open: boolean): void
  label?: string
  /** What is put away, such as "projects". */
  noun?: string
  note?: ReactNode
  /** Replaces the count. */
  countLabel?: string
  /** An open one stays when the last thing has left it. */
  keepWhileOpen?: boolean
  showWhenEmpty?: boolean
  children?: ReactNode
}

/** Shows or hides what has been put away. */
export function ArchivedDisclosure({
  count,
  open: given,
  defaultOpen = false,
  onOpenChange,
  label = 'Archived',
  noun,
  note = noun && ARCHIVED_NEVER_DESTROYED,
  countLabel,
  keepWhileOpen = false,
  showWhenEmpty = Boolean(noun),
  children,
}: ArchivedDisclosureProps) {
  const [own, setOwn] = useState(defaultOpen)
  const contentId = useId()
  const open = given ?? own
  // A missing count means unknown, not empty, so the toggle stays. A known count of 0 removes it
  // unless showWhenEmpty holds or keepWhileOpen applies to an open one.
  const isEmpty = count !== undefined && count <= 0
  if (isEmpty && !showWhenEmpty && !(open && keepWhileOpen)) return null

  const title = noun ? `${open ? 'Hide' : 'Show'} archived ${noun}` : label
  // With a noun, 0 gives "Show archived projects" and no number; without one, a toggle that stays
  // reads "Archived (0)". A countLabel goes before both.
  const shownCount = countLabel ?? (noun && isEmpty ? undefined : count)
  // Also decides aria-controls, which may not name an element that is not drawn.
  const hasContent = open && (isGiven(children) || isGiven(note))
  return (
    <div data-slot="archived-disclosure" className="flex min-w-0 flex-col gap-1">
      <DisclosureHeader
        data-slot="archived-disclosure-toggle"
        open={open}
        icon={<ArchiveGlyph />}
        title={shownCount === undefined ? title : `${title} (${shownCount})`}
        aria-controls={hasContent ? contentId : undefined}
        onClick={() => {
          // When open is given, the caller must pass the new value back, or the press changes
          // nothing.
          if (given === undefined) setOwn(!open)
          onOpenChange?.(!open)
        }}
      />
      {hasContent && (
        <div id={contentId} className="flex min-w-0 flex-col gap-1">
          {isGiven(note) && <p className="px-1.5 text-footnote text-muted-foreground">{note}</p>}
          {children}
        </div>
      )}
    </div>
  )
}
