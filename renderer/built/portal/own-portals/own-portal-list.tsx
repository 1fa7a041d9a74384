/*
 * Draws the portals in which a person is a client, either in full or with their bills alone. Each
 * view takes data that was read beforehand and puts its slug and links into a context for the
 * parts below. In the full view a submitted search becomes state, and each render filters the
 * given rows by it without reading again. Parts that may be absent or failed go through one
 * helper, so that a failure shows in its own place and leaves the rest standing.
 */
import { MissingTag, PropertyRow } from '@quendal/design-system/property-row'
import { type FormEvent, type ReactNode, useRef, useState } from 'react'
import { portalLook } from '../../site-data/portal-look'
import { DashedNote, ProblemNote } from '../blocks/block-frame'
import { type DetailEditor, type DetailRow, YourDetailsBlock } from '../blocks/details-block'
import { DocumentsBlock } from '../blocks/documents-block'
import { PortalItemsBlock } from '../blocks/items-block'
import { hasUnpayable, OwedBlock } from '../blocks/owed-block'
import type { PortalLink } from '../blocks/parts'
import { type PayContact, payContactLine } from '../blocks/pay-contact'
import { cellTextOf } from '../blocks/row-words'
import { type OwedRead, PAYMENT_REFUSAL } from '../owed/read-owed'
import type { PortalMembership } from '../reads/membership'
import { PART_FAILED_SENTENCE, portalHeading, signInWays } from '../record-words/portal-heading'
import { matchesSearch, SEARCH_LIMIT, searchWords } from '../record-words/search'
import { valueText } from '../record-words/value-text'
import { desktopItemParts, desktopPortalParts, PortalLinksContext } from './desktop-parts'
import { PayOnWebsite } from './on-website'
import { PortalHome } from './portal-home'
import type { OwnPortalRead, PortalPart } from './read-own-portals'

export interface OwnPortalListProps {
  read: readonly OwnPortalRead[]
  /** The link of the page around, which leads to the company's own pages. */
  link: PortalLink
  /** What they owe, and nothing else. */
  onlyBills?: boolean
}

/** The portals of a company in which the person is a client. */
export function OwnPortalList({ read, link, onlyBills = false }: OwnPortalListProps) {
  // Both views take the same props, so the list below need not know which one it draws.
  const View = onlyBills ? BillsView : OwnPortalView
  // A portal without payments is only worth a word where there is no other.
  const paid = onlyBills ? read.filter(({ owed }) => owed !== null) : read
  // With bills alone and no portal that takes payments, the full list is shown again, and each
  // portal then says that it takes none. A portal whose bills failed to load has "failed" and not
  // null, so it stays in the list and shows the problem.
  const shown = paid.length > 0 ? paid : read
  return (
    <div className="flex min-w-0 flex-col gap-12">
      {shown.map((portal) => (
        <View key={portal.membership.portal_id} read={portal} link={link} />
      ))}
    </div>
  )
}

interface OwnPortalProps {
  read: OwnPortalRead
  link: PortalLink
}

/**
 * The bills have no search, so there is nothing to clear, but the context still asks for a
 * function.
 */
const stay = () => {}

function BillsView({ read: { membership, owed }, link }: OwnPortalProps) {
  const { slug, title } = membership
  return (
    <PortalLinksContext value={{ slug, link, clearSearch: stay }}>
      <section data-org-space-own-portal={slug} aria-label={title} className="orvek-touch-targets">
        {part('owed', owed, (read) => (
          <Owed membership={membership} owed={read} />
        ))}
        {owed === null && <DashedNote>{title} takes no payments here.</DashedNote>}
      </section>
    </PortalLinksContext>
  )
}

/**
 * What of a portal is found by the words. Appointments stand elsewhere on the page: counted here, they would be matches
 * that nobody finds.
 */
function searched({ tables, kindRows, listed }: OwnPortalRead, words: readonly string[]) {
  // Listed tables are removed even without a search, and before any counting, so their rows reach
  // neither the tables nor the number of matches.
  const shown = tables.filter(({ tableId }) => !listed.includes(tableId))
  // Null means that nobody searched, while 0 means that a search found nothing.
  if (words.length === 0) return { tables: shown, kindRows, found: null }
  const kept = shown.map(({ tableId, data }) => {
    // A table that could not be read stays in the list during a search, so that its failure is
    // still told.
    if (!data) return { tableId, data }
    const keys = data.fields.map(({ key }) => key)
    // The stored document and the text of the cells are both searched. A row that holds "visit"
    // but shows "Visit planned" is thus found by "planned".
    const records = data.records.filter((row) =>
      matchesSearch(row.document, keys, words, data.fields.map(cellTextOf(data, row))),
    )
    // A table without a match stays with no records, and isSearched tells it apart from one that
    // was empty from the start.
    return { tableId, data: { ...data, records, isSearched: true } }
  })
  // Collected over the kept tables, this set gives the count of matches and also decides which
  // rows of the items remain, so the two cannot disagree.
  const ids = new Set(kept.flatMap(({ data }) => data?.records.map(({ id }) => id) ?? []))
  const keptKinds = [...kindRows].map(
    ([tableId, rows]) => [tableId, rows.filter(({ recordId }) => ids.has(recordId))] as const,
  )
  return { tables: kept, kindRows: new Map(keptKinds), found: ids.size }
}

export function OwnPortalView({ read, link }: OwnPortalProps) {
  const { membership, listed, charts, failed } = read
  const { slug, title, items, access } = membership
  const [search, setSearch] = useState('')
  const section = useRef<HTMLElement>(null)
  // Derived anew in each render, so a changed read is filtered by the current words without any
  // state to keep in step.
  const { tables, kindRows, found } = searched(read, searchWords(search))
  // Tables that could not be read fall out here, because the items take just the data.
  const reads = tables.flatMap(({ data }) => data ?? [])

  // The focus moves at once, while the pressed link is still in the page. Were the link removed
  // with the focus on it, a keyboard user would lose their place.
  function clearSearch() {
    setSearch('')
    // The link that was pressed is about to go.
    section.current?.querySelector<HTMLInputElement>('[data-portal-search] input')?.focus()
  }
  // Listens on the whole section, since submit events bubble up from the forms inside.
  function takeSearch(event: FormEvent) {
    const form = event.target
    // Other forms in the section pass untouched and keep their own handling.
    if (!(form instanceof HTMLFormElement) || !form.matches('[data-portal-search]')) return
    event.preventDefault()
    // Words beyond the limit are cut off, not refused: 250 letters become 200. A form without the
    // field counts as an empty search.
    setSearch(String(new FormData(form).get('q') ?? '').slice(0, SEARCH_LIMIT))
  }
  // When the portal has items, they take the place of the tables, which are then passed on as an
  // empty list.
  return (
    <PortalLinksContext value={{ slug, link, clearSearch }}>
      <section ref={section} data-org-space-own-portal={slug} aria-label={title} onSubmit={takeSearch}>
        <div className="orvek-touch-targets">
          <PortalHome
            membership={membership}
            {...portalHeading({}, membership)}
            hasPassword={signInWays(access).password}
            search={search}
            found={found}
            tables={items.length > 0 ? [] : tables}
            details={part('details', read.details, (details) => (
              <YourDetailsBlock read={details} row={PlainRow} editor={PlainValue} />
            ))}
            owed={part('owed', read.owed, (owed) => <Owed membership={membership} owed={owed} />)}
            documents={part('documents', read.documents, (documents) => (
              <DocumentsBlock slug={slug} items={documents} {...desktopPortalParts} />
            ))}
            items={
              items.length > 0 && (
                <PortalItemsBlock
                  {...{ slug, kindRows, charts, failed }}
                  blocks={items}
                  data={reads}
                  hidden={listed}
                  parts={desktopItemParts}
                />
              )
            }
          />
        </div>
      </section>
    </PortalLinksContext>
  )
}

/**
 * Null draws nothing and "failed" draws a note with the part's name. An empty list is still a
 * result, so draw is called and the block itself decides what to show for it.
 */
function part<Read>(name: string, read: PortalPart<Read>, draw: (read: Read) => ReactNode): ReactNode {
  if (read === 'failed') return <ProblemNote data-portal-section-failed={name}>{PART_FAILED_SENTENCE}</ProblemNote>
  return read && draw(read)
}

/**
 * The value is isolated with bdi, so that text written from right to left does not disturb the
 * label beside it.
 */
const PlainRow: DetailRow = ({ label, value, missing }) => (
  <PropertyRow label={label} value={value ? <bdi>{value}</bdi> : <MissingTag>{missing}</MissingTag>} />
)

/** Shows the value alone. On the web site it stands in a field to type in. */
const PlainValue: DetailEditor = ({ field, value }) => (
  <PlainRow label={field.label} value={valueText(value, field)} missing="Not provided" />
)

function Owed({ membership, owed }: { membership: PortalMembership; owed: OwedRead }) {
  const { slug, style, organization } = membership
  const { items, payRefusal, unmarkedMoney, business } = owed
  const { footerLinks } = portalLook(style, organization)
  // A function, so that the contact is worked out just when some item cannot be paid here. If
  // neither the footer links nor the business give a line, the sentence with the organization's
  // name stands in.
  const contact = (): PayContact =>
    payContactLine(footerLinks, business ?? {}) ?? { text: `Ask ${organization} how to pay.`, href: null }
  // The parts are spread before the named props, so unavailable, contact and pay win if a part
  // ever has the same name.
  return (
    <OwedBlock
      {...{ slug, items, payRefusal, unmarkedMoney }}
      {...desktopPortalParts}
      unavailable={PAYMENT_REFUSAL}
      contact={hasUnpayable(items, payRefusal) ? contact() : null}
      pay={PayOnWebsite}
    />
  )
}
