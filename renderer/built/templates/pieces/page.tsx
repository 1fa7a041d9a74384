/*
 * Holds the frame and the small building blocks that the standard pages share. Page sets the
 * width, the main heading and the spacing; SectionPage wraps it and takes the heading from the
 * navigation data. Inside them, Part groups content under a smaller heading, Invitation fills in
 * for an empty list, and the two links give a main and a lesser way onward.
 */
import { Icon, useNav } from '@quendal/site'
import type { ReactNode } from 'react'
import type { SiteData } from '../../site-data/site-record/site-data'

/** What all standard pages have around them. */
export function Page({ title, line, children }: { title: string; line?: string | null; children?: ReactNode }) {
  // This draws the h1, so what is passed as children should start at h2, as Part does.
  return (
    // It is as wide as the header, however wide the window is.
    <div className="mx-auto flex w-full max-w-6xl flex-col gap-8 px-4 py-8 sm:px-6 sm:py-10">
      <header className="flex flex-col gap-1.5">
        <h1 className="wrap-anywhere text-balance font-semibold text-2xl">{title}</h1>
        {line && <p className="wrap-anywhere max-w-prose text-muted-foreground">{line}</p>}
      </header>
      {children}
    </div>
  )
}

/** The page of a section, under the label that the company has given it. */
export function SectionPage({ line, children }: { line?: string; children?: ReactNode }) {
  // The heading follows the current entry of the navigation, so a template that uses this passes
  // only its line and content.
  const { here }: SiteData['nav'] = useNav()
  return (
    <Page title={here.label} line={line}>
      {children}
    </Page>
  )
}

/**
 * It draws its heading even when it has no children, so callers test for content before they use
 * it.
 */
export function Part({ title, children }: { title: string; children?: ReactNode }) {
  return (
    <section className="flex flex-col gap-2.5">
      <h2 className="wrap-anywhere font-semibold text-base">{title}</h2>
      {children}
    </section>
  )
}

/** In the place of a list that holds nothing yet. */
export function Invitation({ icon, line, children }: { icon: string; line: string; children?: ReactNode }) {
  // The children go below the line, for a link or a further hint.
  return (
    <div className="flex flex-col items-center gap-3 rounded-xl border border-dashed px-6 py-10 text-center">
      <Icon name={icon} className="size-6 text-muted-foreground" />
      <p className="wrap-anywhere max-w-prose text-balance text-muted-foreground">{line}</p>
      {children}
    </div>
  )
}

/**
 * It is 2.75rem high on small screens, where fingers need room, and at least 2.25rem from the sm
 * width on.
 */
export function PrimaryLink({ href, children }: { href: string; children?: ReactNode }) {
  return (
    <a
      href={href}
      className="focus-ring inline-flex min-h-11 max-w-full items-center justify-center rounded-lg bg-primary px-4 py-2 text-center font-medium text-primary-foreground hover:opacity-90 sm:min-h-9"
    >
      {children}
    </a>
  )
}

/**
 * Stands beside or below a main link without competing with it: it has no background and is
 * underlined only on hover.
 */
export function QuietLink({ href, children }: { href: string; children?: ReactNode }) {
  return (
    <a
      href={href}
      className="focus-ring wrap-anywhere inline-flex min-h-11 items-center rounded-lg text-primary-ink underline-offset-4 hover:underline sm:min-h-8"
    >
      {children}
    </a>
  )
}
