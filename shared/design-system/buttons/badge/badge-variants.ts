import type { WordOf } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import { clsx } from 'clsx'

const BASE = clsx(
  'inline-flex min-w-0 max-w-[min(16rem,100%)] items-center gap-1 whitespace-nowrap rounded-md border px-2 py-0.5',
  'font-medium text-[0.6875rem] leading-4 outline-ring transition-colors focus-visible:outline-2 motion-reduce:transition-none',
  '[:where(&)_svg]:size-3 [&_svg]:shrink-0',
)

const DESTRUCTIVE = 'border-transparent bg-destructive/15 text-destructive-ink'

const VARIANTS = {
  default: 'border-transparent bg-primary/15 text-primary-ink',
  secondary: 'border-transparent bg-secondary text-secondary-foreground',
  destructive: DESTRUCTIVE,
  error: DESTRUCTIVE,
  outline: 'border-border text-foreground',
  'outline-muted': 'border-border text-muted-foreground',
  'outline-success': 'border-success/40 text-success-ink',
  'outline-warning': 'border-warning/40 text-warning-ink',
  'outline-info': 'border-info/30 text-info-ink',
  'outline-destructive': 'border-destructive/40 text-destructive-ink',
  success: 'border-transparent bg-success/15 text-success-ink',
  warning: 'border-transparent bg-warning/15 text-warning-ink',
  info: 'border-info/30 bg-info/15 text-info-ink',
  neutral: 'border-border bg-muted text-muted-foreground',
  brand: 'border-transparent bg-brand-secondary/15 text-brand-secondary-ink',
}

const SIZES = {
  default: '',
  sm: 'h-4 px-1.5 py-0 text-[0.625rem]',
  tight: 'px-1.5 py-0',
  mark: 'size-5 justify-center p-0 font-semibold',
  lg: 'text-xs',
}

const WIDTHS = { sm: 'w-16 justify-center', md: 'w-24 justify-center' }
const CLAMPS = { sm: 'max-w-40', row: 'max-w-full' }
const WEIGHTS = { default: '', normal: 'font-normal' }
const TEXT_CASES = { none: '', capitalize: 'capitalize', uppercase: 'uppercase' }

export interface BadgeLook {
  variant?: WordOf<typeof VARIANTS>
  size?: WordOf<typeof SIZES>
  width?: WordOf<typeof WIDTHS>
  clamp?: WordOf<typeof CLAMPS>
  current?: boolean
  pressable?: boolean
  mono?: boolean
  weight?: WordOf<typeof WEIGHTS>
  textCase?: WordOf<typeof TEXT_CASES>
  className?: string
}

/** The classes of a badge, not yet merged. */
export function badgeVariants(look: BadgeLook = {}): string {
  return clsx(
    BASE,
    ownValue(VARIANTS, look.variant) ?? VARIANTS.default,
    ownValue(SIZES, look.size),
    ownValue(WIDTHS, look.width),
    ownValue(CLAMPS, look.clamp),
    look.current && 'ring-1 ring-primary',
    look.pressable && 'cursor-pointer hover:brightness-90',
    look.mono && 'font-mono tabular-nums',
    ownValue(WEIGHTS, look.weight),
    ownValue(TEXT_CASES, look.textCase),
    look.className,
  )
}
