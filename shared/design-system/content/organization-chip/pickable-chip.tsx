/*
 * Draws the chip as a button whose popover holds the organization picker, and hands a newly picked
 * organization to onPick. Texts, mark and name come ready-made from the caller. The picker's code
 * loads when it is first rendered, with PickerWait in its place until then. Focus is handled at
 * both ends: Picker moves it from the panel to its first control once the rows are ready, and
 * owesKeyboard, set by pick and settled by an effect, brings it back to the button after a save.
 */
import { flag, type Word } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { DeferredPopover, DeferredPopoverContent, DeferredPopoverTrigger } from '@quendal/design-system/deferred-face'
import { focusedElement, focusInPlace, tabbablesIn } from '@quendal/design-system/focus/focus-moves'
import { useOpenState } from '@quendal/design-system/layers/use-open-state'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import type { OrganizationPickerProps } from '@quendal/design-system/organization-mark/organization-picker'
import type { PickerOrganization } from '@quendal/design-system/organization-mark/picker-order'
import { runReported, swallowEvent } from '@quendal/design-system/press'
import { CheckGlyph, ChevronDownGlyph } from '@quendal/icons/glyphs'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type ReactNode, Suspense, useEffect, useLayoutEffect, useRef } from 'react'
import { ChipMark, type ChipSize } from './chip-mark'

export type OrganizationChoices = Pick<
  OrganizationPickerProps,
  | 'organizations'
  | 'favoriteOrganizationIds'
  | 'leadingOrganizationIds'
  | 'loading'
  | 'loadFailed'
  | 'onToggleFavorite'
  | 'more'
  | 'searchAt'
>

export interface PickableChipProps {
  organization?: PickerOrganization | null
  choices: OrganizationChoices
  /**
   * Called after the popover has been told to close, and not at all for the organization that is
   * already set.
   */
  onPick: (organization: PickerOrganization) => unknown
  busy?: boolean
  disabled?: boolean
  open?: boolean
  onOpenChange?: (open: boolean) => void
  align?: Word<'start' | 'center' | 'end'>
  nameLines?: number
  className?: string
}

export interface ChipTexts {
  readonly name: string
  /** For screen readers. */
  readonly label: string
  /**
   * The name with the explanation behind it. The read-only chips use it, whereas the button's
   * tooltip is the bare name.
   */
  readonly title: string
  readonly explanation: string
}

/**
 * What the caller has already worked out, so that the pickable and the read-only chip share one
 * size, one set of texts and the same data attributes.
 */
interface DrawnChip {
  size: ChipSize
  texts: ChipTexts
  marks: object
  mark: ReactNode
  name: ReactNode
}

// A page may hold hundreds of chips, of which few are ever opened.
const LazyPicker = lazyWithRecovery(async () => ({
  default: (await import('@quendal/design-system/organization-mark/organization-picker')).OrganizationPicker,
}))

/**
 * The words that align is checked against; with no match it becomes 'start'.
 */
const ALIGNMENTS = ['start', 'center', 'end'] as const

export function PickableChip(props: PickableChipProps & DrawnChip) {
  const { organization, choices, onPick, busy = false, disabled = false, size, texts, marks, mark, name } = props
  const [open, setOpen] = useOpenState(props)
  const isOff = disabled || busy
  const button = useRef<HTMLButtonElement>(null)
  // A ref and not state, since nothing that is drawn depends on it.
  const owesKeyboard = useRef(false)

  // A chip that is busy with the choice could not take the keyboard back when its popover closed.
  useEffect(() => {
    // After a pick, busy turns the chip off and the effect stops here; when busy ends it runs
    // again and pays the debt. The debt is cleared before the check for the body, so focus that
    // has meanwhile gone to another element stays there and is not claimed later either.
    if (isOff || !owesKeyboard.current) return
    owesKeyboard.current = false
    if (document.activeElement === document.body) button.current?.focus()
  }, [isOff])

  // Closes first, so the popover does not stay open while the choice is saved. Picking the current
  // organization again does no more than close: there is no call, and no debt is left for a later
  // busy spell. With no organization set, the id compared is undefined, so a pick counts as a
  // change.
  function pick(picked: PickerOrganization): void {
    owesKeyboard.current = picked.id !== organization?.id
    setOpen(false)
    if (picked.id !== organization?.id) void runReported(() => onPick(picked))
  }

  // React passes a click up the component tree, so it is stopped in two places: at the span around
  // the button, and at the popover's content, which is no child of that span.
  return (
    <DeferredPopover open={open} onOpenChange={setOpen}>
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: it only keeps the press from a row or a link around the chip. */}
      <span className="contents" onClick={swallowEvent}>
        <DeferredPopoverTrigger asChild disabled={isOff}>
          <Button
            ref={button}
            {...marks}
            variant={size === 'form' ? 'outline' : 'quiet'}
            placement={size === 'cell' ? 'table-cell' : undefined}
            data-orvek-cell-fill={flag(size === 'cell')}
            icon={mark}
            iconEnd={size === 'mark' ? undefined : <ChevronDownGlyph />}
            wrap={props.nameLines === 2}
            disabled={isOff}
            aria-busy={busy || undefined}
            aria-label={`${texts.label}. Change`}
            title={texts.name}
            className={props.className}
          >
            {size === 'mark' ? undefined : name}
          </Button>
        </DeferredPopoverTrigger>
      </span>
      <DeferredPopoverContent
        align={ALIGNMENTS.find((word) => word === props.align) ?? 'start'}
        sideOffset={6}
        padding="xs"
        width="lg"
        aria-label="Organizations"
        onClick={(event) => event.stopPropagation()}
      >
        {organization && !choices.organizations.some(({ id }) => id === organization.id) && (
          <CurrentRow organization={organization} />
        )}
        <Suspense fallback={<PickerWait />}>
          <Picker {...choices} activeOrganizationId={organization?.id} onSelect={pick} />
        </Suspense>
      </DeferredPopoverContent>
    </DeferredPopover>
  )
}

function Picker(props: OrganizationPickerProps) {
  const place = useRef<HTMLDivElement>(null)
  const { loading = false } = props
  // While LazyPicker suspends on its first render, nothing of this component is committed, so the
  // effect first runs when the code is there, and then again when loading changes. Focus moves
  // only from an element that contains the picker. A field or row inside it does not, so somebody
  // already typing there is not disturbed.
  useLayoutEffect(() => {
    // While the picker's code or the organizations were on their way, the panel around them had the keyboard.
    if (loading || !place.current || !focusedElement()?.contains(place.current)) return
    focusInPlace(tabbablesIn(place.current)[0])
  }, [loading])
  return (
    <div ref={place} className="contents">
      <LazyPicker hideHeading fixturesExpanded {...props} />
    </div>
  )
}

/**
 * Stands above the picker while the choices lack the current organization, for instance because
 * the list is still empty. Otherwise the picker learns it through activeOrganizationId, and this
 * row would name it twice.
 */
function CurrentRow({ organization }: { organization: PickerOrganization }) {
  return (
    // biome-ignore lint/a11y/useSemanticElements: it is no group of fields.
    <div
      role="group"
      data-slot="organization-chip-current"
      aria-label={`Now in ${organization.name}`}
      className="flex min-h-7.5 items-center gap-2 px-2 text-callout"
    >
      <ChipMark organization={organization} size="xs" />
      <span dir="auto" className="min-w-0 truncate">
        {organization.name}
      </span>
      <CheckGlyph className="ms-auto size-4 shrink-0" />
    </div>
  )
}

/**
 * Covers the wait for the picker's code alone; a wait for the organizations is told to the picker
 * through choices.loading.
 */
const PickerWait = () => (
  <div role="status" aria-busy aria-label="Loading organizations" className="flex flex-col gap-1">
    <Skeleton height="control" />
    <Skeleton height="control" />
  </div>
)
