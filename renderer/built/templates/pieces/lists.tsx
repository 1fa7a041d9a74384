/*
 * Holds the two ways in which the pages list things: bordered rows, and a grid of cards for
 * sections. Rows draws the frame and the ul, and Row is one li in it, so a Row belongs directly
 * inside Rows. Neither they nor the cards fetch anything; what they show comes in through their
 * props.
 */
import { Icon } from '@quendal/site'
import type { ReactNode } from 'react'

/**
 * The lines between rows come from divide-y on this list, so a row draws no border of its own.
 */
export function Rows({ children }: { children?: ReactNode }) {
  return <ul className="flex flex-col divide-y rounded-xl border bg-card">{children}</ul>
}

interface RowProps {
  icon?: string
  title: string
  line?: string | null
  /** At its end, such as a date or a status. */
  end?: string | null
  /**
   * Makes the whole row a link; without it the row is plain text.
   */
  href?: string | null
}

/**
 * The content is built once and then put into either a plain li or a link, so both kinds of row
 * look the same apart from the hover and focus styles.
 */
export function Row({ icon, title, line, end, href }: RowProps) {
  const content = (
    <>
      {icon && <Icon name={icon} className="size-4.5 text-muted-foreground" />}
      {/* What stands at the end goes below where there is no room beside. */}
      <span className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3">
        <span className="flex min-w-0 grow basis-48 flex-col">
          <span dir="auto" className="wrap-anywhere font-medium">
            {title}
          </span>
          {line && (
            <span dir="auto" className="wrap-anywhere text-muted-foreground text-sm">
              {line}
            </span>
          )}
        </span>
        {end && <span className="wrap-anywhere text-muted-foreground text-sm">{end}</span>}
      </span>
    </>
  )
  // An anchor without an address can't be reached by keyboard, so such a row gets none. The
  // padding and height sit on the li here and on the anchor below, which makes the full area of a
  // linked row clickable.
  if (!href) return <li className="flex min-h-12 items-center gap-3 px-4 py-2.5">{content}</li>
  return (
    <li>
      <a
        href={href}
        className="focus-ring flex min-h-12 items-center gap-3 rounded-xl px-4 py-2.5 hover:bg-fill-secondary"
      >
        {content}
      </a>
    </li>
  )
}

interface SectionSummary {
  label: string
  /**
   * Serves as link and as React key, so it must differ between the sections of one list.
   */
  path: string
  /**
   * Goes before line: the card shows line only when this is null or undefined.
   */
  purpose?: string | null
  line?: string | null
  /**
   * Shown only above 0, so an empty section carries no number.
   */
  count?: number
  /**
   * Joined into one text that is cut after two lines: "Roof" and "Garden" become "Roof · Garden".
   */
  preview?: string[]
  icon?: string
}

/** The ways into the site's sections, each with what lies in it. */
export function SectionCards({ sections }: { sections: SectionSummary[] }) {
  // Columns are at least 16rem wide, or as wide as the list where that is less, so a card doesn't
  // overflow a narrow screen. In a list of 40rem with gaps of 0.75rem two columns fit (32.75rem)
  // and three don't (49.5rem), so each becomes 19.625rem wide.
  return (
    <ul className="grid grid-cols-[repeat(auto-fill,minmax(min(16rem,100%),1fr))] gap-3">
      {sections.map((section) => (
        <li key={section.path} className="min-w-0">
          <a
            href={section.path}
            className="focus-ring flex h-full gap-3 rounded-xl border bg-card p-4 hover:bg-fill-secondary"
          >
            <Icon name={section.icon ?? 'panels-top-left'} className="mt-0.5 size-5 text-primary-ink" />
            <span className="flex min-w-0 flex-1 flex-col gap-0.5">
              <span dir="auto" className="wrap-anywhere font-medium">
                {section.label}
              </span>
              {(section.purpose ?? section.line) && (
                <span dir="auto" className="wrap-anywhere text-muted-foreground text-sm">
                  {section.purpose ?? section.line}
                </span>
              )}
              {(section.preview ?? []).length > 0 && (
                <span dir="auto" className="wrap-anywhere line-clamp-2 text-muted-foreground text-sm">
                  {(section.preview ?? []).join(' · ')}
                </span>
              )}
            </span>
            {(section.count ?? 0) > 0 && (
              <span className="text-muted-foreground text-sm tabular-nums">{section.count}</span>
            )}
          </a>
        </li>
      ))}
    </ul>
  )
}
