import { flag, knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { isGiven, isText } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { sharedContext } from '@quendal/kit/shared-context'
import { RadioGroup as Primitive } from 'radix-ui'
import { type ComponentProps, type ReactNode, use, useId, useRef } from 'react'

const CIRCLES = { sm: 'size-3.5', md: 'size-4', lg: 'size-5' }
const DOTS = { sm: 'size-1', md: 'size-1.5', lg: 'size-2' }

type Size = WordOf<typeof CIRCLES>

const SizeContext = sharedContext<Size>('@quendal/design-system/radio-group-size', 'md')

export interface RadioGroupProps extends ComponentProps<typeof Primitive.Root> {
  size?: Size
}

export function RadioGroup({ size = 'md', className, onFocus, ...props }: RadioGroupProps) {
  const facts = useFieldFacts(props)
  /** An arrow key has been pressed, and nothing chosen since. */
  const awaitsChoice = useRef(false)
  return (
    <SizeContext value={size}>
      <Primitive.Root
        data-slot="radio-group"
        className={cn('grid gap-2', className)}
        {...props}
        {...facts}
        onKeyDownCapture={({ key }) => {
          awaitsChoice.current = key.startsWith('Arrow')
        }}
        onClickCapture={() => {
          awaitsChoice.current = false
        }}
        onFocus={(event) => {
          onFocus?.(event)
          // The primitive chooses what the arrow leads to only while the key is down, which on a busy computer it no longer is.
          if (awaitsChoice.current && event.target instanceof HTMLButtonElement) event.target.click()
        }}
      />
    </SizeContext>
  )
}
RadioGroup.displayName = Primitive.Root.displayName

export interface RadioGroupItemProps extends ComponentProps<typeof Primitive.Item> {
  size?: Size
}

export function RadioGroupItem({ size, className, ...props }: RadioGroupItemProps) {
  const ofGroup = use(SizeContext)
  const known = knownWord(CIRCLES, size ?? ofGroup) ?? 'md'
  return (
    <Primitive.Item
      data-slot="radio-group-item"
      className={cn(
        'relative inline-grid shrink-0 place-items-center rounded-full border border-primary bg-card shadow-xs outline-none',
        'focus-visible:ring-3 focus-visible:ring-primary/25 data-[state=checked]:bg-primary',
        'disabled:cursor-not-allowed disabled:border-border disabled:bg-muted',
        'pointer-coarse:after:absolute pointer-coarse:after:size-11',
        CIRCLES[known],
        className,
      )}
      {...props}
    >
      <Primitive.Indicator className="grid place-items-center">
        <span className={cn('rounded-full bg-primary-foreground in-disabled:bg-disabled-foreground', DOTS[known])} />
      </Primitive.Indicator>
    </Primitive.Item>
  )
}
RadioGroupItem.displayName = Primitive.Item.displayName

export interface RadioOption {
  readonly value: string
  readonly label: ReactNode
  readonly hint?: ReactNode
  readonly disabled?: boolean
}

export interface RadioListProps {
  value?: string
  onChange?(value: string): void
  options: readonly RadioOption[]
  size?: Size
  /** "band" draws the chosen row on a band of the accent. */
  look?: Word<'band' | 'plain'>
  className?: string
  /** The id of the group, for the field around it. */
  id?: string
  'aria-label'?: string
}

/** A choice of one, a labelled row each. */
export function RadioList({
  value,
  onChange,
  options,
  size = 'sm',
  look = 'band',
  className,
  ...props
}: RadioListProps) {
  const id = useId()
  const isPlain = look === 'plain'
  return (
    <RadioGroup
      // Without a choice it stays controlled.
      value={value ?? ''}
      onValueChange={onChange}
      size={size}
      className={cn('flex flex-col gap-0', className)}
      {...props}
    >
      {options.map((option, index) => {
        const isChosen = option.value === value
        return (
          <label
            key={option.value}
            htmlFor={`${id}-${index}`}
            data-selected={flag(isChosen)}
            data-look={look}
            className={cn(
              'flex items-center gap-2 rounded-md px-2 py-1 text-start text-sm',
              !isPlain && (isChosen ? 'bg-primary/10 font-medium text-primary-ink' : 'text-muted-foreground'),
              option.disabled
                ? 'cursor-not-allowed text-disabled-foreground'
                : ['cursor-pointer', !(isPlain || isChosen) && 'hover:bg-muted hover:text-foreground'],
            )}
          >
            <RadioGroupItem id={`${id}-${index}`} value={option.value} disabled={option.disabled} />
            <span className={isPlain ? 'wrap-anywhere' : 'min-w-0 truncate'}>{option.label}</span>
            {isGiven(option.hint) && (
              <span
                title={isText(option.hint) ? String(option.hint) : undefined}
                className="ms-auto min-w-0 truncate text-end font-normal text-muted-foreground text-xs tabular-nums"
              >
                {option.hint}
              </span>
            )}
          </label>
        )
      })}
    </RadioGroup>
  )
}
