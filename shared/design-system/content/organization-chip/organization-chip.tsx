/*
 * Draws the organization something belongs to as a small chip, either read-only or as a button
 * that opens a picker. OrganizationChip settles the size, lets textsOf build the texts once, and
 * hands the same texts, data attributes and mark to one of three renderings: PickableChip when it
 * can be changed, MarkAlone for the read-only size 'mark', NamedMark for the other read-only
 * sizes. ChipName draws the name for the pickable and the named chip alike. Note and reason reach
 * the reader through these texts, a hint or, in a form, as plain text.
 */
import { flag, knownWord, type Word } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { InfoHint } from '@quendal/design-system/hints/info-hint'
import type { PickerOrganization } from '@quendal/design-system/organization-mark/picker-order'
import type { ReactNode } from 'react'
import { BlankMark, ChipMark, type ChipSize, ORGANIZATION_CHIP_MARK_SIZE } from './chip-mark'
import { type ChipTexts, PickableChip, type PickableChipProps } from './pickable-chip'
import { useInsideControl } from './use-inside-control'

export interface OrganizationChipProps
  extends Partial<
    Pick<PickableChipProps, 'choices' | 'onPick' | 'busy' | 'disabled' | 'open' | 'onOpenChange' | 'align'>
  > {
  organization?: PickerOrganization | null
  size?: Word<ChipSize>
  /** What is to be known about the choice. */
  note?: string | null
  /** Why it cannot be changed. */
  reason?: string | null
  emptyLabel?: string
  label?: string
  /** Takes the name's place, while the choice is saved for instance. */
  status?: string | null
  className?: string
  /** 2 gives a long name a second line. */
  nameLines?: number
  'data-testid'?: string
}

/**
 * Joins note and reason with a full stop and puts the result behind both label and title. For
 * Northwind with the note "Paid yearly" and the reason "Locked", the title is "Northwind. Paid
 * yearly. Locked" and the label is the same with "Organization: " in front. An empty or missing
 * part leaves no stray stop.
 */
function textsOf(props: OrganizationChipProps): ChipTexts {
  const { organization, note, reason, emptyLabel = 'No organization', label = 'Organization' } = props
  const name = organization?.name ?? emptyLabel
  const explanation = [note, reason].filter(Boolean).join('. ')
  const withExplanation = (text: string) => (explanation ? `${text}. ${explanation}` : text)
  return { name, label: withExplanation(`${label}: ${name}`), title: withExplanation(name), explanation }
}

/** Which organization something belongs to. With choices it is the button that changes it. */
export function OrganizationChip(props: OrganizationChipProps) {
  const { organization, choices, onPick } = props
  // Falls back to 'form' when knownWord yields nothing, so the lookups by size below have a key.
  const size = knownWord(ORGANIZATION_CHIP_MARK_SIZE, props.size) ?? 'form'
  const texts = textsOf(props)
  // Both are needed: choices without onPick, or the reverse, still give the read-only chip.
  const isPickable = choices !== undefined && onPick !== undefined
  const marks = { 'data-slot': 'organization-chip', 'data-chip-size': size, 'data-testid': props['data-testid'] }
  // Without an organization, a pickable chip that shows a name gets no mark. At size 'mark' there
  // is no name to show, so BlankMark keeps the button from being empty.
  const mark = organization ? (
    <ChipMark organization={organization} size={ORGANIZATION_CHIP_MARK_SIZE[size]} />
  ) : (
    (!isPickable || size === 'mark') && <BlankMark size={size} />
  )

  if (isPickable) {
    return (
      <PickableChip
        {...props}
        choices={choices}
        onPick={onPick}
        size={size}
        texts={texts}
        marks={marks}
        mark={mark || undefined}
        name={<ChipName {...props} text={texts.name} />}
      />
    )
  }
  const attributes = { ...marks, 'data-readonly': '', title: texts.title }
  return size === 'mark' ? (
    <MarkAlone texts={texts} attributes={attributes} className={props.className}>
      {mark}
    </MarkAlone>
  ) : (
    <NamedMark {...props} size={size} texts={texts} attributes={attributes}>
      {mark}
    </NamedMark>
  )
}

function ChipName({ organization, status, nameLines, text }: OrganizationChipProps & { text: string }) {
  // The exact number 2 is what changes the layout; 1, 3 or nothing keep the name on one line, cut
  // off where the room ends.
  const takesTwoLines = nameLines === 2
  return (
    <span
      data-slot="organization-chip-name"
      data-orvek-cell-two-lines={flag(takesTwoLines)}
      role={status ? 'status' : undefined}
      dir="auto"
      className={cn(
        'min-w-0',
        takesTwoLines ? 'wrap-anywhere line-clamp-2 whitespace-normal' : 'truncate',
        (!organization || status) && 'text-muted-foreground',
      )}
    >
      {status || text}
    </span>
  )
}

interface ReadOnlyProps {
  texts: ChipTexts
  attributes: object
  className?: string
  children: ReactNode
}

/**
 * The hint may not stand within a button or a link. useInsideControl starts with true, so the
 * first render is the plain labelled image, and the hint comes once the layout effect has found no
 * control around it. Both branches must carry chip.ref, or the next check has no element to start
 * from.
 */
function MarkAlone({ texts, attributes, className, children }: ReadOnlyProps) {
  const chip = useInsideControl()
  const classes = cn('inline-flex shrink-0', className)
  if (chip.isInside) {
    return (
      <span ref={chip.ref} {...attributes} role="img" aria-label={texts.label} className={classes}>
        {children}
      </span>
    )
  }
  return (
    <span ref={chip.ref} {...attributes} className={classes}>
      <InfoHint text={texts.title} label={texts.label} trigger={children} />
    </span>
  )
}

/**
 * Has no entry for 'mark', which is why NamedMark excludes that size from its props.
 */
const TEXT_CLASS = { form: 'gap-2 text-sm', cell: 'gap-1.5 text-xs', header: 'gap-2 font-medium text-sm' }

function NamedMark(props: OrganizationChipProps & ReadOnlyProps & { size: Exclude<ChipSize, 'mark'> }) {
  const { size, note, reason, texts, attributes, className, children } = props
  // A form has room for the note itself, so its hint holds just the reason and is left out without
  // one. In a cell or a header the note moves into the hint, before the reason.
  const showsNote = size === 'form' && Boolean(note)
  return (
    <span
      {...attributes}
      className={cn(
        'inline-flex min-w-0 max-w-full items-center',
        TEXT_CLASS[size],
        showsNote && 'flex-wrap',
        className,
      )}
    >
      {children}
      <ChipName {...props} text={texts.name} />
      {showsNote && (
        <span data-slot="organization-chip-note" className="wrap-anywhere min-w-0 text-muted-foreground">
          {note}
        </span>
      )}
      {((note && !showsNote) || reason) && (
        <InfoHint label="Why locked" text={showsNote ? reason : texts.explanation} />
      )}
    </span>
  )
}
