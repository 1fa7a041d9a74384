import { formatMoney } from '@quendal/kit/format'
import type { ComponentType } from 'react'
import { dueLine, type OwedItem, owedBlockState } from '../owed/read-owed'
import { portalRecordPath } from '../portal-paths'
import { BlockBox, BlockSection, EmptyLine } from './block-frame'
import type { ErrorMenu, PortalBadge, PortalLink } from './parts'
import type { PayContact } from './pay-contact'

interface OwedBlockProps {
  slug: string
  items: readonly OwedItem[]
  /** Why nothing at all can be paid here. */
  payRefusal: string | null
  /** What is said of a row that cannot be paid here. */
  unavailable: string
  contact: PayContact | null
  /** Some table shows money of which nobody knows whether it is owed. */
  unmarkedMoney: boolean
  link: PortalLink
  badge: PortalBadge
  pay: ComponentType<{ slug: string; recordId: string; label: string }>
  errorMenu: ErrorMenu
}

/** Amounts count the currency's smallest unit. */
const amountText = ({ amountCents, currency }: OwedItem) =>
  amountCents === null ? null : formatMoney(amountCents, { currency, unit: 'minor' })

/** Whether something is owed for which the portal takes no payment. A row without an amount asks for none yet. */
export const hasUnpayable = (items: readonly OwedItem[], payRefusal: string | null): boolean =>
  items.some(({ state, payable }) => state !== 'unpriced' && (payRefusal !== null || !payable))

/** What a client owes, with a way to pay each. */
export function OwedBlock({ items, unmarkedMoney, ...props }: OwedBlockProps) {
  const { slug, payRefusal, link, badge, pay, unavailable, contact, errorMenu } = props
  const state = owedBlockState(items.length, unmarkedMoney, false)
  if (state === 'hide') return null
  return (
    <BlockSection data-portal-owed="" title="What you owe" headingId="portal-owed-heading">
      <BlockBox>
        {state === 'empty' ? (
          <div data-portal-owed-empty={state}>
            <EmptyLine>Nothing to pay.</EmptyLine>
          </div>
        ) : (
          <ul className="divide-y">
            {items.map((item) => (
              <OwedRow key={item.recordId} {...{ item, slug, payRefusal, link, badge, pay }} />
            ))}
          </ul>
        )}
        {hasUnpayable(items, payRefusal) && (
          <Unavailable sentence={payRefusal ?? unavailable} contact={contact} errorMenu={errorMenu} />
        )}
      </BlockBox>
    </BlockSection>
  )
}

function OwedRow({
  item,
  slug,
  payRefusal,
  link: Link,
  badge: Badge,
  pay: Pay,
}: { item: OwedItem } & Pick<OwedBlockProps, 'slug' | 'payRefusal' | 'link' | 'badge' | 'pay'>) {
  const { recordId, headline, state, payable } = item
  const amount = amountText(item)
  const payWord = state === 'pending' ? 'Pay again' : 'Pay'
  return (
    <li
      data-portal-owed-row={recordId}
      data-portal-owed-state={state}
      className="flex flex-wrap items-center justify-between gap-x-4 gap-y-2 px-4 py-3"
    >
      <Link
        href={portalRecordPath(slug, recordId)}
        className="focus-ring wrap-anywhere flex min-w-0 flex-[1_1_12rem] flex-col rounded-sm hover:underline"
      >
        {/* In two, as screen readers would else join a clamped text and the next one into one word. */}
        <span>
          <span className="line-clamp-3">{headline}</span>
        </span>
        {amount && <span className="text-callout text-muted-foreground tabular-nums">{dueLine(amount)}</span>}
      </Link>
      {state === 'unpriced' ? (
        <Badge>No amount set</Badge>
      ) : (
        payRefusal === null &&
        payable && <Pay slug={slug} recordId={recordId} label={amount ? `${payWord} ${amount}` : payWord} />
      )}
    </li>
  )
}

interface UnavailableProps {
  sentence: string
  contact: PayContact | null
  errorMenu: ErrorMenu
}

const Unavailable = ({ sentence, contact, errorMenu: Menu }: UnavailableProps) => (
  <p data-portal-pay-unavailable="" className="wrap-anywhere border-t px-4 py-3 text-callout text-muted-foreground">
    {sentence}
    <Menu error={sentence} operation="Pay for this portal item" />
    {contact?.href && (
      <>
        {' '}
        <a data-portal-pay-contact="" href={contact.href} className="text-primary-ink underline">
          {contact.text}
        </a>
      </>
    )}
    {contact && !contact.href && <span data-portal-pay-ask=""> {contact.text}</span>}
  </p>
)
