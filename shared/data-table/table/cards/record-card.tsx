import { QUIET_BOX } from '@quendal/data-table/table/rows/quiet-box'
import { flag } from '@quendal/design-system/attributes'
import { Checkbox } from '@quendal/design-system/checkbox'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DescribedByContext } from '@quendal/design-system/described-by'
import type { RowDensity } from '@quendal/design-system/table/list-tokens'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ComponentProps, Fragment, type ReactNode, use, useId, useState } from 'react'

/** Where the title's contents may draw an edit button: null until the card stands, nothing outside a card. */
export const CardEditSlotContext = sharedContext<HTMLElement | null | undefined>(
  'quendal.data-table.card-edit-slot',
  undefined,
)

interface CardField {
  readonly id: string
  readonly label: string
  readonly value: ReactNode
}

interface CardFields {
  readonly primary?: readonly CardField[]
  /** Short ones, on one line with their labels. */
  readonly meta?: readonly CardField[]
  /** Values alone, on one line. */
  readonly line?: readonly (CardField & { readonly quiet?: boolean })[]
  /** Shown when the card is opened out. */
  readonly details?: readonly CardField[]
}

interface CardDisclosure {
  readonly open: boolean
  readonly count: number
  /** The id of the element that it opens. */
  readonly controls?: string
  onToggle(): void
}

interface CardSelection {
  readonly checked: boolean
  readonly label: string
  onChange(checked: boolean): void
}

interface RecordCardProps extends Omit<ComponentProps<'article'>, 'title'> {
  title: ReactNode
  selection?: CardSelection | ReactNode
  favorite?: ReactNode
  actions?: ReactNode
  extraActions?: ReactNode
  density?: RowDensity
  framed?: boolean
  /** A press anywhere on the card follows the link in its title. */
  stretchTitleLink?: boolean
  disclosure?: CardDisclosure
  fields?: CardFields
}

const isSelection = (selection: RecordCardProps['selection']): selection is CardSelection =>
  typeof selection === 'object' && selection !== null && 'onChange' in selection

/** As large as a finger, without moving what stands around it. */
function CardSelectBox({ checked, label, onChange }: CardSelection) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the tick box is its control.
    // biome-ignore lint/a11y/useKeyWithClickEvents: it only keeps the tick box's presses from the card.
    <label
      data-orvek-table-card-select=""
      className="orvek-tap-area -m-2.5 grid size-11 place-items-center"
      onClick={(event) => event.stopPropagation()}
    >
      <Checkbox
        className={QUIET_BOX}
        aria-label={label}
        aria-describedby={use(DescribedByContext)}
        checked={checked}
        onCheckedChange={(next) => onChange(next === true)}
      />
    </label>
  )
}

function FieldList({ fields, ...props }: { fields: readonly CardField[] } & ComponentProps<'dl'>) {
  return (
    <dl className="grid grid-cols-[minmax(0,auto)_minmax(0,1fr)] gap-x-3 gap-y-1 text-footnote" {...props}>
      {fields.map(({ id, label, value }) => (
        <Fragment key={id}>
          <dt className="wrap-anywhere text-muted-foreground">{label}</dt>
          <dd className="wrap-anywhere min-w-0">{value}</dd>
        </Fragment>
      ))}
    </dl>
  )
}

function DisclosureButton({ open, count, controls, onToggle }: CardDisclosure) {
  const tip = open ? 'Hide extra fields' : `Show ${count} more fields`
  return (
    <Button
      variant="quiet"
      size="sm"
      // Not as its name, which has to begin with what stands there.
      title={tip}
      aria-expanded={open}
      aria-controls={controls}
      iconEnd={<ChevronDownGlyph className={open ? 'rotate-180' : ''} />}
      onClick={(event) => {
        event.stopPropagation()
        onToggle()
      }}
    >
      {open ? 'Less' : `${count} more details`}
    </Button>
  )
}

/** One record as a card: its name, what can be done with it, and its fields. */
export function RecordCard({
  title,
  selection,
  favorite,
  actions,
  extraActions,
  children,
  density = 'normal',
  framed = true,
  stretchTitleLink = false,
  disclosure: givenDisclosure,
  fields = {},
  className,
  ...props
}: RecordCardProps) {
  const { primary = [], meta = [], line = [], details = [] } = fields
  const detailsId = useId()
  const [isOpen, setOpen] = useState(false)
  const [editSlot, setEditSlot] = useState<HTMLElement | null>(null)
  const own = { open: isOpen, count: details.length, controls: detailsId, onToggle: () => setOpen(!isOpen) }
  const disclosure = givenDisclosure ?? own
  return (
    <article
      data-orvek-record-card=""
      data-orvek-record-card-density={density}
      data-orvek-record-card-link={stretchTitleLink ? 'stretched' : undefined}
      className={cn(
        'relative flex min-w-0 flex-col',
        density === 'condensed' ? 'gap-1' : 'gap-2',
        framed && ['rounded-lg border bg-card', density === 'condensed' ? 'px-3 py-2' : 'p-3'],
        stretchTitleLink &&
          '[&_[data-orvek-record-card-title]_a]:after:absolute [&_[data-orvek-record-card-title]_a]:after:inset-0',
        className,
      )}
      {...props}
    >
      <div data-orvek-record-card-head="" className="flex min-w-0 flex-wrap items-start justify-end gap-x-2 gap-y-1">
        {/* What can be done goes below a name that would get less room than this. */}
        <div
          data-orvek-record-card-title=""
          className="wrap-anywhere min-w-[min(8rem,100%)] flex-1 self-center font-semibold"
        >
          <CardEditSlotContext value={editSlot}>{title}</CardEditSlotContext>
        </div>
        <div data-orvek-record-card-action-row="" className="relative z-1 flex items-center gap-1">
          {isSelection(selection) || isGiven(selection) ? (
            <span data-orvek-record-card-selection="" className="contents">
              {isSelection(selection) ? <CardSelectBox {...selection} /> : selection}
            </span>
          ) : null}
          {isGiven(favorite) && (
            <span data-orvek-record-card-favorite="" className="contents">
              {favorite}
            </span>
          )}
          <span ref={setEditSlot} data-orvek-record-card-edit="" className="contents" />
          {isGiven(actions) && (
            <span data-orvek-record-card-actions="" className="contents">
              {actions}
            </span>
          )}
          {disclosure.count > 0 && (
            <span data-orvek-record-card-disclosure="" className="contents">
              <DisclosureButton {...disclosure} />
            </span>
          )}
        </div>
      </div>
      {isGiven(extraActions) && (
        <div data-orvek-record-card-extra-actions="" className="relative z-1 flex flex-wrap gap-1">
          {extraActions}
        </div>
      )}
      {primary.length > 0 && <FieldList data-orvek-record-card-fields="primary" fields={primary} />}
      {meta.length > 0 && (
        <div data-orvek-record-card-meta="" className="flex flex-wrap gap-x-3 gap-y-0.5 text-footnote">
          {meta.map(({ id, label, value }) => (
            <span key={id} className="wrap-anywhere min-w-0">
              <span data-orvek-record-card-meta-label="" className="text-muted-foreground">
                {label}
              </span>{' '}
              {value}
            </span>
          ))}
        </div>
      )}
      {line.length > 0 && (
        <div data-orvek-record-card-line="" className="wrap-anywhere text-footnote">
          {line.map(({ id, value, quiet }, place) => (
            <Fragment key={id}>
              {place > 0 && <span aria-hidden> · </span>}
              <span
                data-orvek-record-card-line-value=""
                data-quiet={flag(quiet || place === 0)}
                className="data-quiet:text-muted-foreground"
              >
                {value}
              </span>
            </Fragment>
          ))}
        </div>
      )}
      {disclosure.open && details.length > 0 && (
        <FieldList data-orvek-record-card-fields="details" id={disclosure.controls} fields={details} />
      )}
      {children}
    </article>
  )
}
