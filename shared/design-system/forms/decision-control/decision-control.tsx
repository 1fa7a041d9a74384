import { flag, type Word } from '@quendal/design-system/attributes'
import { Chip } from '@quendal/design-system/chip'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DropdownMenu, DropdownMenuContent, DropdownMenuTrigger } from '@quendal/design-system/dropdown-menu'
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { DIALOG_AROUND_MENU } from '@quendal/design-system/menu-parts/menu-panel'
import { useNextFocus } from '@quendal/design-system/next-focus'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { type ComponentProps, type ReactNode, type RefObject, useRef, useState } from 'react'
import { WayOutItems, WayOutMenu } from './way-out-menu'
import { leavesOf, type WayOut, wayOutOf } from './ways-out'

export type DecisionAnswer = 'yes' | 'no' | 'other' | null

interface PerAnswer<Value> {
  readonly yes?: Value
  readonly no?: Value
  readonly other?: Value
}

export interface DecisionControlProps extends Omit<ComponentProps<'div'>, 'onChange' | 'children'> {
  value: DecisionAnswer
  onChange?(answer: 'yes' | 'no'): void
  /** The answers other than yes and no. */
  wayOut?: readonly WayOut[]
  onWayOut?(value: string): void
  wayOutValue?: string | null
  /** When given, a yes wants one of them. */
  yesKinds?: readonly WayOut[]
  yesKind?: string | null
  onYesKind?(value: string): void
  onClear?(): void
  clearable?: boolean
  onSkip?(): void
  skipped?: boolean
  skipLabel?: string
  skippedLabel?: string
  /** From so many ways out on they can be searched. */
  searchAt?: number
  labels?: PerAnswer<string>
  /** Key hints on the buttons; the keys themselves are the page's. */
  shortcuts?: PerAnswer<ReactNode>
  suggested?: DecisionAnswer
  suggestedKind?: string
  pickerPlaceholder?: string
  disabled?: boolean
  size?: Word<'row' | 'stage'>
}

const SEARCH_AT = 8

/** The answer to a question that is mostly answered yes or no. It holds no answer, it only tells what was chosen. */
export function DecisionControl({
  value,
  onChange,
  wayOut = [],
  onWayOut,
  wayOutValue,
  yesKinds = [],
  yesKind,
  onYesKind,
  onClear,
  clearable = false,
  onSkip,
  skipped,
  skipLabel = 'Skip for now',
  skippedLabel = 'Skipped for now',
  searchAt = SEARCH_AT,
  labels,
  shortcuts,
  suggested,
  suggestedKind,
  pickerPlaceholder = 'Choose…',
  disabled,
  size = 'row',
  className,
  'aria-label': name = 'Answer',
  ...props
}: DecisionControlProps) {
  const [otherOpen, setOtherOpen] = useState(false)
  const [pickerOpen, setPickerOpen] = useState(false)
  const yesButton = useRef<HTMLButtonElement>(null)
  const words = { yes: 'Yes', no: 'No', other: 'Other', ...labels }
  const searchable = leavesOf(wayOut).length >= (searchAt >= 0 ? searchAt : SEARCH_AT)

  const look = (answer: 'yes' | 'no' | 'other', isOn: boolean) => ({
    variant: isOn ? (answer === 'no' ? 'danger' : 'primary') : 'outline',
    'aria-pressed': isOn,
    'data-decision-option': answer,
    meta: shortcuts?.[answer],
    hero: size === 'stage',
    disabled,
  })
  const slot = (answer: 'yes' | 'no' | 'other') => ({
    'data-decision-slot': answer,
    'data-suggested': flag(suggested === answer),
  })
  const wayOutPanel = (
    <DropdownMenuContent
      align="start"
      width="content"
      maxHeight="xl"
      className="min-w-48"
      {...KEEP_EVENTS_INSIDE}
      {...(searchable && { ...DIALOG_AROUND_MENU, 'aria-label': words.other })}
    >
      <WayOutMenu
        items={wayOut}
        chosen={wayOutValue}
        onPick={(picked) => onWayOut?.(picked)}
        {...{ searchable, skipped, skipLabel, onSkip }}
      />
    </DropdownMenuContent>
  )

  const wantsKind = value === 'yes' && yesKinds.length > 0
  const chosenWayOut = value === 'other' ? wayOutOf(wayOut, wayOutValue)?.label : undefined
  const pickerText = wantsKind
    ? (wayOutOf(yesKinds, yesKind)?.label ?? pickerPlaceholder)
    : value === 'other'
      ? (chosenWayOut ?? (skipped ? skippedLabel : undefined))
      : undefined
  const differsFromSuggestion = value === 'yes' && suggestedKind !== undefined && yesKind !== suggestedKind

  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset groups the fields of a form, not the answers to a question.
    <div
      role="group"
      data-orvek-control="decision"
      data-decision={value ?? (otherOpen ? 'other' : 'open')}
      data-decision-size={size}
      className={cn('orvek-control-decision', className)}
      aria-label={name}
      {...props}
    >
      <span {...slot('yes')} data-suggested-kind={!value && suggested === 'yes' ? suggestedKind : undefined}>
        <Button ref={yesButton} {...look('yes', value === 'yes')} onClick={() => onChange?.('yes')}>
          {words.yes}
        </Button>
      </span>
      <span {...slot('no')}>
        <Button {...look('no', value === 'no')} onClick={() => onChange?.('no')}>
          {words.no}
        </Button>
      </span>
      <span {...slot('other')}>
        <DropdownMenu
          modal={false}
          open={otherOpen}
          onOpenChange={(open) => {
            if (open && value === 'other') onClear?.()
            else setOtherOpen(open)
          }}
        >
          <DropdownMenuTrigger asChild disabled={disabled}>
            <Button {...look('other', value === 'other' || otherOpen)}>{words.other}</Button>
          </DropdownMenuTrigger>
          {wayOutPanel}
        </DropdownMenu>
      </span>
      <span data-decision-picker-slot="">
        {pickerText !== undefined && (
          <DropdownMenu modal={false} open={pickerOpen} onOpenChange={setPickerOpen}>
            <DropdownMenuTrigger asChild disabled={disabled}>
              <Chip
                asChild
                label={pickerText}
                iconEnd={<ChevronDownGlyph />}
                tone={wantsKind ? 'primary' : 'neutral'}
                aria-label={`${wantsKind ? words.yes : words.other}: ${pickerText}`}
                data-decision-picker=""
                data-picker-primary={flag(wantsKind && yesKind === yesKinds[0]?.value)}
                data-suggested-kind={differsFromSuggestion ? suggestedKind : undefined}
              >
                <button type="button" />
              </Chip>
            </DropdownMenuTrigger>
            {wantsKind ? (
              <DropdownMenuContent
                align="start"
                width="content"
                maxHeight="xl"
                className="min-w-48"
                {...KEEP_EVENTS_INSIDE}
              >
                <WayOutItems
                  items={yesKinds}
                  chosen={yesKind}
                  suggested={suggestedKind}
                  onPick={(picked) => onYesKind?.(picked)}
                />
              </DropdownMenuContent>
            ) : (
              wayOutPanel
            )}
          </DropdownMenu>
        )}
        {clearable && value && onClear && <ClearButton disabled={disabled} onClear={onClear} nextFocus={yesButton} />}
      </span>
    </div>
  )
}

interface ClearButtonProps {
  disabled: boolean | undefined
  onClear(): void
  nextFocus: RefObject<HTMLElement | null>
}

function ClearButton({ disabled, onClear, nextFocus }: ClearButtonProps) {
  const place = useRef<HTMLSpanElement>(null)
  // The button goes with the answer.
  useNextFocus(place, '[data-decision-clear]', nextFocus)
  return (
    <span ref={place} className="contents">
      <Button variant="quiet" data-decision-clear="" disabled={disabled} onClick={() => onClear()}>
        Clear
      </Button>
    </span>
  )
}
