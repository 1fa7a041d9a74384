/*
 * Shows one portal as a section of a page: heading and sign-out controls on top, then the search,
 * its result line, four blocks and the record lists. PortalHome fetches nothing; the caller hands
 * it finished nodes and table reads, while buttons, fields and links come from desktopPortalParts.
 * A search leaves through a GET form and comes back as the search and found props, which fill the
 * field and the result line.
 */
import { formatCount } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import type { ReactNode } from 'react'
import { DashedNote, ProblemNote } from '../blocks/block-frame'
import { TableRecordsList } from '../blocks/table-records-list'
import { portalPath } from '../portal-paths'
import type { PortalMembership } from '../reads/membership'
import { PART_FAILED_SENTENCE } from '../record-words/portal-heading'
import { desktopPortalParts } from './desktop-parts'
import type { OwnPortalRead } from './read-own-portals'

interface PortalHomeProps {
  membership: PortalMembership
  heading: string
  subtitle: string | null
  /**
   * Only the password control hangs on this; signing out is offered either way.
   */
  hasPassword: boolean
  search: string
  /** How many rows match the search; null while nothing is searched. */
  found: number | null
  /** The tables that are listed one by one; none where the portal has items. */
  tables: OwnPortalRead['tables']
  /**
   * These four are placed as they come, in this order and above the record lists. React renders
   * nothing for null, so an absent block leaves no gap.
   */
  details: ReactNode
  owed: ReactNode
  documents: ReactNode
  items: ReactNode
}

/** One portal inside a page of its company, which already shows the company's name and logo. */
export function PortalHome({ membership, heading, subtitle, hasPassword, search, found, ...blocks }: PortalHomeProps) {
  // Here shared is what the membership shares, while blocks.tables holds just the tables to list.
  // With shared tables but an empty list, the search form still appears and the note about nothing
  // shared does not.
  const { slug, title, organization, tables: shared } = membership
  // Renamed with capitals, since JSX takes a lowercase tag for a plain HTML element.
  const { signOut: SignOut, passwordSetter: PasswordSetter } = desktopPortalParts
  return (
    <div data-portal-in-home="" className="flex min-w-0 flex-col gap-6">
      <header className="flex flex-wrap items-start justify-between gap-x-6 gap-y-3">
        <div className="wrap-anywhere min-w-0 flex-[1_1_12rem]">
          <h2 className="line-clamp-4 text-title-2">{heading}</h2>
          {subtitle && <p className="line-clamp-4 text-muted-foreground">{subtitle}</p>}
        </div>
        {/* A narrow window has them under the name. */}
        <div className="flex flex-col items-start gap-1.5 min-[26rem]:items-end">
          <SignOut />
          {hasPassword && <PasswordSetter slug={slug} />}
        </div>
      </header>
      {shared.length > 0 && <SearchForm title={title} search={search} />}
      <div role="status" className="empty:hidden">
        {found !== null && <Found slug={slug} search={search} found={found} />}
      </div>
      {blocks.details}
      {blocks.owed}
      {blocks.documents}
      {blocks.items}
      {blocks.tables.map(({ tableId, data }) =>
        data ? (
          <TableRecordsList key={tableId} membership={membership} data={data} parts={desktopPortalParts} />
        ) : (
          <ProblemNote key={tableId} data-portal-section-failed={tableId}>
            {PART_FAILED_SENTENCE}
          </ProblemNote>
        ),
      )}
      {shared.length === 0 && <DashedNote>{organization} has not shared anything on this portal yet.</DashedNote>}
    </div>
  )
}

/** The section around it handles the search when the form is sent. */
function SearchForm({ title, search }: { title: string; search: string }) {
  // The field is uncontrolled: search sets its first text only, and a later render does not
  // overwrite what the person types.
  const { input: Field, button: Button } = desktopPortalParts
  return (
    <search>
      <form method="get" data-portal-search="" className="flex min-w-0 flex-wrap gap-2">
        <Field
          type="search"
          name="q"
          aria-label={`Search ${title}`}
          placeholder="Search"
          defaultValue={search}
          className="w-0 flex-[1_1_8rem]"
        />
        <Button type="submit">Search</Button>
      </form>
    </search>
  )
}

/**
 * The link carries no query, so following it ends the search.
 */
function Found({ slug, search, found }: { slug: string; search: string; found: number }) {
  const { link: Link } = desktopPortalParts
  const words = found === 0 ? 'Nothing matches' : found === 1 ? '1 match for' : `${formatCount(found)} matches for`
  return (
    <p data-portal-search-found={found} className="wrap-anywhere">
      {words} {inQuotes(search)}.{' '}
      <Link href={portalPath(slug)} className="focus-ring rounded-sm text-primary-ink underline">
        Show everything
      </Link>
    </p>
  )
}
